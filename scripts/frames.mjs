/** Scrolls by each of the distances, on a phone with a processor four times slower. Resolves with what to tell of the frames. */
export async function measureScrolling(page, what, distances) {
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
  for (const yDistance of distances) {
    await tools.send('Input.synthesizeScrollGesture', { x: 195, y: 500, yDistance, speed: 2400, gestureSourceType: 'mouse' })
  }
  const frames = (await page.evaluate(() => globalThis.frameTimes)).slice(5).sort((a, b) => a - b)
  return [
    { what: `${what}, scrolled: 95 of 100 frames`, value: frames[Math.floor(frames.length * 0.95)], limit: 17, unit: 'ms' },
    { what: `${what}, scrolled: slowest frame`, value: frames.at(-1), limit: 33, unit: 'ms' },
  ]
}
