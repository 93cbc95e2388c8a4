/*
 * Checks how auction searches are completed before sending and how replies are completed
 * afterwards, with the network function `http` replaced. Searches are read back from its last
 * call, while a reply is supplied for a single call. The last test calls `completeAuctions`
 * directly, so that it can choose the request's time.
 */
import { expect, test, vi } from 'vitest'
import { http } from './request'
import { auctionApi, completeAuctions, type AuctionListItem, type AuctionSearchBody } from './auction'

vi.mock('./request', () => ({ http: vi.fn(async () => undefined) }))

const page = { page: 1, pageSize: 10 }

test.each<[string, Partial<AuctionSearchBody>, number[] | undefined]>([
  ['without a filter', {}, [0, 1]],
  ["for the platform's own sales", { onlyShowShop: 0 }, [0, 1]],
  ["for merchants' sales", { onlyShowShop: 1 }, undefined],
  ['for external auction houses', { isSearchEbay: 10 }, undefined],
  ['with an empty list of warehouses', { wareconfigIds: [] }, undefined],
  ['for one auction house', { searchAuctionType: [15] }, [15]],
])('a search %s is sent with the right auction types, which stay in the search for later pages', (_, search, types) => {
  // A new record for each case, because the call may write `searchAuctionType` into it.
  const body: AuctionSearchBody = { ...page, ...search }
  void auctionApi.searchAuctionItem(body)
  expect(vi.mocked(http).mock.lastCall?.[0]).toMatchObject({
    url: '/search/searchAuctionItem',
    method: 'POST',
    hideLoading: true,
    data: body,
  })
  expect(body.searchAuctionType).toEqual(types)
})

test('numbers of an auction that are missing or text are read as numbers', async () => {
  // `currBidIndex` is absent and must become 0.
  const data = { auctionEnd: 100_000, orderStatus: '-100', isNeedPayMargin: '0', bidAddCnt: '0' }
  vi.mocked(http).mockResolvedValueOnce({ resultCode: 200, message: '', data })
  const auction = (await auctionApi.getAuctionDetail({ auctionId: 1 }))?.data
  expect(auction).toMatchObject({ orderStatus: -100, isNeedPayMargin: 0, bidAddCnt: 0, currBidIndex: 0 })
})

test('`readAt` is set from one hour before the end of an auction, and is at most one hour after the end', () => {
  const read = (time: number) => {
    const auctions = [{ auctionEnd: 100_000 }, {}, undefined] as AuctionListItem[]
    completeAuctions({ cardCabinet: auctions }, time * 1000)
    return auctions[0]?.readAt
  }
  // With no clock offset, the end is 100_000_000 ms and an hour is 3_600_000. At 90_000 s the end
  // is over an hour away, so nothing is set; at 200_000 s the value has stopped at 103_600_000.
  expect([90_000, 99_990, 100_010, 200_000, 300_000].map(read)).toEqual([undefined, 99_990_000, 100_010_000, 103_600_000, 103_600_000])
})
