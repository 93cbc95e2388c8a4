/** Scrolls by each of the distances, on a phone with a processor four times slower. Resolves with the ms that its frames took. */
export async function measureFrames(page, distances) {
  const tools = await page.context().newCDPSession(page)
  // What loading has left would be collected in the middle of a scroll, in some runs: a frame of 50 ms and more.
  await tools.send('HeapProfiler.collectGarbage')
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await page.evaluate(() => {
    const frames = (globalThis.frameTimes = [])
    let before = performance.now()
    const note = (now) => {
      if (globalThis.frameTimes !== frames) return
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
  return {
    most: frames[Math.floor(frames.length * 0.95)],
    slowest: frames.at(-1),
    mean: frames.reduce((sum, time) => sum + time) / frames.length,
  }
}

/** What to tell of them. `most`: what 95 of 100 may take. */
export const frameRows = (what, { most, slowest }, limit = 17) => [
  { what: `${what}, scrolled: 95 of 100 frames`, value: most, limit, unit: 'ms' },
  { what: `${what}, scrolled: slowest frame`, value: slowest, limit: 34, unit: 'ms' },
]
