import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: { alias: { '@': fileURLToPath(new URL('../src', import.meta.url)) } },
  test: {
    include: ['walks/**/*.test.ts'],
    // A worker keeps its browser and its sandbox for all files that it gets.
    isolate: false,
    maxWorkers: '50%',
    testTimeout: 90_000,
    hookTimeout: 30_000,
    // As patient as the browser's own waiting.
    expect: { poll: { timeout: 15_000 } },
  },
})
