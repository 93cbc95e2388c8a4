import { fork } from 'node:child_process'
import { fileURLToPath } from 'node:url'

/** Starts a built client and its own sandbox on a free port. Both end with the process that started them. */
export async function startBuilt(folder: string): Promise<{ url: string; stop: () => void }> {
  const child = fork(fileURLToPath(new URL('../scripts/start.mjs', import.meta.url)), ['--built', folder], {
    env: { ...process.env, PORT: '0' },
    execArgv: [],
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  })
  const url = await new Promise<string>((resolve, reject) => {
    child.once('message', (message) => resolve(String(message)))
    child.once('exit', (code) => reject(new Error(`The sandbox ended with code ${code}`)))
  })
  child.unref()
  child.channel?.unref()
  return { url, stop: () => child.kill() }
}
