const seller = 10002

const post = (address, body) => fetch(address, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) })

/** The home feed with 2,000 auctions under a thumb, on a slowed phone. */
export default async function feed({ openPhone, url }) {
  await post(`${url}/sandbox/reset`, {})
  await post(`${url}/sandbox/act`, { as: seller, do: 'fill', count: 2000 })
  await post(`${url}/sandbox/act`, { as: seller, do: 'configure', auctionPageSize: 200 })
  const page = await openPhone()
  await page.goto(url)
  await page.locator('[role=article]').first().waitFor()
  // The page size holds from the next list on.
  await page.waitForFunction(() => document.querySelector('nav.entries'))
  await page.reload()
  await page.locator('[role=article]').first().waitFor()
  const scroller = page.locator('.scroller').first()
  const isLoaded = () => scroller.evaluate((area) => ((area.scrollTop = area.scrollHeight), area.textContent.includes('没有更多数据了')))
  while (!(await isLoaded())) await page.waitForTimeout(50)
  await scroller.evaluate((area) => void (area.scrollTop = 3000))
  // The app has fetched what it fetches once its list rests.
  await page.waitForTimeout(3000)

  const tools = await page.context().newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await page.evaluate(() => {
    const frames = (globalThis.frameTimes = [])
    let before = performance.now()
    const note = (now) => {
      frames.push(now - before)
      before = now
      requestAnimationFrame(note)
    }
    requestAnimationFrame(note)
  })
  for (const yDistance of [-6000, -6000, 4000, -8000]) {
    await tools.send('Input.synthesizeScrollGesture', { x: 195, y: 500, yDistance, speed: 2400, gestureSourceType: 'touch' })
  }
  const frames = (await page.evaluate(() => globalThis.frameTimes)).slice(5).sort((a, b) => a - b)
  const elements = await page.evaluate(() => document.querySelectorAll('*').length)
  /** From the click until the next page's frame has been painted. */
  const measureTap = () =>
    page.evaluate(
      () =>
        new Promise((resolve) => {
          const since = performance.now()
          const watch = () => {
            if (document.querySelector('[data-page="pages/auction/index"]')) setTimeout(() => resolve(performance.now() - since))
            else requestAnimationFrame(watch)
          }
          document.elementFromPoint(100, 500).closest('button').click()
          requestAnimationFrame(watch)
        }),
    )

  const { data } = await (await post(`${url}/api/v2/user/login`, { phone: '13800000001', smsCode: '123456' })).json()
  await page.evaluate(({ token, userId }) => (globalThis.setStorage('token', token), globalThis.setStorage('userId', userId)), { ...data, userId: 10001 })
  const taps = []
  for (let round = 0; round < 5; round += 1) {
    taps.push(await measureTap())
    await page.locator('[data-page="pages/auction/index"] h1, [data-page="pages/auction/index"] .title').first().waitFor()
    await page.goBack()
    await page.locator('[data-page="pages/auction/index"]').waitFor({ state: 'detached' })
  }
  return [
    { what: 'feed of 2,000 rows, scrolled: 95 of 100 frames', value: frames[Math.floor(frames.length * 0.95)], limit: 17, unit: 'ms' },
    { what: 'feed of 2,000 rows, scrolled: slowest frame', value: frames.at(-1), limit: 33, unit: 'ms' },
    { what: 'tap on a row until its page shows its frame', value: taps.sort((a, b) => a - b)[2], limit: 100, unit: 'ms' },
    { what: 'elements on the page', value: elements, limit: 1000, unit: '' },
  ]
}
