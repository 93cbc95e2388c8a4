/*
 * Checks with fake time which taps reach a handler after something on the screen has changed. Most
 * of the tests start from a touch at x 100 followed by a change, and then vary the delay and place
 * of the next tap.
 */
import { createApp, h, nextTick, ref, withDirectives } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { holdTaps, forgetLastTouch, vHoldTaps } from './taps'

const button = document.createElement('button')
let taps = 0
button.onclick = () => void (taps += 1)

function tap(clientX: number, detail = 1) {
  const place = { clientX, clientY: 500, detail, bubbles: true, cancelable: true }
  button.dispatchEvent(new PointerEvent('pointerdown', place))
  button.dispatchEvent(new MouseEvent('click', place))
}

beforeEach(() => {
  vi.useFakeTimers()
  document.body.append(button)
  vi.advanceTimersByTime(1000)
  // The order matters: `holdTaps` copies the position of the last touch, and the next frame
  // restarts its clock. The setup tap itself must not count, so `taps` is reset last.
  tap(100)
  holdTaps()
  vi.advanceTimersToNextFrame()
  taps = 0
})
afterEach(() => void vi.useRealTimers())

// Columns are ms after the change, x of the tap, and taps counted. At 600 ms, x 110 is 10 px from
// the first touch and still ignored. At 350 ms, x 300 is 200 px away and counts.
test.each([
  ['the second tap of a double tap', 200, 110, 0],
  ['a repeated tap, because the first seemed lost', 600, 110, 0],
  ['a tap aimed at something else', 200, 300, 0],
  ['a quick tap elsewhere', 350, 300, 1],
  ['a later tap', 800, 110, 1],
])('something opens under the finger, followed by %s', (_, after, x, counted) => {
  vi.advanceTimersByTime(after)
  tap(x)
  expect(taps).toBe(counted)
})

test('a tap that a busy phone delivers late counts by the time of the touch', () => {
  const late = new MouseEvent('click', { clientX: 300, clientY: 500, detail: 1, bubbles: true })
  // The touch was 50 ms before the change, so its age is negative and it is ignored. Judged by its
  // delivery 900 ms later, it would count.
  Object.defineProperty(late, 'timeStamp', { value: performance.now() - 50 })
  vi.advanceTimersByTime(900)
  button.dispatchEvent(late)
  expect(taps).toBe(0)
})

test('keyboard clicks and repeated taps on the back arrow are not ignored', () => {
  tap(0, 0)
  expect(taps).toBe(1)
  // Leaves NaN as the position, so no tap is near it and just the 300 ms hold for all taps
  // applies.
  forgetLastTouch()
  holdTaps()
  vi.advanceTimersByTime(400)
  tap(100)
  expect(taps).toBe(2)
})

test('a button ignores taps right after its meaning has changed', async () => {
  const meaning = ref('pay 5')
  const heard: string[] = []
  const bar = document.body.appendChild(document.createElement('div'))
  createApp(() => withDirectives(h('button', { onClick: () => heard.push(meaning.value) }), [[vHoldTaps, meaning.value]])).mount(bar)
  const tapBar = (after: number) => {
    vi.advanceTimersByTime(after)
    bar
      .querySelector('button')
      ?.dispatchEvent(new MouseEvent('click', { clientX: 300, clientY: 500, detail: 1, bubbles: true, cancelable: true }))
  }
  // Mounting starts a 600 ms hold on this button: the tap at 500 ms is ignored, the one at 700 ms
  // is heard. The new value starts the same hold again, while the other button still responds.
  tapBar(500)
  tapBar(200)
  meaning.value = 'pay 9'
  await nextTick()
  tapBar(500)
  expect(heard).toEqual(['pay 5'])
  tap(100)
  tapBar(200)
  expect([heard, taps]).toEqual([['pay 5', 'pay 9'], 1])
})
