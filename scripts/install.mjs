// Runs before the libraries are installed, so it may only use Node itself.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

const readText = (file) => (existsSync(file) ? readFileSync(file, 'utf8') : '')

/** Installs the libraries if they are missing or `package-lock.json` has changed. */
export function installLibraries() {
  const mark = `${root}node_modules/.installed`
  const wanted = createHash('sha256')
    .update(readText(`${root}package-lock.json`))
    .digest('hex')
  if (readText(mark) === wanted) return
  console.log('Installing libraries …')
  const isFirst = !existsSync(`${root}node_modules`)
  const { status } = spawnSync('npm', [isFirst ? 'ci' : 'install', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (status !== 0) {
    console.error('The libraries could not be installed. See the error of npm above.')
    process.exit(1)
  }
  const installed = createHash('sha256')
    .update(readText(`${root}package-lock.json`))
    .digest('hex')
  writeFileSync(mark, installed)
}

/** Lets this process import TypeScript files, such as the sandbox. */
export async function loadTypeScript() {
  const { register } = await import('tsx/esm/api')
  register({ tsconfig: `${root}sandbox/run.tsconfig.json` })
}
