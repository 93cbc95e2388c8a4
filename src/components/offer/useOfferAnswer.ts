import { BidStatus, ebayBuyer, orderApi, type QuoteBidBody } from '@/serve/order'
import { createMoneyAction, type Outcome } from '@/services/outcome'
import { isMe } from '@/utils/account'
import { formatThousands } from '@/utils/money'
import { isRefusal } from './thread'

/** An offer or an answer to one. `refuse` has no `price`. */
interface OfferAnswer {
  kind: 'offer' | 'refuse' | 'agree'
  /** The answered row; undefined for a first offer. */
  rowId?: number
  price?: number
  note?: string
}

const names = { offer: '报价', refuse: '拒绝', agree: '同意' }

interface Options {
  offerId: number
  /** The buyer whose thread the owner views; `ebayBuyer` for eBay. */
  buyerId?: number
  /** `orderNo`: number of the new order, if the response has one. */
  done: (answer: OfferAnswer, orderNo: string | undefined) => unknown
  failed?: (answer: OfferAnswer) => unknown
}

/** Sends offers and answers, each only once. After a lost response the thread shows whether the answer was saved. */
export function useOfferAnswer({ offerId, buyerId, done, failed }: Options) {
  const isEbay = buyerId === ebayBuyer

  function send({ kind, rowId, price, note }: OfferAnswer) {
    const about = { auctionOfferID: offerId, ...(rowId && { auctionOfferDetailID: rowId }) }
    if (kind === 'agree') return orderApi.quoteAgree(about)
    const offer: Partial<QuoteBidBody> =
      price === undefined ? {} : { ...(note && { offerDesc: note }), ...(isEbay ? { usdOfferPrice: price } : { offerPrice: price }) }
    return orderApi.quoteBid({ ...about, ...offer })
  }

  /** Compares the owner's latest answer, which may come from the user's other phone. */
  async function hasAnsweredEbay({ kind, rowId = 0, price }: OfferAnswer): Promise<Outcome | undefined> {
    const offers = await orderApi.queryOwnerEbayOffer({ offerId, pageNumber: 1, pageSize: 100 })
    if (offers?.resultCode !== 200) return undefined
    const offer = offers.data?.data?.find(({ auctionOfferDetailID }) => auctionOfferDetailID === rowId)
    if (!offer || offer.isNeedAnswer) return false
    const entries = await orderApi.queryEbayAndOwnerSessionOffer({ auctionOfferId: offerId, auctionOfferDetailId: rowId })
    if (entries?.resultCode !== 200) return undefined
    const said = entries.data?.data?.find(({ offerUserId }) => offerUserId !== ebayBuyer)?.ebayOfferUsdPrice
    if (said === undefined) return kind !== 'offer' || '您已拒绝该报价'
    return said === (kind === 'agree' ? offer.ebayOfferUsdPrice : price) || `您已报价$${formatThousands(said)}`
  }

  async function hasHappened(answer: OfferAnswer): Promise<Outcome | undefined> {
    if (isEbay) return hasAnsweredEbay(answer)
    const { kind, rowId, price } = answer
    const reply = await orderApi.getQuoteBidHist({
      page: 1,
      pageSize: 20,
      direction: 'newer',
      auctionOfferID: offerId,
      ...(buyerId && { buyerUserId: buyerId }),
    })
    if (reply?.resultCode !== 200) return undefined
    const rows = reply.data ?? []
    const answered = rows.findIndex(({ auctionOfferDetailId }) => auctionOfferDetailId === rowId)
    if (kind === 'agree')
      return rows[0]?.status === BidStatus.agreed && (answered === 0 || `双方已按￥${formatThousands(rows[0].price)}成交`)
    const own = rows.slice(0, answered < 0 ? undefined : answered).find(({ userId }) => isMe(userId))
    if (!own) return false
    // The answer may come from the user's other phone.
    const isRefused = isRefusal(own, own.userId)
    return (
      (kind === 'refuse' ? isRefused : own.price === price) || (isRefused ? '您已拒绝该报价' : `您已报价￥${formatThousands(own.price)}`)
    )
  }

  return createMoneyAction<OfferAnswer, { orderNo?: string }>({
    name: ({ kind }) => names[kind],
    send,
    hasHappened,
    done: (data, answer) => done(answer, data?.orderNo),
    failed: (_reply, answer) => failed?.(answer),
  })
}
