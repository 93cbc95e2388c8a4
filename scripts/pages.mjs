// npm run pages: what is left to build, pages without a component and operations that the sandbox does not answer.
import { existsSync } from 'node:fs'
import { installLibraries, loadTypeScript, root } from './install.mjs'

installLibraries()
await loadTypeScript()

const { routes } = await import('../src/routes.ts')
const paths = Object.keys(routes)
const missing = paths.filter((path) => !existsSync(`${root}src/${path.replace(/\/index$/, '')}/index.vue`))
console.log(missing.join('\n'))
console.log(`${missing.length} of ${paths.length} pages are not built`)

const { findUnanswered, loadAreas } = await import('../sandbox/areas.ts')
await loadAreas()
const unanswered = await findUnanswered()
if (unanswered.length) console.log(unanswered.join('\n'))
console.log(`${unanswered.length} operations have no answer in the sandbox`)
