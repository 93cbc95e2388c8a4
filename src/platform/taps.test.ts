import { createApp, h, nextTick, ref, withDirectives } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { holdTaps, releaseFinger, vHoldTaps } from './taps'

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
  tap(100)
  holdTaps()
  vi.advanceTimersToNextFrame()
  taps = 0
})
afterEach(() => void vi.useRealTimers())

test.each([
  ['the second half of a double tap', 200, 110, 0],
  ['one more, as the first seemed to be lost', 600, 110, 0],
  ['one that was on its way to something else', 200, 300, 0],
  ['a quick answer elsewhere', 350, 300, 1],
  ['an answer that took its time', 800, 110, 1],
])('what opens under a finger and %s', (_, after, x, counted) => {
  vi.advanceTimersByTime(after)
  tap(x)
  expect(taps).toBe(counted)
})

test('a tap that a busy phone hears of late, and that was meant for what stood there before', () => {
  const late = new MouseEvent('click', { clientX: 300, clientY: 500, detail: 1, bubbles: true })
  Object.defineProperty(late, 'timeStamp', { value: performance.now() - 50 })
  vi.advanceTimersByTime(900)
  button.dispatchEvent(late)
  expect(taps).toBe(0)
})

test('keys, and the way back step by step, are not held up', () => {
  tap(0, 0)
  expect(taps).toBe(1)
  releaseFinger()
  holdTaps()
  vi.advanceTimersByTime(400)
  tap(100)
  expect(taps).toBe(2)
})

test('a button takes no tap that was meant for what it was before', async () => {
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
