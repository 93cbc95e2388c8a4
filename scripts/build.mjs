import { spawn } from 'node:child_process'
import { existsSync, readdirSync, rmSync } from 'node:fs'
import { provideChromium } from './chromium.mjs'
import { installLibraries, root } from './install.mjs'

/** Runs one of the project's tools; its output comes back as text. */
export function runTool(name, args, { show = false } = {}) {
  return new Promise((resolve) => {
    const child = spawn(process.execPath, [`${root}node_modules/${name}`, ...args], {
      cwd: root,
      stdio: ['ignore', show ? 'inherit' : 'pipe', show ? 'inherit' : 'pipe'],
    })
    let output = ''
    child.stdout?.on('data', (text) => (output += text))
    child.stderr?.on('data', (text) => (output += text))
    child.on('close', (code) => resolve({ ok: code === 0, output }))
  })
}

export function isRunning(pid) {
  try {
    return process.kill(pid, 0)
  } catch (error) {
    return error.code === 'EPERM'
  }
}

/** A run that was killed could not remove its folder. */
function removeLeftBuilds() {
  const cache = `${root}.cache`
  for (const name of existsSync(cache) ? readdirSync(cache) : []) {
    const pid = /^built-(\d+)$/.exec(name)?.[1]
    if (pid && !isRunning(Number(pid))) rmSync(`${cache}/${name}`, { recursive: true, force: true })
  }
}

/** Builds the client into a folder of this run, which goes when the run ends: others may be building at the same time. */
export async function buildClient() {
  removeLeftBuilds()
  const folder = `${root}.cache/built-${process.pid}`
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1))
  process.env.BUILT = folder
  // Vite's lock keeps two builds out of one folder; these have one each.
  return {
    folder,
    ...(await runTool('vite/bin/vite.js', ['build', '--bypass-lock', '--outDir', folder, '--emptyOutDir', '--logLevel', 'warn'])),
  }
}

/** What walks and measurements start from: libraries, a browser and a built client, whose folder comes back. */
export async function prepareClient() {
  installLibraries()
  provideChromium()
  const { ok, output, folder } = await buildClient()
  if (ok) return folder
  console.error(output)
  process.exit(1)
}
