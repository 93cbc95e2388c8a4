/** Scrolls by each distance (px) with the processor slowed four times. Returns statistics of the frame times in ms. */
export async function measureFrames(page, distances) {
  const tools = await page.context().newCDPSession(page)
  // Otherwise the garbage of loading might be collected during a scroll and cause a frame of more than 50 ms.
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
    p95: frames[Math.floor(frames.length * 0.95)],
    slowest: frames.at(-1),
    mean: frames.reduce((sum, time) => sum + time) / frames.length,
  }
}

/** Creates the table rows for a measurement. `plain`: the frames of the same rows as plain markup, when they were measured in the same run. */
export const frameRows = (what, { p95, slowest }, plain = { p95: 17, slowest: 34 }) => [
  { what: `${what}, scrolled: 95 of 100 frames`, value: p95, limit: Math.max(17, plain.p95), unit: 'ms' },
  { what: `${what}, scrolled: slowest frame`, value: slowest, limit: Math.max(34, plain.slowest), unit: 'ms' },
]
