import type { StateTone } from '@/look/StateTag.vue'
import type { BillRecord } from '@/serve/wallet'
import { shownYuan } from './amounts'

/** The wallet and the deposits share one history, with separate amount fields. */
export type Book = 'wallet' | 'deposit'

const depositHeld = 12
const depositReleased = 13
/** Types of entries whose text contains an auction id. */
const ofAuction: Record<Book, readonly number[]> = { wallet: [18, 19, 31], deposit: [depositHeld, depositReleased] }
/** Types that can refer to a shop's order instead. */
const ofShop: readonly number[] = [19, 31]

const signed = (fen: number) => (fen > 0 ? '+' : '') + shownYuan(fen)

export const changeOf = (book: Book, { addBalance = 0, AddAuctionMarginBalance = 0 }: BillRecord) =>
  book === 'wallet' ? addBalance : AddAuctionMarginBalance

/** The change with its sign, such as "+50.00". */
export function billAmount(book: Book, bill: BillRecord): string {
  const { type, AddAuctionMarginInUse: held = 0 } = bill
  if (book === 'deposit' && type === depositHeld) return `-${shownYuan(held)}`
  if (book === 'deposit' && type === depositReleased) return `+${shownYuan(Math.abs(held))}`
  return signed(changeOf(book, bill))
}

export const balanceAfter = (book: Book, { after = 0, auctionMarginAfter = 0 }: BillRecord) =>
  shownYuan(book === 'wallet' ? after : auctionMarginAfter)

type BillTarget = { orderNo: string } | { auctionItemId: number }

/** The order or auction of an entry, if it can be opened. */
export function billTarget(book: Book, { type, desc = '', orderNo }: BillRecord): BillTarget | undefined {
  if (!ofAuction[book].includes(type)) return undefined
  if (ofShop.includes(type) && desc.startsWith('商户') && orderNo) return { orderNo: String(orderNo) }
  const auctionItemId = Number(/\((\d+)\)/.exec(desc)?.[1] ?? 0)
  return auctionItemId ? { auctionItemId } : undefined
}

/** The state of a withdrawal. The backend holds the amount back until the bank has paid or refused. */
function withdrawalState({ addFrozeWithdraw: held = 0, desc = '' }: BillRecord, change: number): { status: string; tone: StateTone } {
  if (held > 0 && change < 0) return { status: '审核中,预计提现后24-48小时内到账', tone: 'wait' }
  if (held < 0 && change > 0) return { status: `提现失败！${/\[([^\]]+)\]/.exec(desc)?.[1] ?? ''}`, tone: 'bad' }
  return { status: held > 0 && change === 0 ? '提现成功' : desc, tone: 'over' }
}

/** The amount and state of a withdrawal. */
export function readWithdrawal(book: Book, bill: BillRecord) {
  const change = changeOf(book, bill)
  return { amount: shownYuan(change === 0 ? (bill.addFrozeWithdraw ?? 0) : change), ...withdrawalState(bill, change) }
}

/** The state of a withdrawal as text. `kind`: "balance" for the wallet, "margin" for a deposit. */
export function getBillStatusText(kind: string, bill: BillRecord): string {
  const book = kind === 'balance' ? 'wallet' : kind === 'margin' ? 'deposit' : undefined
  return book ? readWithdrawal(book, bill).status : ''
}
