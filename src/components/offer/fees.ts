import { dollarRate } from '@/services/dollarRate'
import { useUserStore } from '@/store/user'
import { formatThousands, readFeeTiers } from '@/utils/money'
import { splitEbayFee, splitFee } from './prices'

/** The fee for an amount and what remains for the owner; in dollars on eBay. */
export function feesOf(amount: number | string, isEbay?: boolean) {
  const users = useUserStore()
  if (isEbay) return splitEbayFee(String(amount), readFeeTiers(users.quoteEbayFeeTipNew), dollarRate())
  return { tier: `${users.quoteTsFeeTip}%`, ...splitFee(String(amount), users.quoteTsFeeTip) }
}

interface PriceQuestion {
  amount: number | string
  isOwner: boolean
  isEbay?: boolean
  /** The other side still has to agree. */
  isOffer?: boolean
}

/** Text for confirming a price: what the owner will get, or that the buyer has to pay. */
export function priceQuestion({ amount, isOwner, isEbay, isOffer }: PriceQuestion) {
  const sign = isEbay ? '$' : '￥'
  const content = isOwner
    ? `预估结算金额 ${sign}${formatThousands(feesOf(amount, isEbay).rest)}`
    : `${isOffer ? '对方同意后' : '同意后'}，您需要按此价格付款`
  return { amount: `${sign}${formatThousands(amount)}`, content }
}
