import type { MessageAttach } from '@/platform/im'
import { asCode, asListOf, asNumber, asOneOf, asRecord, asText, readJson, type Read } from '@/platform/records'

// The record inside a chat message from the backend. Other users write some of its content, such as card titles and nicknames.

/** `msgType`: the subject of a message from the backend. */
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

  // Sent by the platform's own accounts
  priceDrop: 106,
  topUp: 107,
  cardClub: 201,
  notice: 202,
  search: 203,
} as const

// Values of `subOrderStatus` for each subject. For payment, shipping and receipt, any value makes the message a reminder.

/** The side that has rated the other. */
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
  /** Object keys or URLs, comma-separated. */
  imgs: asText,
  switchSt: asNumber,
  /** Set for cards that are listed for offers. */
  offerId: asNumber,
  avatarOss: asText,
  nickName: asText,

  // Only for gifts
  orderNo: asText,
  /** Pictures, comma-separated. */
  img: asText,
  authenticNumber: asText,
})
export type CardEntry = Read<typeof asCardEntry>

/** An instruction about another card message. */
export const asCardOp = asRecord(
  {
    opMethod: asOneOf('add', 'del', 'cancelDel'),
    /** Server id of the card's message, or the `orderNo` of a gift. Missing for "add". */
    msgID: asText,
    /** Shown on a card that is no longer valid. */
    title: asText,
  },
  'opMethod',
)
export type CardOpAction = Read<typeof asCardOp>

/** A status or a user id. The backend sends unset ones as 0, "0" or empty text, or omits them. */
const asNonZeroCode: typeof asCode = (value) => {
  const code = asCode(value)
  return Number(code) === 0 ? undefined : code
}

/** The message's `msgType` decides which fields are present. */
export const cardFields = {
  /** Some message types send a single card instead of a list. */
  cardInfo: (value: unknown) => (value ? asListOf(asCardEntry)([value].flat()) : undefined),
  opActionList: asListOf(asCardOp),
  negociationId: asNumber,
  orderNo: asText,
  sellType: asCode,
  sellerUserId: asCode,
  currentOrderStatus: asCode,
  subOrderStatus: asNonZeroCode,
  /** The user whose action caused the message. */
  operatorUserId: asNonZeroCode,
  /** The user who requested the address change or the refund. */
  applierId: asNonZeroCode,
  /** The user who proposed the plan. */
  bidUserId: asNonZeroCode,
  /** JSON text: an address change, an author or an album. */
  jsonData: asText,
  notesId: asNumber,
  tradeID: asNumber,
}
const asCardData = asRecord(cardFields)
export type CardData = Read<typeof asCardData>

/** Cache: rows read their data on every render. */
const parsedData = new WeakMap<object, CardData>()

export function cardDataOf({ attach }: { attach?: MessageAttach }): CardData {
  const known = attach && parsedData.get(attach)
  if (known) return known
  const data = readJson(attach?.data, asCardData) ?? {}
  if (attach) parsedData.set(attach, data)
  return data
}
