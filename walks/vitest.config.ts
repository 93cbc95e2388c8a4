import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: { alias: { '@': fileURLToPath(new URL('../src', import.meta.url)) } },
  test: {
    include: ['walks/**/*.test.ts'],
    // Each worker reuses its browser and sandbox for all its files.
    isolate: false,
    maxWorkers: '50%',
    testTimeout: 90_000,
    hookTimeout: 30_000,
    // The same timeout as for the browser's actions.
    expect: { poll: { timeout: 15_000 } },
  },
})
