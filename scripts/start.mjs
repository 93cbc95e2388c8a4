// npm start: client and sandbox in this one process, at one address.
//   PORT=8080 npm start            another port (the next free one from there)
//   HOST=0.0.0.0 npm start         also for phones in the same network
//   npm start -- --built dist      serves a built client instead of the sources
import { installLibraries, loadTypeScript } from './install.mjs'

installLibraries()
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
