import { readTrack } from '@/components/orderDetail/orderParcels'
import type { ShippedCard, TrackEntry, WareShipmentTrack } from '@/serve/order'
import { readText } from '@/utils/query'

/** What is known of a parcel on its way to the transfer warehouse or from there. */
export interface LogisticsInfo {
  logisticsCompany: string
  trackingNumber: string
  thirdState?: string
  /** The latest first. */
  jsonData: TrackEntry[]
  cardList: ShippedCard[]
}

export function describeLogistics({ trackNumber, thirdState, jsonData, cardList }: WareShipmentTrack): LogisticsInfo {
  const trackingNumber = readText(trackNumber)
  return {
    logisticsCompany: trackingNumber.startsWith('SF') ? '顺丰快递' : '快递信息',
    trackingNumber,
    thirdState,
    jsonData: readTrack({ jsonData }),
    cardList: cardList ?? [],
  }
}
