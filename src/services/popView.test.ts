/*
 * Takes adverts through the whole cycle: isAdDue decides from the stored record, queuePopView
 * queues, and toShowPopView opens the page and stores the new count. The mocked `open` succeeds
 * unless a test makes it return undefined.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import type { Moves } from '@/platform/pages'
import { isAdDue, queuePopView, toShowPopView, type PopViewAd } from './popView'
import { useUserStore } from '@/store/user'

const open = vi.fn(() => Promise.resolve<object | undefined>({}))
const page = { open } as unknown as Moves

// With mode 0 the count runs on across days: 1 and 2 are below 3, but after the third show 3 < 3
// fails. Mode 1 compares just the date, and mode 2 ignores the frequency of 1.
test.each([
  [0, 3, [true, true, true, false]],
  [1, 3, [true, false, true, false]],
  [2, 1, [true, true, true, true]],
] as const)('mode %d with %d shows: two starts today, two tomorrow', async (popMode, popFrequency, shown) => {
  vi.useFakeTimers({ now: new Date(2026, 11, 20, 12) })
  setActivePinia(createPinia())
  const starts: boolean[] = []
  for (const day of [20, 20, 21, 21]) {
    vi.setSystemTime(new Date(2026, 11, day, 12))
    const record = useUserStore().swiperImgUrlsWithPath.wallet['a.png']
    starts.push(isAdDue({ popMode, popFrequency }, record))
    // The new count is `type.popFrequency` plus one, so the stored record must be passed along or
    // the count would stay at 1.
    if (starts.at(-1)) queuePopView({ route: 'wallet', pathname: 'a.png', adEvent: 'qiyu', mode: popMode, type: record ?? {} })
    await toShowPopView(page, 'wallet')
  }
  // Comes before the check, so that a failure doesn't leave the fake clock to the next test.
  vi.useRealTimers()
  expect(starts).toEqual(shown)
})

test('all adverts of a page are shown together, and stay queued when their page does not open', async () => {
  setActivePinia(createPinia())
  const advert = (pathname: string): PopViewAd => ({ route: 'tabMy', pathname, adEvent: '', mode: 2, type: {} })
  queuePopView(advert('a.png'))
  queuePopView(advert('b.png'))
  open.mockClear().mockResolvedValueOnce(undefined)
  await toShowPopView(page, 'tabMy')
  // The first call empties the queue before it waits for the page, so the second finds nothing.
  // With the failed attempt above, that makes two openings.
  await Promise.all([toShowPopView(page, 'tabMy'), toShowPopView(page, 'tabMy')])
  const showAds = ['a.png', 'b.png'].map((adImg) => ({ adImg, adEvent: '' }))
  expect(open.mock.calls).toEqual([1, 2].map(() => ['/pages/popView/index', { showAds }]))
})
