import { expect, test, vi } from 'vitest'
import { openMiniProgram } from '@/platform/outside'
import { appMoves, topPage, type Moves } from '@/platform/pages'
import { startPages } from '@/platform/pages/start'
import { openServiceBy, runEventUrl } from './eventUrl'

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
])('%s leads to %s', (text, page) => {
  // Nothing draws the pages here, so none of them ever finishes opening.
  startPages(() => new Promise(() => undefined))
  void runEventUrl(moves, `/tabs${home}`)
  void runEventUrl(moves, text, '系统消息')
  expect(topPage()?.fullPath).toBe(page)
})

test('customer service and mini programs are no pages', async () => {
  const show = vi.fn()
  openServiceBy(show)
  await runEventUrl(moves, 'qiyu')
  await runEventUrl(moves, '/miniWXgh_123')
  expect(show).toHaveBeenCalledOnce()
  expect(openMiniProgram).toHaveBeenCalledWith({ id: 'gh_123' })
})
