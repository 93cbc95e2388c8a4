import { Big } from 'big.js'
import { CouponType, OrderStatus, SellType, type CabinetBrief, type OrderCoupon, type OrderInfo } from '@/serve/order'
import { isJersey } from '@/serve/records/cabinet'
import { centsToYuan, computeFee, findFeeTier, formatThousands, getFeeRate, multiplyRoundDown, readFeeTiers } from '@/utils/money'
import { receivedCards, isExchange, isOffer, isSoldToEbay, readCoupons, readOrderData, sideOf, type OrderSide } from './readOrder'
import { isStillValid, redPacketName } from './vouchers'

// Costs and income of an order, for one of its sides. Calculated exactly; an amount with a missing part is undefined.

/** Returns undefined for text that isn't a number; lines that need the amount are left out. */
function toBig(value: unknown): Big | undefined {
  try {
    return value === null || value === undefined || value === '' ? undefined : new Big(value as string)
  } catch {
    return undefined
  }
}

const yuan = (fen: Big | undefined) => fen?.div(100)
const isPositive = (amount: Big | undefined): amount is Big => amount?.gt(0) ?? false
const sum = (amounts: (Big | undefined)[]) => amounts.reduce<Big>((total, amount) => total.plus(amount ?? 0), new Big(0))
const minus = (from: Big | undefined, amount: Big | undefined) => (from && amount ? from.minus(amount) : undefined)

/** Only coupons that reduce the price. */
const listDeductions = (text: string | undefined) =>
  readCoupons(text)
    .filter(({ deductAmount }) => Number(deductAmount) > 0)
    .map((coupon) => ({ ...coupon, name: coupon.name || '金额抵扣' }))

const deducted = (coupons: readonly OrderCoupon[]) => sum(coupons.map(({ deductAmount }) => toBig(deductAmount)))

/** The order's amounts, named from the viewer's side. */
function readParts(order: OrderInfo, side: OrderSide) {
  const data = readOrderData(order)
  const isBuyer = side === 'buyer'
  const fee = isJersey(order) && isExchange(order) ? new Big(0) : toBig(isBuyer ? order.buyerFeeV2 : order.sellerFeeV2)
  return {
    data,
    fee,
    ownPay: toBig(isBuyer ? order.buyerPay : order.sellerPay),
    otherPay: toBig(isBuyer ? order.sellerPay : order.buyerPay),
    shipFee: toBig(isBuyer ? data.buyerShipFee : data.sellerShipFee) ?? new Big(0),
    coupons: listDeductions(isBuyer ? data.buyerCoupons : data.sellerCoupons),
  }
}

const paidAmount = ({
  ownPay,
  shipFee,
  coupons,
}: Pick<ReturnType<typeof readParts>, 'ownPay' | 'shipFee'> & { coupons: readonly OrderCoupon[] }) =>
  yuan(minus(ownPay?.plus(shipFee), deducted(coupons)))

// Rows

interface RowAmounts {
  /** In yuan; empty when the line is left out. */
  receivable: string
  paid: string
  /** In yuan; empty when there is none or the order is no longer unpaid. */
  redPacket: string
  /** The buyer's price in yuan, without deductions. */
  price: string
}

const formatPositive = (amount: Big | undefined) => (isPositive(amount) ? amount.toFixed(2) : '')

function receivableOf(
  order: OrderInfo,
  side: OrderSide | undefined,
  { data, fee, otherPay }: ReturnType<typeof readParts>,
): Big | undefined {
  const ebayRate = Number(data.ebayServiceFeeRate)
  // Floating point on purpose: the backend calculates the payout with the same rounding error.
  if (side !== 'buyer' && isSoldToEbay(order) && ebayRate) return toBig(multiplyRoundDown(order.buyerPay, 0.01 * (1 - ebayRate)))
  if (!isOffer(order)) return yuan(minus(otherPay, fee))
  const fees = [order.buyerFeeV2, order.sellerFeeV2]
  return fees.includes(undefined) ? undefined : yuan(minus(otherPay, sum(fees.map(toBig))))
}

/** Amounts for a row of a list. Expired coupons count too: they were valid when the order was made. */
export function rowAmounts(order: OrderInfo, me: number): RowAmounts {
  const side = sideOf(order, me)
  const parts = readParts(order, side ?? 'seller')
  const { data } = parts
  const redPackets = readCoupons(data.buyerCoupons || data.sellerCoupons).filter(
    ({ couponType, name }) => couponType === CouponType.redPacket || name === redPacketName,
  )
  const redPacket = deducted(redPackets)
  return {
    receivable: formatPositive(receivableOf(order, side, parts)),
    paid: formatPositive(paidAmount(parts)),
    redPacket: order.status === OrderStatus.unpaid && redPacket.gt(0) ? centsToYuan(redPacket.toString()) : '',
    price: formatPositive(yuan(toBig(order.buyerPay))),
  }
}

// Detail pages

export interface AmountLine {
  label: string
  /** Text with sign and currency. */
  amount: string
  /** `total` is the last line, `deduction` reduces the price, `income` is paid out to the user. */
  kind?: 'total' | 'deduction' | 'income'
}

const inYuan = (amount: Big) => `￥${formatThousands(amount.toString())}`
const inDollars = (amount: Big) => `$${formatThousands(amount.toString())}`

const line = (label: string, amount: Big | undefined, kind?: AmountLine['kind']): AmountLine[] =>
  isPositive(amount) ? [{ label, amount: inYuan(amount), kind }] : []

const priceOf = (cards: readonly CabinetBrief[]) => sum(cards.map(({ rmbPrice }) => toBig(rmbPrice)))

