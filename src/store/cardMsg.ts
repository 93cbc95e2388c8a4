import { defineStore } from 'pinia'
import { markRaw, toRaw } from 'vue'
import { on } from '@/platform/events'
import type { DeliveryType } from '@/serve/order'
import { asCardOp, cardFields } from '@/utils/cardData'
import { asTrusted, asMapOf, asNumber, asRecord, asText, or, type Read, type Reader } from '@/platform/records'
import './persist'

/** An address change for a paid order, while the user chooses the new address. */
export interface EditedAddress {
  orderNo: string
  /** The other party, who has to agree. */
  userId: number
  /** The current address; -1 when there is none yet. */
  addressId: number
  diliveryType: DeliveryType
}

const asRaw =
  <T extends object>(read: Reader<T>): Reader<T> =>
  (value) => {
    const record = read(value)
    return record && markRaw(record)
  }

/** The state of an order or request, from a card message of the backend. `time`: when the message was sent, in ms. */
const asCardState = asRaw(asRecord({ ...cardFields, time: or(asNumber, 0) }))
export type OrderCardData = Read<typeof asCardState>

const asCardMaps = asRecord({
  /** Records of card messages by server id: `all` for one-to-one chats, `group` for groups. */
  all: or(asMapOf(asRaw(asTrusted)), {}),
  group: or(asMapOf(asRaw(asTrusted)), {}),
  /** The instructions that have withdrawn cards, by the card's id. */
  del: or(asMapOf(asRaw(asCardOp)), {}),
})
type CardMaps = Read<typeof asCardMaps>

/** The stored state, which an older release may have written. */
const asKept = asRecord({
  cardMsg: asCardMaps,
  orderTypeCard: asMapOf(asCardState),
  needSaveStatus: asMapOf(asCardState),
  sessionImg: asMapOf(asText),
})

/** Maximum number of entries. Deleted entries are added again when a chat loads its messages. */
const maxEntries = 2000

/** Skips unchanged records: chats pass all their cards after each change. */
function putEntry<Value extends object>(map: Record<string, Value>, key: string, value: Value) {
  if (map[key] === value) return
  map[key] = markRaw(value)
  const keys = Object.keys(map)
  if (keys.length > maxEntries) for (const old of keys.slice(0, maxEntries / 2)) delete map[old]
}

function putIfNewer(map: Record<string, OrderCardData>, key: string, card: OrderCardData) {
  const known = map[key]
  if (!known || card.time > known.time) putEntry(map, key, card)
}

/** State shared by chats and orders: card messages of the backend, and the latest status of the orders and requests that they show. */
export const useCardMsgStore = defineStore('cardMsg', {
  state: () => ({
    cardMsg: { all: {}, group: {}, del: {} } as CardMaps,
    /** By `orderNo`. Address changes have "-7" appended, pickup places "-6". */
    orderTypeCard: {} as Record<string, OrderCardData>,
    /** By server id: cards that keep showing their final status. */
    needSaveStatus: {} as Record<string, OrderCardData>,
    /** By user id: pictures of that person's cards, comma-separated. */
    sessionImg: {} as Record<string, string>,
    editAddress: {} as Partial<EditedAddress>,
  }),
  // `editAddress` is dropped: an address chosen after a restart would be applied to an old order.
  persist: (state) => Object.assign(state, asKept(toRaw(state)), { editAddress: {} }),
  actions: {
    setCardMsg<Kind extends keyof CardMaps>(kind: Kind, key: string, data: CardMaps[Kind][string]) {
      putEntry<object>(this.cardMsg[kind], key, data)
    },
    delCardMsg(kind: keyof CardMaps, key: string) {
      delete this.cardMsg[kind][key]
    },
    setOrderTypeCard(key: string, card: OrderCardData) {
      putIfNewer(this.orderTypeCard, key, card)
    },
    setNeedSaveStatus(idServer: string, card: OrderCardData) {
      putIfNewer(this.needSaveStatus, idServer, card)
    },
    setSessionImg(people: readonly { toUserId?: number; cabinetImg?: string }[]) {
      for (const { toUserId, cabinetImg = '' } of people) if (toUserId) this.sessionImg[toUserId] = cabinetImg
    },
    setCurEditAddress(change?: EditedAddress) {
      this.editAddress = change ?? {}
    },
  },
})

on('accountReset', () => useCardMsgStore().$reset())
