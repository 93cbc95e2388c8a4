// npm run bench [-- part of a file name]: measures the built client in a browser.
// Each file in scripts/bench/ exports a function that returns rows for the table.
import { readdir } from 'node:fs/promises'
import { prepareClient } from './build.mjs'
import { loadTypeScript } from './install.mjs'

const folder = await prepareClient()
await loadTypeScript()
const { startBuilt } = await import('../walks/world.ts')
const { Sandbox } = await import('../walks/sandbox.ts')
const { startPhones } = await import('./phone.mjs')
const { url } = await startBuilt(folder)
const sandbox = new Sandbox(url)
const { openPhone, close } = await startPhones()

const wanted = process.argv[2] ?? ''
const files = (await readdir(new URL('bench/', import.meta.url))).filter((name) => name.endsWith('.mjs') && name.includes(wanted))
const show = (value, unit) => `${value.toFixed(value < 100 ? 1 : 0)} ${unit}`

console.log(`\n${'measured'.padEnd(56)}${'value'.padStart(12)}${'at most'.padStart(12)}`)
for (const file of files) {
  const { default: measure } = await import(`./bench/${file}`)
  await sandbox.reset()
  for (const { what, value, limit, unit } of await measure({ openPhone, sandbox, url })) {
    console.log(`${what.padEnd(56)}${show(value, unit).padStart(12)}${show(limit, unit).padStart(12)}${value > limit ? '   over' : ''}`)
  }
}
await close()
process.exit(0)
