/*
 * Looks for a Chromium or Chrome, tries to install one with apt-get if there is none, and stores
 * its path in the environment for this process and the children it starts later. Without a usable
 * browser the process ends, so callers get a valid path or don't continue.
 */
import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

function isProgram(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

function findChromium() {
  // Returned unchecked, so that a wrong setting is reported by `provideChromium` instead of being
  // replaced by another browser.
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const folders = (process.env.PATH ?? '').split(delimiter)
  // The name outranks the folder: `chromium` in the last folder of PATH is preferred to
  // `google-chrome` in the first.
  const places = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [...places, '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'].find(isProgram)
}

function installChromium() {
  // Windows has no `getuid`, so the comparison fails there too and nothing is installed.
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return
  console.log('Installing Chromium …')
  const options = { stdio: ['ignore', 'ignore', 'inherit'], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  spawnSync('apt-get', ['update', '-qq'], options)
  spawnSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium', 'fonts-noto-cjk'], options)
}

/** Returns the path of the browser for walks and benchmarks, and sets it in the environment variable CHROMIUM. */
export function provideChromium() {
  if (!findChromium()) installChromium()
  // The installation reports no result, so a second search decides whether it worked.
  const path = findChromium()
  if (!path || !isProgram(path)) {
    const problem = path ? `CHROMIUM names "${path}", which is not an executable file.` : 'Chromium is missing.'
    console.error(`${problem} Install the package "chromium" of your system, or set CHROMIUM to the path of a Chromium or Chrome.`)
    process.exit(1)
  }
  process.env.CHROMIUM = path
  return path
}
