import type { StateTone } from '@/look/StateTag.vue'
import type { BillRecord } from '@/serve/wallet'
import { getBillStatusText } from '@/utils/text'
import { shownYuan } from './amounts'

/** An account's history tells of the wallet or of a deposit: each with amounts of its own. */
export type Book = 'wallet' | 'deposit'

const taken = 12
const released = 13
/** Entries that name their auction. */
const ofAuction: Record<Book, readonly number[]> = { wallet: [18, 19, 31], deposit: [taken, released] }
/** These can be about a shop's order instead. */
const ofShop: readonly number[] = [19, 31]

const signed = (fen: number) => (fen > 0 ? '+' : '') + shownYuan(fen)

export const changeOf = (book: Book, { addBalance = 0, AddAuctionMarginBalance = 0 }: BillRecord) => (book === 'wallet' ? addBalance : AddAuctionMarginBalance)

/** "+50.00" or "-50.00" */
export function billAmount(book: Book, bill: BillRecord): string {
  const { type, AddAuctionMarginInUse: held = 0 } = bill
  if (book === 'deposit' && type === taken) return `-${shownYuan(held)}`
  if (book === 'deposit' && type === released) return `+${shownYuan(Math.abs(held))}`
  return signed(changeOf(book, bill))
}

export const balanceAfter = (book: Book, { after = 0, auctionMarginAfter = 0 }: BillRecord) => shownYuan(book === 'wallet' ? after : auctionMarginAfter)

type BillTarget = { orderNo: string } | { auctionItemId: number }

/** What an entry is about, if that can be opened. */
export function billTarget(book: Book, { type, desc = '', orderNo }: BillRecord): BillTarget | undefined {
  if (!ofAuction[book].includes(type)) return undefined
  if (ofShop.includes(type) && desc.startsWith('商户') && orderNo) return { orderNo: String(orderNo) }
  const auctionItemId = Number(/\((\d+)\)/.exec(desc)?.[1] ?? 0)
  return auctionItemId ? { auctionItemId } : undefined
}

/** How a withdrawal stands, and how much it is about. */
export function readWithdrawal(book: Book, bill: BillRecord) {
  const change = changeOf(book, bill)
  const status = getBillStatusText(book === 'wallet' ? 'balance' : 'margin', bill)
  const tone: StateTone = status.includes('失败') ? 'bad' : status.startsWith('审核中') ? 'wait' : 'over'
  return { amount: shownYuan(change === 0 ? (bill.addFrozeWithdraw ?? 0) : change), status, tone }
}
