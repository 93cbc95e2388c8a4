/*
 * Lets users apply for a shop, lists shops for visitors and supplies shipping rules. A user has at
 * most one shop, held in the shared `shops` map by owner id. An application starts with status 0,
 * and the review action then sets another status. The list combines shop data with the owner's
 * profile and chat group, and it remembers the searched words.
 */
import { configApi } from '@/serve/config'
import { shopApi } from '@/serve/shop'
import { requireUser } from '../accounts'
import { chat } from '../chat/state'
import { act, answer, cutPage, fail, state } from '../answer'
import { hasWords } from '../cards'
import { describePerson } from '../people'
import { rememberWords } from '../searchWords'
import { findShop, shops } from '../shops'

// Card shops and their shipping rules.

answer(shopApi.getShopInfo, (request) => {
  const shop = shops.get(requireUser(request).userId)
  if (!shop) return null
  // The client expects these two fields capitalised here, while `shops` and the list use lower
  // case.
  const { shopProject, shopService, ...rest } = shop
  return { ...rest, ShopProject: shopProject, ShopService: shopService }
})

answer(shopApi.addShop, (request) => {
  const { userId } = requireUser(request)
  // Only a pending application blocks a new one. With any other status, the request replaces the
  // existing shop and starts again at 0.
  if (shops.get(userId)?.status === 0) fail(500, '申请正在审核中')
  shops.set(userId, { ...request.data, status: 0 })
})
act<{ status: number }>('review shop', ({ userId, data }) => {
  const shop = shops.get(userId)
  if (shop) shop.status = data.status
})

/**
 * Compares whole comma-separated entries: "A,C" is found in "A,B,C", but "A" isn't found in "AB".
 * An empty or missing `wanted` matches every shop.
 */
const hasAll = (list: string, wanted = '') => !wanted || wanted.split(',').every((word) => list.split(',').includes(word))

answer(shopApi.getShopList, ({ data, userId: me }) => {
  const { keyword = '', provinceName, cityName, regionName, shopOpenTime: time } = data
  rememberWords({ userId: me }, data)
  // Empty filters match everything. Times are compared as text, which works for zero-padded hours.
  // Cutting the time to five characters keeps a shop that closes at "18:00" in the results for
  // "18:00:00", which would otherwise sort after it.
  const found = [...shops].filter(
    ([userId, shop]) =>
      findShop(userId) &&
      hasWords(shop.shopName, keyword.trim()) &&
      (!provinceName || shop.provinceName === provinceName) &&
      (!cityName || shop.cityName === cityName) &&
      (!regionName || shop.regionName === regionName) &&
      (!time || (shop.shopOpenTime <= time && time.slice(0, 5) <= shop.shopCloseTime)) &&
      hasAll(shop.shopProject, data.shopProject) &&
      hasAll(shop.shopService, data.shopService),
  )
  const rows = found.flatMap(([userId, shop]) => {
    // Takes the first team owned by the shop's user. Chat stores ids as strings, hence the
    // conversion. Without a group, `tid` and `joined` are absent from the row.
    const group = [...chat.teams.values()].find(({ record }) => record.owner === String(userId))
    const person = describePerson(userId)
    const { shopName, shopOpenTime, shopCloseTime, shopProject, shopService } = shop
    const place = { cityName: shop.cityName, regionName: shop.regionName }
    return person
      ? {
          ...person,
          ...place,
          shopName,
          shopOpenTime,
          shopCloseTime,
          shopProject,
          shopService,
          ...(group && { tid: group.record.teamId, joined: group.members.has(String(me)) }),
        }
      : []
  })
  return { cardSocietyListInfo: cutPage(rows, data) }
})

const introduction = state(() => ({ remark: '<p>晨光卡社自 2016 年起专营球星卡，所有卡片均为实物拍摄，当天付款当天发货。</p>' }))
// Merges into the existing object, so fields missing from `data` keep their value.
act<typeof introduction>('introduce shop', ({ data }) => Object.assign(introduction, data))

// The first rule is the default with a fee of 18. The others apply to the provinces they name: one
// leaves the freight to the recipient and so has no fee, the other ships for 0.
answer(configApi.getShipRuleDetail, () => ({
  ...introduction,
  rules: [
    { isDefault: true, isFreightCollect: false, shipFee: 18 },
    { provinces: '540000,650000', isFreightCollect: true },
    { provinces: '350000', isFreightCollect: false, shipFee: 0 },
  ],
}))
