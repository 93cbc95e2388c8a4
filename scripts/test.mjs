// npm test: runs all checks and tests and prints the result of each step. The last line has the totals.
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { buildClient, runTool } from './build.mjs'
import { provideChromium } from './chromium.mjs'
import { installLibraries, loadTypeScript, root } from './install.mjs'

// Both calls end the process on failure, so no step runs and no totals are printed.
installLibraries()
provideChromium()

/**
 * Steps that run at the same time share these totals. Each adds its counts after its own `await`,
 * without a pause in between, so no update is lost.
 */
let passed = 0
let failed = 0

async function step(name, run) {
  const start = Date.now()
  // A rejected run becomes one failure with its stack as output. So `step` doesn't reject, and the
  // parallel steps beside it still finish and get counted.
  const outcome = await run().catch((error) => ({ passed: 0, failed: 1, output: String(error?.stack ?? error) }))
  passed += outcome.passed
  failed += outcome.failed
  const seconds = ((Date.now() - start) / 1000).toFixed(1)
  console.log(`${outcome.failed ? '✗' : '✓'} ${name}: ${outcome.passed} passed, ${outcome.failed} failed (${seconds} s)`)
  if (outcome.failed) console.log(outcome.output.trimEnd().replace(/^/gm, '    '))
  return outcome.failed === 0
}

async function check(name, args) {
  const { ok, output } = await runTool(name, args)
  // A tool counts as a single check, however many problems it prints: exit code 0 gives 1 passed,
  // anything else 1 failed.
  return { passed: Number(ok), failed: Number(!ok), output }
}

/** Runs Vitest and counts its tests. A file that doesn't load and an error outside a test count as failures too. */
async function runTests(name, args) {
  // The process number and the name keep the reports of simultaneous runs apart.
  const report = `${root}.cache/tests-${process.pid}-${name}.json`
  const { ok, output } = await runTool('vitest/vitest.mjs', [
    'run',
    ...args,
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${report}`,
  ])
  // Vitest could not start. Its output contains the reason.
  if (!existsSync(report)) return { passed: 0, failed: 1, output }
  try {
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'))
    // Finds files that failed although none of their tests did. `every` is also true for an empty
    // list, which covers files that didn't load.
    const broken = testResults.filter(
      ({ status, assertionResults }) => status === 'failed' && assertionResults.every((test) => test.status !== 'failed'),
    ).length
    // The exit code matters only if nothing else failed: 2 failed tests and 1 broken file give 3,
    // while 0 and 0 with a failing exit code give 1.
    return { passed: numPassedTests, failed: numFailedTests + broken || Number(!ok), output }
  } finally {
    rmSync(report, { force: true })
  }
}

async function checkSizes(folder) {
  // Must come before the import of `world.ts`, which Node may not be able to load by itself.
  await loadTypeScript()
  const { startBuilt } = await import('../walks/world.ts')
  const { startPhones } = await import('./phone.mjs')
  const { budget, measureFirstLoad } = await import('./bench/firstLoad.mjs')
  const [{ url, stop }, phones] = await Promise.all([startBuilt(folder), startPhones()])
  try {
    const sizes = await measureFirstLoad(await phones.openPhone(), url)
    // A size of 0 fails as well, because it means that nothing was measured. With script at 95 of
    // 90 KB and styles at 8 of 10 KB, one check passes and one fails.
    const over = Object.keys(budget).filter((kind) => !(sizes[kind] > 0 && sizes[kind] <= budget[kind]))
    const output = Object.keys(budget)
      .map((kind) => `${kind}: ${sizes[kind].toFixed(1)} KB of at most ${budget[kind]} KB`)
      .join('\n')
    return { passed: Object.keys(budget).length - over.length, failed: over.length, output }
  } finally {
    stop()
    await phones.close()
  }
}

/**
 * Set inside the build step, because `step` returns only whether it succeeded. `checkSizes` needs
 * the folder later.
 */
let build
/**
 * Only the build's result is kept, as it decides about the steps below. The others count through
 * the totals, and their lines appear in the order in which they finish.
 */
const [isBuilt] = await Promise.all([
  step('build', async () => {
    build = await buildClient()
    return { passed: Number(build.ok), failed: Number(!build.ok), output: build.output }
  }),
  step('types', () => check('vue-tsc/bin/vue-tsc.js', ['--noEmit'])),
  step('types for old phones', () => check('vue-tsc/bin/vue-tsc.js', ['--noEmit', '-p', 'src'])),
  step('linter', () => check('oxlint/bin/oxlint', ['--deny-warnings'])),
  step('formatting', () => check('oxfmt/bin/oxfmt', ['--check'])),
  step('unit tests', () => runTests('unit', [])),
])

if (isBuilt) {
  await step('first load of the home page', () => checkSizes(build.folder))
  await step('walks', () => runTests('walks', ['--config', 'walks/vitest.config.ts']))
} else {
  console.log('- walks and first load: not run, there is no build')
}

console.log(`${passed} passed, ${failed} failed`)
// Exiting also triggers the handler from `buildClient` that deletes the build folder, so nothing
// may use the build after this.
process.exit(failed ? 1 : 0)