/** Sorts red packets first and drops expired coupons. */
function validDeductions(coupons: readonly OrderCoupon[]) {
  const valid = coupons.filter(({ expireDate }) => isStillValid(expireDate))
  const isRedPacket = ({ name }: OrderCoupon) => name === redPacketName
  return [...valid.filter(isRedPacket).reverse(), ...valid.filter((coupon) => !isRedPacket(coupon))]
}

const deductionLines = (coupons: readonly OrderCoupon[]): AmountLine[] =>
  coupons.map(({ name = '', deductAmount = 0 }) => ({
    label: name,
    amount: `-${inYuan(new Big(deductAmount).div(100))}`,
    kind: 'deduction',
  }))

const isSettled = ({ status }: OrderInfo) => status > 0 && status !== OrderStatus.unpaid && status !== OrderStatus.cancelled

/** The amounts of a paid order. Empty for other orders, and for an exchange without income. */
export function detailAmounts(order: OrderInfo, me: number): AmountLine[] {
  const side = sideOf(order, me) ?? 'seller'
  const parts = readParts(order, side)
  const { fee, otherPay, shipFee } = parts
  const received = yuan(minus(otherPay, fee))
  if (!isSettled(order) || (isExchange(order) && !isPositive(received))) return []
  const coupons = validDeductions(parts.coupons)
  const fromSeller = order.sellerCabinetBrief ?? []
  const sold = order.sellType === SellType.sale || fromSeller.length > 0 ? fromSeller : (order.buyerCabinetBrief ?? [])
  return [
    ...line('商品金额', isExchange(order) ? undefined : priceOf(sold)),
    ...line('对方补差价', isExchange(order) ? yuan(otherPay) : undefined),
    ...line('服务费', yuan(fee)),
    ...line('实收', received, 'income'),
    ...line('邮费', yuan(shipFee)),
    ...deductionLines(coupons),
    ...line('实付', paidAmount({ ...parts, coupons }), 'total'),
  ]
}

interface OfferAmountOptions {
  /** Current yuan per US dollar; undefined until it is loaded. */
  liveRate?: number
  /** eBay's fee tiers as JSON text. */
  feeTiers: string
}

const unknown = '--'

/** Sales to eBay are settled in US dollars. Amounts that need a missing exchange rate show as "--". */
function ebayAmounts(order: OrderInfo & { sellerFee?: number }, { liveRate, feeTiers }: OfferAmountOptions): AmountLine[] {
  const { usdRate, transactionPriceUSD, ebayServiceFeeRate } = readOrderData(order)
  const ownRate = toBig(String(usdRate ?? '').replaceAll('"', ''))
  const rate = isPositive(ownRate) ? ownRate : liveRate ? new Big(liveRate) : undefined
  const buyerPay = toBig(order.buyerPay)
  const price = toBig(transactionPriceUSD) ?? (rate && buyerPay?.div(rate).div(100))

  const tiers = readFeeTiers(feeTiers)
  const ownFeeRate = toBig(ebayServiceFeeRate)
  const tier = price ? findFeeTier(price.toString(), tiers) : ''
  const percent = ownFeeRate ? ownFeeRate.times(100) : new Big(tier ? getFeeRate(tier) : 0)
  const label = ownFeeRate ? `${percent.toString()}%` : tier || '0%'

  let fee: Big | undefined
  if (ownFeeRate && !percent.eq(0)) fee = price?.times(percent).div(100)
  else if (!percent.eq(0))
    fee = price && (rate || !tier.includes('+')) ? new Big(computeFee(price.toString(), tiers, rate?.toString())) : undefined
  else fee = rate && (toBig(order.sellerFeeV2 || order.sellerFee) ?? new Big(0)).div(rate).div(100)

  const settlement = minus(price, fee)
  const receipt = buyerPay && fee && rate && buyerPay.div(100).minus(fee.times(rate))
  return [
    { label: '成交价格', amount: price ? inDollars(price) : unknown },
    { label: `手续费(${label})`, amount: fee ? inDollars(fee) : unknown },
    { label: '结算金额', amount: settlement ? inDollars(settlement) : unknown },
    { label: '汇率', amount: rate?.toString() ?? unknown },
    { label: '预估到账', amount: receipt ? inYuan(receipt) : unknown, kind: 'income' },
  ]
}

/** The amounts of an order made by accepting an offer. */
export function offerAmounts(order: OrderInfo, me: number, options: OfferAmountOptions): AmountLine[] {
  if (!isSettled(order)) return []
  const side = sideOf(order, me) ?? 'seller'
  const parts = readParts(order, side)
  const { fee, otherPay, shipFee } = parts
  const coupons = validDeductions(parts.coupons)
  const own = isSoldToEbay(order)
    ? ebayAmounts(order, options)
    : [
        ...line('成交价格', yuan(toBig(order.buyerPay))),
        ...line(side === 'buyer' ? '服务费' : '手续费', yuan(fee)),
        ...line('实收', yuan(minus(otherPay, fee)), 'income'),
      ]
  return [
    ...own,
    ...line('快递运费', yuan(shipFee)),
    ...deductionLines(coupons),
    ...line('实付', paidAmount({ ...parts, coupons }), 'total'),
  ]
}

/** The service fee of a jersey exchange, which has its own line. */
export const jerseyFee = (order: OrderInfo) =>
  isJersey(order) && isExchange(order) ? line('服务费（球衣手续费）', yuan(toBig(order.sellerPreFee))) : []

/** The total price in yuan of the cards that a side receives. */
export const cardTotal = (order: OrderInfo, side: OrderSide) => priceOf(receivedCards(order, side).own).toNumber()
