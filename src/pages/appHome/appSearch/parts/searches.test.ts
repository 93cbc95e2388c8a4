/*
 * Checks the request bodies built for the card and shop tabs, and how a tab's fixed index is
 * mapped to its position among the visible tabs. The cases start from untouched filters and the
 * initial sorts, so an expected body shows what each change adds. Because `toEqual` fails on extra
 * fields with a defined value, the cases also prove that unset filters are left out.
 */
import { expect, test } from 'vitest'
import { createCardFilter, type CardChoices } from '@/components/search/choices'
import { addAuctionTypes } from '@/serve/auction'
import { auctionSearch, exchangeSearch, offerSearch, shopSearch } from './searches'
import { firstSorts, visibleIndexOf, visibleTabs } from './searchTabs'
import { countShopChoices, createShopFilter, type ShopChoices } from './shopFilter'

const choices = (change: Partial<CardChoices> = {}): CardChoices => ({ ...createCardFilter().applied, ...change })
const sorts = firstSorts()
const limits = { warehouses: [5, 8], hiddenBrokers: '' }

// Index 4 is 卡社 in the full list. Without the offers tab it moves to position 3, yet index 4 still
// opens it. The index of a hidden tab (3 or 5 here), a missing index and the out-of-range 9 open
// the first tab.
test.each([
  [{ offers: true, ofSport: false }, 6, 4, '卡社'],
  [{ offers: false, ofSport: false }, 5, 4, '卡社'],
  [{ offers: false, ofSport: false }, 5, 3, '竞价中'],
  [{ offers: true, ofSport: true }, 4, 5, '竞价中'],
  [{ offers: false, ofSport: true }, 3, 2, '交换'],
  [{ offers: true, ofSport: false }, 6, undefined, '竞价中'],
  [{ offers: true, ofSport: false }, 6, 9, '竞价中'],
])('with %j, %i tabs are visible, and index %s opens "%s"', (user, count, value, name) => {
  const tabs = visibleTabs(user)
  expect([tabs.length, tabs[visibleIndexOf(tabs, value)]?.name]).toEqual([count, name])
})

// Seller 1 limits the search to the known warehouses, 5 and 8. Excluding both leaves no ids, and
// the field is then absent instead of an empty list. The price is typed as text, "200", but sent
// as a number.
test.each<[Partial<CardChoices>, object]>([
  [
    { seller: 1, withoutWarehouses: [5, 8] },
    { onlyShowShop: 0, searchAuctionType: [0, 1] },
  ],
  [{ seller: 1 }, { onlyShowShop: 0, wareconfigIds: [5, 8] }],
  [{ seller: 2 }, { onlyShowShop: 1 }],
  [
    { signed: 1, lowest: '200' },
    { sign: 1, priceMin: 200, searchAuctionType: [0, 1] },
  ],
])('running auctions are searched with %j', (change, expected) => {
  const search = addAuctionTypes(auctionSearch('running', { text: '', choices: choices(change), sort: sorts.running }, limits))
  expect(search).toEqual({ orderStatus: '1', fromPage: 'search', fromType: 0, sortType: 'auction_end', ascSort: 'asc', ...expected })
})

test('each tab builds its own request', () => {
  const text = 'PSA 10'
  expect(auctionSearch('sold', { text, choices: choices(), sort: sorts.sold }, { ...limits, hiddenBrokers: '7' })).toEqual({
    keyword: text,
    orderStatus: '3',
    fromPage: 'search',
    fromType: 1,
    blackAgentIds: '7',
    sortType: 'auction_end',
    ascSort: 'desc',
  })
  expect(exchangeSearch({ text, choices: choices(), sort: sorts.exchange })).toEqual({
    keyword: text,
    switchSt: '6',
    type: 0,
    status: '0,1',
    sortType: 'rmb_price',
    ascSort: 'desc',
  })
  // Here the keyword is a list, unlike in the other requests.
  expect(offerSearch({ text, choices: choices({ inWarehouse: true }), sort: sorts.offers })).toEqual({
    keyword: [text],
    orderStatus: '0',
    fromPage: 'search',
    isWareCard: 1,
    sortType: 'bid_cnt',
    ascSort: 'desc',
  })
})

test('a shop search contains only the chosen filters', () => {
  const hints = { shopOpenTimeText: '营业时间', shopCloseTimeText: '营业时间', hideLoading: true }
  const none = createShopFilter().applied
  // Counts as 4: one for the address, two for the projects and one for the time. The city adds
  // nothing, since it belongs to the address.
  const some: ShopChoices = { ...none, cityName: '厦门市', address: '福建省厦门市', projects: ['篮球', '足球'], time: '09:30' }
  expect([shopSearch({ text: '', choices: none }), countShopChoices(none)]).toEqual([hints, 0])
  expect([shopSearch({ text: '晨光', choices: some }), countShopChoices(some)]).toEqual([
    {
      ...hints,
      keyword: '晨光',
      cityName: '厦门市',
      address: '福建省厦门市',
      shopProject: '篮球,足球',
      shopOpenTime: '09:30:00',
      shopCloseTime: '09:30:00',
    },
    4,
  ])
})
