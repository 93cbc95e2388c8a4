import { collector } from '../../sandbox/accounts.ts'
import { signIn } from '../../walks/signIn.ts'

/** Measures the time from a tap on a row of the home feed until the auction's page is displayed, on a slowed phone. */
export default async function tap({ openPhone, url }) {
  const page = await openPhone()
  await page.goto(url)
  await signIn(page, collector)
  await page.locator('[role=article]').first().waitFor()
  // Wait for the requests that the app sends after its list has loaded.
  await page.waitForTimeout(3000)
  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })

  const opened = page.locator('[data-page="pages/auction/index"]')
  const times = []
  for (let round = 0; round < 7; round += 1) {
    times.push(
      await page.evaluate(
        () =>
          new Promise((resolve) => {
            const since = performance.now()
            const check = () => {
              if (document.querySelector('[data-page="pages/auction/index"]')) setTimeout(() => resolve(performance.now() - since))
              else requestAnimationFrame(check)
            }
            document.querySelector('[role=article] button').click()
            requestAnimationFrame(check)
          }),
      ),
    )
    await opened.locator('h1').first().waitFor()
    await page.goBack()
    await opened.waitFor({ state: 'detached' })
  }
  await page.context().close()
  return [{ what: 'tap on a row until its page shows its frame', value: times.sort((a, b) => a - b)[3], limit: 100, unit: 'ms' }]
}
