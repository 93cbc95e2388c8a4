/*
 * Calls the build configuration with the environment of the test run and merges the test settings
 * into the result, so aliases and plugins apply here too.
 */
import { defineConfig, mergeConfig } from 'vitest/config'
import viteConfig from './vite.config.ts'

export default defineConfig((env) =>
  mergeConfig(viteConfig(env), {
    test: {
      include: ['{src,sandbox,art,static}/**/*.test.ts'],
      environment: 'happy-dom',
      env: { TZ: 'Asia/Shanghai', VITE_CHAT_FILES: 'http://localhost/chat/files' },
      setupFiles: ['src/test-setup.ts'],
      restoreMocks: true,
      server: { deps: { inline: ['vant'] } },
    },
  }),
)
