/*
 * Turns a tap on a backend card into a page, a dialog or an app event. The throttled handler
 * fetches the message, stops if `cardEnding` returns something for it, and otherwise picks an
 * action by message code, with the order page as fallback. Order and address actions read
 * `currentState`, while the others read the card's own data through `cardDataOf`.
 */
import { createAddressWithdrawal, readProposal } from '@/components/address/addressChange'
import { detailPage } from '@/components/order/useOrderSteps'
import { confirm } from '@/platform/dialogs'
import { emit } from '@/platform/events'
import type { IMMessage } from '@/platform/im'
import { usePage } from '@/platform/pages'
import type { SellType } from '@/serve/order'
import { isMe } from '@/utils/account'
import { cardDataOf, MessageCode, type CardEntry } from '@/utils/cardData'
import { createThrottle } from '@/utils/timing'
import { currentState, cardEnding } from './cardStates'
import { albumOf } from './cardContent'
import { cardsOf, codeOf, giftOf } from './serverCard'

declare module '@/platform/events' {
  interface GlobalEvents {
    /** Asks the visible chat to claim this gift for the user. */
    getGiftCards: CardEntry
    /** Asks the visible chat to open a trade plan. */
    openTradePlan: { account: string; negociationId: number }
  }
}

/** Returns the tap handler for a card posted by the backend. */
export function useCardTap(messageOf: () => IMMessage) {
  const page = usePage()
  const withdrawAddress = createAddressWithdrawal()

  function openOrder(message: IMMessage) {
    const { orderNo, sellType } = currentState(message)
    // Without an order number the tap does nothing, which also covers cards whose code has no
    // entry in `taps`.
    if (orderNo) void page.open(detailPage({ sellType: Number(sellType) as SellType }), { orderNo })
  }

  async function openAddress(message: IMMessage) {
    const { orderNo = '', subOrderStatus, applierId, jsonData = '' } = currentState(message)
    if (!orderNo) return
    // A missing, empty or 0 step is falsy as a number and goes on to the address actions below; a
    // step of 1 or "1" opens the order instead.
    if (Number(subOrderStatus)) return openOrder(message)
    if (!isMe(applierId)) return void page.open('/pagesA/addShippingAddress/index', { jsonData, orderNo })
    const proposal = readProposal(jsonData)
    if (proposal && (await confirm({ content: '确定取消修改收货地址？' }))) await withdrawAddress({ ...proposal, orderNo }, jsonData)
  }

  function openTrade(message: IMMessage) {
    // The page loads the trade itself, since the card's data may be outdated.
    void page.open('/pages/cardFriends/group-trade/create', { to: message.to, tradeID: cardDataOf(message).tradeID ?? 0 })
  }

  function openAlbum(message: IMMessage) {
    const { userId, nickName = '', cabinetGroupId = '' } = albumOf(cardDataOf(message))
    if (isMe(userId)) void page.open('/pages/publishGoods/index', { cabinetGroupId })
    else
      void page.open('/pages/message/cardSelect', { isFromDetail: 'true', cardInfo: { nickName, userId, cabinetId: '' }, cabinetGroupId })
  }

  const taps: Record<number, (message: IMMessage) => unknown> = {
    [MessageCode.gift](message) {
      const gift = giftOf(cardDataOf(message))
      // The sender's own tap on a gift does nothing, nor does a gift without an order number.
      if (!isMe(message.from) && gift.orderNo) emit('getGiftCards', gift)
    },
    [MessageCode.post](message) {
      const { notesId } = cardDataOf(message)
      if (notesId) void page.open('/pages/post/postDetail/index', { notesId })
    },
    [MessageCode.cards](message) {
      const [item] = cardsOf(cardDataOf(message))
      if (item) void page.open('/pages/appHome/CardDetail', { item })
    },
    [MessageCode.groupTrade]: openTrade,
    [MessageCode.album]: openAlbum,
    [MessageCode.address]: openAddress,
    [MessageCode.plan](message) {
      const { negociationId } = cardDataOf(message)
      if (negociationId) emit('openTradePlan', { account: message.target, negociationId })
    },
  }

  return createThrottle(() => {
    // Fetched inside the handler, so a tap acts on the message of that moment and not on one
    // captured at setup.
    const message = messageOf()
    // A message without `msgType` has the code NaN, which matches no key and so falls back to
    // `openOrder`.
    if (!cardEnding(message)) void (taps[codeOf(message)] ?? openOrder)(message)
  }, 500)
}
