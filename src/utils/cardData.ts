import type { MessageAttach } from '@/platform/im'
import { asCode, asListOf, asNumber, asOneOf, asRecord, asText, readJson, type Read } from '@/platform/records'

// The record that a message of the backend carries. What people say of their cards, and of themselves, travels in it.

/** `msgType`: what a message of the backend is about. */
export const MessageCode = {
  control: -1,
  plan: 1,
  payment: 2,
  shipping: 3,
  rating: 4,
  refund: 5,
  pickup: 6,
  address: 7,
  receipt: 8,
  cancelled: 9,
  gift: 97,
  post: 98,
  cards: 99,
  groupTrade: 100,
  album: 101,
  arrived: 102,
  planClosed: 103,

  // From the platform's own accounts
  priceDrop: 106,
  topUp: 107,
  cardClub: 201,
  notice: 202,
  search: 203,
} as const

// `subOrderStatus`, by what the message is about. Of a payment, a parcel and its receipt any value makes a reminder.

/** Who has rated the other side. */
export const RatingStep = { seller: 51, buyer: 52, both: 53 } as const
export const RefundStep = { asked: 1, refused: 2, withdrawn: 3, agreed: 5 } as const
export const AddressStep = { asked: 0, agreed: 1, refused: 2, withdrawn: 3 } as const
export type AddressStep = (typeof AddressStep)[keyof typeof AddressStep]

const asCardEntry = asRecord({
  /** The owner. */
  userId: asCode,
  cabinetId: asNumber,
  title: asText,
  /** Yuan. */
  rmbPrice: asCode,
  /** Addresses or keys, joined by commas. */
  imgs: asText,
  switchSt: asNumber,
  /** Of a card that is listed for offers. */
  offerId: asNumber,
  avatarOss: asText,
  nickName: asText,

  // Of a gift
  orderNo: asText,
  /** Joined by commas. */
  img: asText,
  authenticNumber: asText,
})
export type CardEntry = Read<typeof asCardEntry>

/** What a message says about another card. */
export const asCardOp = asRecord(
  {
    opMethod: asOneOf('add', 'del', 'cancelDel'),
    /** Server id of the card's message; of a gift its `orderNo`. "add" has none. */
    msgID: asText,
    /** Stands on a card that no longer holds. */
    title: asText,
  },
  'opMethod',
)
export type CardOpAction = Read<typeof asCardOp>

/** A step or a person. Unset ones travel as 0, "0" or empty text, or are missing. */
const asSet: typeof asCode = (value) => {
  const code = asCode(value)
  return Number(code) === 0 ? undefined : code
}

/** Which fields are there depends on the message's code. */
export const cardFields = {
  /** Some codes bring a single card instead of a list. */
  cardInfo: (value: unknown) => (value ? asListOf(asCardEntry)([value].flat()) : undefined),
  opActionList: asListOf(asCardOp),
  negociationId: asNumber,
  orderNo: asText,
  sellType: asCode,
  sellerUserId: asCode,
  currentOrderStatus: asCode,
  subOrderStatus: asSet,
  /** Who took the step that the card is about. */
  operatorUserId: asSet,
  /** Who wants another address, or their money back. */
  applierId: asSet,
  /** Who proposed the plan. */
  bidUserId: asSet,
  /** JSON text: a change of address, an author, an album. */
  jsonData: asText,
  notesId: asNumber,
  tradeID: asNumber,
}
const asCardData = asRecord(cardFields)
export type CardData = Read<typeof asCardData>

/** Rows ask again and again. */
const read = new WeakMap<object, CardData>()

export function dataOf({ attach }: { attach?: MessageAttach }): CardData {
  const known = attach && read.get(attach)
  if (known) return known
  const data = readJson(attach?.data, asCardData) ?? {}
  if (attach) read.set(attach, data)
  return data
}
