// npm run walks [-- part of a file name, -t part of a test title]: builds the client and runs the walks.
import { prepareClient, runTool } from './build.mjs'

await prepareClient()
const { ok } = await runTool('vitest/vitest.mjs', ['run', '--config', 'walks/vitest.config.ts', ...process.argv.slice(2)], { show: true })
process.exit(ok ? 0 : 1)
