import { spawn } from 'node:child_process'
import { rmSync } from 'node:fs'
import { root } from './install.mjs'

/** Runs one of the project's tools; its output comes back as text. */
export function runTool(name, args, { show = false } = {}) {
  return new Promise((resolve) => {
    const child = spawn(process.execPath, [`${root}node_modules/${name}`, ...args], { cwd: root, stdio: ['ignore', show ? 'inherit' : 'pipe', show ? 'inherit' : 'pipe'] })
    let output = ''
    child.stdout?.on('data', (text) => (output += text))
    child.stderr?.on('data', (text) => (output += text))
    child.on('close', (code) => resolve({ ok: code === 0, output }))
  })
}

/** Builds the client into a folder of this run, which goes when the run ends: others may be building at the same time. */
export async function buildClient() {
  const folder = `${root}.cache/built-${process.pid}`
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1))
  process.env.BUILT = folder
  return { folder, ...(await runTool('vite/bin/vite.js', ['build', '--outDir', folder, '--emptyOutDir', '--logLevel', 'warn'])) }
}
