/*
 * Plays the user without any component: the tests open dialogs and pages, call `answer` on visible
 * entries and compare what `dialogs` shows. The queues and the toast are module state that carries
 * over between tests, so dialogs must be answered by the end of each. Fake timers let toasts
 * expire without waiting.
 */
import { nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { chooseAction, confirm, dialogs, hideLoading, showLoading, toast } from './dialogs'
import { back, open, relaunch, switchTab, top } from './pages/stack'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test("a new toast is shown for its full duration, and the loading indicator doesn't affect it", () => {
  showLoading()
  showLoading()
  toast('first', { duration: 1000 })
  vi.advanceTimersByTime(900)
  toast('second', { duration: 1000 })
  hideLoading()
  expect(dialogs.loading).toBeUndefined()
  // Now at 1800 ms. The first toast's timer, due at 1000, would have removed the second toast,
  // which ends at 1900.
  vi.advanceTimersByTime(900)
  expect(dialogs.toast?.text).toBe('second')
  vi.advanceTimersByTime(100)
  expect(dialogs.toast).toBeUndefined()
})

test('each question gets its own answer, and a new action sheet dismisses the open one', async () => {
  const [first, second] = [confirm({ content: 'a' }), confirm({ content: 'b' })]
  dialogs.questions.at(-1)?.answer(true)
  // The first answer removed 'b' from the list, so the last entry is now 'a'.
  dialogs.questions.at(-1)?.answer(false)
  expect(await Promise.all([first, second])).toEqual([false, true])

  const [old, fresh] = [chooseAction(['a']), chooseAction(['a', 'b'])]
  dialogs.choice?.answer(1)
  expect(await Promise.all([old, fresh])).toEqual([-1, 1])
})

test('a question that no longer applies closes with a reason, once its page is on top', async () => {
  void relaunch('pages/appHome/index')
  void open('pages/auction/index')
  const why = ref('')
  const asked = confirm({ content: 'bid?', closeReason: () => why.value })
  void open('pages/captcha/index')
  why.value = 'it is over'
  await nextTick()
  // Hidden but still unanswered: the reason isn't read while another page is on top.
  expect([dialogs.questions, dialogs.toast]).toEqual([[], undefined])
  void back()
  await nextTick()
  expect([await asked, dialogs.questions, dialogs.toast?.text]).toEqual([false, [], 'it is over'])
})

test("a page's questions are hidden on other pages, and answered with no when the page closes", async () => {
  void relaunch('pages/appHome/index')
  void open('pages/auction/index')
  const asked = [confirm({ content: 'agree?' }), chooseAction(['a'])]
  const seen = () => [dialogs.questions.map(({ content }) => content), dialogs.choice?.items]

  void open('pages/captcha/index')
  const above = confirm({ content: 'above' })
  expect(seen()).toEqual([['above'], undefined])
  void back()
  expect([await above, seen()]).toEqual([false, [['agree?'], ['a']]])

  void open('pages/my/discountCoupon/index', {}, { chosen: () => void confirm({ content: 'all of them?' }) })
  // The handler runs while the coupon page is on top, yet its question belongs to the page that
  // passed the handler.
  top.value?.opener.emit('chosen')
  expect(seen()).toEqual([[], undefined])
  void back()
  expect(seen()).toEqual([['agree?', 'all of them?'], ['a']])

  void switchTab('pages/my/index')
  expect([await Promise.all(asked), seen()]).toEqual([
    [false, -1],
    [[], undefined],
  ])
})
