// npm start: runs client and sandbox in one process, at the same address.
//   PORT=8080 npm start            uses another port (or the next free one)
//   HOST=0.0.0.0 npm start         allows phones in the same network to connect
//   npm start -- --built dist      serves a built client instead of the source files
import { spawnSync } from 'node:child_process'
import { isRunning } from './build.mjs'
import { installLibraries, loadTypeScript } from './install.mjs'

/** Ends the server when npm or its shell is killed. Otherwise the server would keep running and block its port. */
function endWithNpm() {
  const shell = process.ppid
  const { stdout } = spawnSync('ps', ['-o', 'ppid=,comm=', '-p', String(shell)], { encoding: 'utf8' })
  // Some shells replace themselves by the command. Then the parent is npm itself.
  const npm = Number(/(\d+) \S*sh\s*$/.exec(stdout ?? '')?.[1]) || shell
  setInterval(() => {
    if (process.ppid !== shell || !isRunning(npm)) process.exit()
  }, 500).unref()
}

installLibraries()
if (process.env.npm_lifecycle_event === 'start') endWithNpm()
const built = process.argv.indexOf('--built')
// Imported before the TypeScript loader is registered, which would slow down loading their many files.
if (built < 0) await Promise.all([import('vite'), import('@vitejs/plugin-vue'), import('unplugin-vue-components/vite')])
await loadTypeScript()
const { startServer } = await import('../sandbox/server.ts')

const { url, accounts } = await startServer({
  port: Number(process.env.PORT ?? 5173),
  host: process.env.HOST,
  built: built > 0 ? (process.argv[built + 1] ?? 'dist') : undefined,
})

// Started by a test: send it the address, and exit together with it.
if (process.send) {
  process.send(url)
  process.on('disconnect', () => process.exit())
}

console.log(`
  Tessaro   ${url}

  Sign in with SMS code 123456 as
${accounts.map(({ phone, role }) => `    ${phone}  ${role}`).join('\n')}
    138…         any other number makes a fresh account
`)
