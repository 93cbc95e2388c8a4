import { fetchWarehouseCards, describeStatus } from '@/components/warehouse/fetchWarehouseCards'
import { cardNumber } from '@/components/warehouse/wareCards'
import { dataOf } from '@/serve/operation'
import { GiftStatus, orderApi, WareStatus, type GiftRequest } from '@/serve/order'
import { userApi } from '@/serve/user'
import type { Outcome } from '@/services/outcome'

/** Whether cards have gone to whom they were given: they may have gone elsewhere, from the account's other phone. Nothing while nobody can say. */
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
  // The newest of each card comes first. Receivers go by their name there.
  const own = ids.map((id) => records.find((record) => cardNumber(record) === id && record.orderStatus !== GiftStatus.revoked))
  const other = own.find((record) => record && record.nickName !== person.nickName)
  if (other) return `「${other.title}」已赠送给${other.nickName}`
  return own.includes(undefined) ? undefined : true
}
