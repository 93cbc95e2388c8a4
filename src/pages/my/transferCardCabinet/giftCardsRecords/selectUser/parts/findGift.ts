import { fetchWarehouseCards, describeStatus } from '@/components/warehouse/fetchWarehouseCards'
import { cardNumber } from '@/components/warehouse/wareCards'
import { dataOf } from '@/serve/operation'
import { GiftStatus, orderApi, WareStatus, type GiftRequest } from '@/serve/order'
import { userApi } from '@/serve/user'
import type { Outcome } from '@/services/outcome'

/**
 * Checks whether the cards were given to this person. Returns a text if something else has happened to them, such as a request from
 * the account's other phone, and undefined when unknown.
 */
export async function findGift({
  authenticNumber: ids,
  toUserID,
}: Pick<GiftRequest, 'authenticNumber' | 'toUserID'>): Promise<Outcome | undefined> {
  const cards = await fetchWarehouseCards(ids)
  if (!cards) return undefined
  const movedCard = cards.find(({ status }) => status !== WareStatus.stored)
  if (cards.length > 0) return movedCard ? describeStatus(movedCard) : false
  const [gifts, receiver] = await Promise.all([
    orderApi.giftCardList({ pageNumber: 1, page: 1, pageSize: 50, isReceive: 0 }),
    userApi.getOtherUserInfo(toUserID),
  ])
  const person = dataOf(receiver)
  const records = dataOf(gifts)?.list
  if (!person || !records) return undefined
  // Takes the newest record of each card, which comes first. Records contain only the recipient's name.
  const latestGifts = ids.map((id) => records.find((record) => cardNumber(record) === id && record.orderStatus !== GiftStatus.revoked))
  const otherGift = latestGifts.find((record) => record && record.nickName !== person.nickName)
  if (otherGift) return `「${otherGift.title}」已赠送给${otherGift.nickName}`
  return latestGifts.includes(undefined) ? undefined : true
}
