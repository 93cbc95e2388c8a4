// npm run walks [-- part of a file name, -t part of a walk's name]: builds the client and walks through it.
import { buildClient, runTool } from './build.mjs'
import { provideChromium } from './chromium.mjs'
import { installLibraries } from './install.mjs'

installLibraries()
provideChromium()
const build = await buildClient()
if (!build.ok) {
  console.error(build.output)
  process.exit(1)
}
const { ok } = await runTool('vitest/vitest.mjs', ['run', '--config', 'walks/vitest.config.ts', ...process.argv.slice(2)], { show: true })
process.exit(ok ? 0 : 1)
