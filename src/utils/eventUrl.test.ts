/*
 * Checks where event targets lead: a page on the real page stack, an advert, customer service or a
 * mini program.
 */
import { expect, test, vi } from 'vitest'
import { openMiniProgram } from '@/platform/outside'
import { appMoves, topPage, type Moves } from '@/platform/pages'
import { startPages } from '@/platform/pages/start'
import { setServiceOpener, runEventUrl } from './eventUrl'

vi.mock('@/platform/outside', () => ({ openMiniProgram: vi.fn(async () => true) }))

const moves = appMoves as Moves
const home = '/pages/appHome/index'
const webPage = (url: string) => `/pages/pay/payWeb?url=${encodeURIComponent(url)}&title=${encodeURIComponent('系统消息')}`

test.each([
  ['https://example.com/qiyu?a=1&b=/tabs', webPage('https://example.com/qiyu?a=1&b=/tabs')],
  ['/tabs/pages/my/index', '/pages/my/index'],
  ['/pages/auction/index?auctionItemId=5', '/pages/auction/index?auctionItemId=5'],
  ['/tabs', home],
  ['javascript:alert("http://x")', home],
  ['', home],
  [undefined, home],
])('the target %s opens %s', (text, page) => {
  // Nothing renders the pages in this test, so opening one never finishes.
  startPages(() => new Promise(() => undefined))
  // Not awaited, because neither promise would settle. The page must therefore be on top
  // synchronously. Starting from home gives each case the same page underneath.
  void runEventUrl(moves, `/tabs${home}`)
  void runEventUrl(moves, text, '系统消息')
  expect(topPage()?.fullPath).toBe(page)
})

test('an advert page gets its picture and the target that a tap opens', async () => {
  const open = vi.fn()
  const tap = '/tabs/pages/my/index'
  // The copy replaces only `open`, so the calls are recorded and the real page stack stays as it
  // is.
  const page = { ...moves, open }
  expect(await runEventUrl(page, `/pages/popView/index?adImg=ads/1.jpg&adEvent=${encodeURIComponent(tap)}`)).toBe(true)
  expect(await runEventUrl(page, '/pages/popView/index?msg={"body":{"title":"中奖"}}')).toBe(false)
  // One call for two runs: the target without `adImg` returns false and opens nothing.
  expect(open.mock.calls).toEqual([['/pages/popView/index', { showAds: [{ adImg: 'ads/1.jpg', adEvent: tap }] }]])
})

test('opens customer service and mini programs', async () => {
  const show = vi.fn()
  setServiceOpener(show)
  await runEventUrl(moves, 'qiyu')
  await runEventUrl(moves, '/miniWXgh_123')
  expect(show).toHaveBeenCalledOnce()
  // The id is what follows "/miniWX".
  expect(openMiniProgram).toHaveBeenCalledWith({ id: 'gh_123' })
})
