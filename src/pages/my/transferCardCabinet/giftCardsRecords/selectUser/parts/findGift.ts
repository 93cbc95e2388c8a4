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
  const stays = await fetchWarehouseCards(ids)
  if (!stays) return undefined
  const elsewhere = stays.find(({ status }) => status !== WareStatus.stored)
  if (stays.length > 0) return elsewhere ? describeStatus(elsewhere) : false
  const [gifts, receiver] = await Promise.all([
    orderApi.giftCardList({ pageNumber: 1, page: 1, pageSize: 50, isReceive: 0 }),
    userApi.getOtherUserInfo(toUserID),
  ])
  const person = dataOf(receiver)
  const records = dataOf(gifts)?.list
  if (!person || !records) return undefined
  // Takes the newest record of each card, which comes first. Records contain only the recipient's name.
  const own = ids.map((id) => records.find((record) => cardNumber(record) === id && record.orderStatus !== GiftStatus.revoked))
  const other = own.find((record) => record && record.nickName !== person.nickName)
  if (other) return `「${other.title}」已赠送给${other.nickName}`
  return own.includes(undefined) ? undefined : true
}
