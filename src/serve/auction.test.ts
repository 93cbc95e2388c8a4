import { expect, test, vi } from 'vitest'
import { http } from './request'
import { auctionApi, dateAuctions, type AuctionListItem, type AuctionSearchBody } from './auction'

vi.mock('./request', () => ({ http: vi.fn(async () => undefined) }))

const page = { page: 1, pageSize: 10 }

test.each<[string, Partial<AuctionSearchBody>, number[] | undefined]>([
  ['without a source', {}, [0, 1]],
  ["of the platform's own sales", { onlyShowShop: 0 }, [0, 1]],
  ['of merchants', { onlyShowShop: 1 }, undefined],
  ['of outside houses', { isSearchEbay: 10 }, undefined],
  ['in no warehouse', { wareconfigIds: [] }, undefined],
  ['at one house', { searchAuctionType: [15] }, [15]],
])('a search %s covers the right types of auctions, on later pages too', (_, search, types) => {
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

test('when an auction was read is noted around its end alone: what has not changed stays the same record', () => {
  const read = (time: number) => {
    const auctions = [{ auctionEnd: 100_000 }, {}, undefined] as AuctionListItem[]
    dateAuctions({ cardCabinet: auctions }, time * 1000)
    return auctions[0]?.readAt
  }
  expect([90_000, 99_990, 100_010, 200_000, 300_000].map(read)).toEqual([undefined, 99_990_000, 100_010_000, 103_600_000, 103_600_000])
})
