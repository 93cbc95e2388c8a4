// npm start: client and sandbox in this one process, at one address.
//   PORT=8080 npm start            another port (the next free one from there)
//   HOST=0.0.0.0 npm start         also for phones in the same network
//   npm start -- --built dist      serves a built client instead of the sources
import { spawnSync } from 'node:child_process'
import { isRunning } from './build.mjs'
import { installLibraries, loadTypeScript } from './install.mjs'

/** npm runs this in a shell. When either of them is killed, the server would go on and keep its port. */
function endWithNpm() {
  const shell = process.ppid
  const { stdout } = spawnSync('ps', ['-o', 'ppid=,comm=', '-p', String(shell)], { encoding: 'utf8' })
  // Some shells hand their place over: then npm itself is the parent.
  const npm = Number(/(\d+) \S*sh\s*$/.exec(stdout ?? '')?.[1]) || shell
  setInterval(() => {
    if (process.ppid !== shell || !isRunning(npm)) process.exit()
  }, 500).unref()
}

installLibraries()
if (process.env.npm_lifecycle_event === 'start') endWithNpm()
const built = process.argv.indexOf('--built')
// The TypeScript loader would look through every file of these: they come before it.
if (built < 0) await Promise.all([import('vite'), import('@vitejs/plugin-vue'), import('unplugin-vue-components/vite')])
await loadTypeScript()
const { startServer } = await import('../sandbox/server.ts')

const { url, accounts } = await startServer({
  port: Number(process.env.PORT ?? 5173),
  host: process.env.HOST,
  built: built > 0 ? (process.argv[built + 1] ?? 'dist') : undefined,
})

// Started by a test: tell it the address, and end with it.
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
