import { defineStore } from 'pinia'
import { markRaw, toRaw } from 'vue'
import { on } from '@/platform/events'
import type { DeliveryType } from '@/serve/order'
import { asCardOp, cardFields } from '@/utils/cardData'
import { asTrusted, asMapOf, asNumber, asRecord, asText, or, type Read, type Reader } from '@/platform/records'
import './persist'

/** A paid order that is to be sent elsewhere, while its new address is being chosen. */
export interface EditedAddress {
  orderNo: string
  /** The other side, who has to agree. */
  userId: number
  /** Where it goes now; -1 nowhere yet. */
  addressId: number
  diliveryType: DeliveryType
}

const asRaw =
  <T extends object>(read: Reader<T>): Reader<T> =>
  (value) => {
    const record = read(value)
    return record && markRaw(record)
  }

/** The record of a backend's card. `time`: of its message, in ms. */
const asCardState = asRaw(asRecord({ ...cardFields, time: or(asNumber, 0) }))
export type OrderCardData = Read<typeof asCardState>

const asCardMaps = asRecord({
  /** By server id: the records of cards in one-to-one chats, and in groups. */
  all: or(asMapOf(asRaw(asTrusted)), {}),
  group: or(asMapOf(asRaw(asTrusted)), {}),
  /** By the id of a withdrawn card: what withdrew it. */
  del: or(asMapOf(asRaw(asCardOp)), {}),
})
type CardMaps = Read<typeof asCardMaps>

/** What the device has kept of it, whichever release did. */
const asKept = asRecord({
  cardMsg: asCardMaps,
  orderTypeCard: asMapOf(asCardState),
  needSaveStatus: asMapOf(asCardState),
  sessionImg: asMapOf(asText),
})

/** Older ones leave: a chat that loads their messages again brings them back. */
const mostKept = 2000

/** Records are left alone when they come again: chats hand over all their cards at each change. */
function keep<Value extends object>(map: Record<string, Value>, key: string, value: Value) {
  if (map[key] === value) return
  map[key] = markRaw(value)
  const keys = Object.keys(map)
  if (keys.length > mostKept) for (const old of keys.slice(0, mostKept / 2)) delete map[old]
}

function keepNewer(map: Record<string, OrderCardData>, key: string, card: OrderCardData) {
  const known = map[key]
  if (!known || card.time > known.time) keep(map, key, card)
}

/** What chats and orders hand each other: cards of the backend, and the newest state of what they stand for. */
export const useCardMsgStore = defineStore('cardMsg', {
  state: () => ({
    cardMsg: { all: {}, group: {}, del: {} } as CardMaps,
    /** By `orderNo`; changes of address and places to pick up stand apart, with "-7" and "-6" behind it. */
    orderTypeCard: {} as Record<string, OrderCardData>,
    /** By server id: cards that go on showing how they ended. */
    needSaveStatus: {} as Record<string, OrderCardData>,
    /** By user id: pictures of that person's cards, joined by commas. */
    sessionImg: {} as Record<string, string>,
    editAddress: {} as Partial<EditedAddress>,
  }),
  // An address chosen after the next start would move an old order.
  persist: (state) => Object.assign(state, asKept(toRaw(state)), { editAddress: {} }),
  actions: {
    setCardMsg<Kind extends keyof CardMaps>(kind: Kind, key: string, data: CardMaps[Kind][string]) {
      keep<object>(this.cardMsg[kind], key, data)
    },
    delCardMsg(kind: keyof CardMaps, key: string) {
      delete this.cardMsg[kind][key]
    },
    setOrderTypeCard(key: string, card: OrderCardData) {
      keepNewer(this.orderTypeCard, key, card)
    },
    setNeedSaveStatus(idServer: string, card: OrderCardData) {
      keepNewer(this.needSaveStatus, idServer, card)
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
