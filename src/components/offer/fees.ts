import { dollarRate } from '@/services/dollarRate'
import { useUserStore } from '@/store/user'
import { formatThousands, readFeeTiers } from '@/utils/money'
import { splitEbayFee, splitFee } from './prices'

/** What the owner pays and gets for an amount, on eBay in dollars. */
export function feesOf(amount: number | string, isEbay?: boolean) {
  const users = useUserStore()
  if (isEbay) return splitEbayFee(String(amount), readFeeTiers(users.quoteEbayFeeTipNew), dollarRate())
  return { tier: `${users.quoteTsFeeTip}%`, ...splitFee(String(amount), users.quoteTsFeeTip) }
}

interface Stake {
  amount: number | string
  isOwner: boolean
  isEbay?: boolean
  /** The other side has still to agree. */
  isOffer?: boolean
}

/** What a yes to a price means, under the question for it. */
export function sayStake({ amount, isOwner, isEbay, isOffer }: Stake) {
  const sign = isEbay ? '$' : '￥'
  const content = isOwner
    ? `预估结算金额 ${sign}${formatThousands(feesOf(amount, isEbay).rest)}`
    : `${isOffer ? '对方同意后' : '同意后'}，您需要按此价格付款`
  return { amount: `${sign}${formatThousands(amount)}`, content }
}
