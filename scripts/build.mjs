import { spawn } from 'node:child_process'
import { existsSync, readdirSync, rmSync } from 'node:fs'
import { provideChromium } from './chromium.mjs'
import { installLibraries, root } from './install.mjs'

/** Runs a tool from node_modules and returns its output. With `show`, prints the output instead. */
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

/** Removes the folders of builds whose process was killed. */
function removeLeftBuilds() {
  const cache = `${root}.cache`
  for (const name of existsSync(cache) ? readdirSync(cache) : []) {
    const pid = /^built-(\d+)$/.exec(name)?.[1]
    if (pid && !isRunning(Number(pid))) rmSync(`${cache}/${name}`, { recursive: true, force: true })
  }
}

/** Builds the client into a temporary folder of this process, so that several builds can run at the same time. */
export async function buildClient() {
  removeLeftBuilds()
  const folder = `${root}.cache/built-${process.pid}`
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1))
  process.env.BUILT = folder
  // Vite's lock isn't needed, because each build has its own folder.
  return {
    folder,
    ...(await runTool('vite/bin/vite.js', ['build', '--bypass-lock', '--outDir', folder, '--emptyOutDir', '--logLevel', 'warn'])),
  }
}

/** Prepares walks and benchmarks: installs the libraries and a browser, builds the client and returns its folder. */
export async function prepareClient() {
  installLibraries()
  provideChromium()
  const { ok, output, folder } = await buildClient()
  if (ok) return folder
  console.error(output)
  process.exit(1)
}
