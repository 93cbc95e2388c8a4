/*
 * Tracks each gift of a card from the offer until it is accepted or revoked. `give` records one
 * waiting gift per card and posts it; `acceptGift` and `revokeGift` both end it through `settle`,
 * which lets a gift leave the waiting state only once. The status doubles as a lock on the card,
 * since `findAvailableCards` refuses cards in a waiting gift. Ended gifts stay in the map as
 * history for `listGifts`.
 */
import type { GiftRecord, GiftRequest } from '@/serve/order'
import { GiftStatus } from '@/serve/records/warehouse'
import { MessageCode } from '@/utils/cardData'
import { accounts } from './accounts'
import { fail, nextId, now, state, timeText } from './answer'
import { cards } from './cabinets'
import { postCustomMessage } from './chat'
import { describePerson } from './people'
import { findStoredCards } from './storedCards'

// Gifts of cards in the transfer warehouse. They are offered in a chat, and change owners when accepted.

const waiting = 0
const { accepted, revoked } = GiftStatus

interface Gift extends Required<Pick<GiftRecord, 'title' | 'imgs' | 'createdAt' | 'updatedAt' | 'orderStatus'>> {
  orderNo: string
  from: number
  to: number
  cabinetId: number
  authenticNumber: string
}

/**
 * Keyed by order number. The map keeps the order of insertion, which `listGifts` reverses.
 */
const gifts = state(() => new Map<string, Gift>())
const passwords = state(() => new Map<number, string>())

export const hasGiftPassword = (userId: number) => passwords.has(userId)
export const setGiftPassword = (userId: number, password: string) => void passwords.set(userId, password)

/** True while the card is part of a pending gift. */
export const isPendingGift = (cabinetId: number) =>
  [...gifts.values()].some((gift) => gift.cabinetId === cabinetId && gift.orderStatus === waiting)

/** Like `findStoredCards`, but also fails for a card in a pending gift. */
export function findAvailableCards(userId: number, numbers: readonly (number | string)[]) {
  const found = findStoredCards(userId, numbers)
  return found.some(({ cabinetId }) => isPendingGift(cabinetId)) ? fail(500, '卡片已赠送') : found
}

/** Posts the gift into the chat, or withdraws it there. */
function postGift({ from, to, orderNo, imgs, title, authenticNumber }: Gift, opMethod: 'add' | 'del') {
  const cardInfo = { orderNo, img: imgs, title, authenticNumber }
  const caption = opMethod === 'add' ? '我赠送了一张卡片' : '我撤销了卡片赠送'
  postCustomMessage({
    from,
    to,
    msgType: MessageCode.gift,
    data: { cardInfo, opActionList: [{ opMethod, msgID: orderNo }] },
    pushContent: caption,
  })
}

/**
 * All checks come before the first gift is recorded, and the cards are checked together. If one of
 * two cards is already in a pending gift, neither is given.
 */
export function give(from: number, { authenticNumber, passWord, toUserID: to, toUserPhoneTag }: GiftRequest) {
  if (to === from) fail(500, '不能赠送给自己')
  if (accounts.get(to)?.phone !== toUserPhoneTag) fail(500, '收卡方手机号不正确')
  // Without the first test, a request that lacks a password would match a user who never set one,
  // as both sides would be undefined.
  if (!passWord || passwords.get(from) !== passWord) fail(500, '赠送密码错误')
  for (const card of findAvailableCards(from, authenticNumber.map(Number))) {
    const { cabinetId, title = '', imgs } = card
    const time = timeText(now())
    const gift = {
      orderNo: `ZS${nextId()}`,
      from,
      to,
      cabinetId,
      title,
      imgs,
      authenticNumber: String(card.authenticNumber),
      createdAt: time,
      updatedAt: time,
      orderStatus: waiting,
    }
    gifts.set(gift.orderNo, gift)
    postGift(gift, 'add')
  }
}

/**
 * Fails for a gift that has already ended. Callers must therefore handle a repetition of the same
 * step before they come here.
 */
function settle(gift: Gift, orderStatus: number) {
  if (gift.orderStatus !== waiting) fail(500, gift.orderStatus === accepted ? '卡片已被领取' : '赠送已撤销')
  Object.assign(gift, { orderStatus, updatedAt: timeText(now()) })
}

/** Succeeds also when repeated after a lost response. */
export function acceptGift(userId: number, orderNo: string) {
  const gift = gifts.get(orderNo)
  // Covers two cases with one message: an unknown order number, where `gift?.to` is undefined, and
  // a gift meant for somebody else.
  if (gift?.to !== userId) return fail(500, '没有找到这份赠送')
  if (gift.orderStatus === accepted) return
  settle(gift, accepted)
  // Changes the owner of the live card, and only after `settle` has succeeded, so a revoked gift
  // can't move it.
  Object.assign(cards.get(gift.cabinetId) ?? {}, { userId })
}

export function revokeGift(userId: number, orderNo: string) {
  const gift = gifts.get(orderNo)
  if (gift?.from !== userId) return fail(500, '没有找到这份赠送')
  // Returning here keeps a repeated request from posting the withdrawal a second time.
  if (gift.orderStatus === revoked) return
  settle(gift, revoked)
  postGift(gift, 'del')
}

/** Newest first, each with the other user. */
export const listGifts = (userId: number, isReceived: boolean): GiftRecord[] =>
  [...gifts.values()]
    .filter(({ from, to }) => (isReceived ? to : from) === userId)
    .reverse()
    .map(({ authenticNumber, title, imgs, createdAt, updatedAt, orderStatus, from, to }) => {
      const { nickName, avatarOss } = describePerson(isReceived ? from : to) ?? {}
      return { authenticNumber, title, imgs, createdAt, updatedAt, orderStatus, nickName, avatarOss }
    })
