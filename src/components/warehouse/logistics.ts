/*
 * Turns a shipment reply into a parcel record for display, filling in a carrier label and empty
 * lists where data is absent.
 */
import { readTrack } from '@/components/orderDetail/orderParcels'
import type { ShippedCard, TrackEntry, WareShipmentTrack } from '@/serve/order'
import { readText } from '@/utils/query'

/** A parcel to or from the transfer warehouse. */
export interface LogisticsInfo {
  logisticsCompany: string
  trackingNumber: string
  thirdState?: string
  /** The tracking history, latest entry first. */
  jsonData: TrackEntry[]
  cardList: ShippedCard[]
}

export function describeLogistics({ trackNumber, thirdState, jsonData, cardList }: WareShipmentTrack): LogisticsInfo {
  // Converted before the prefix test, because a numeric value such as 8830 has no `startsWith`. A
  // missing number becomes empty text and gets the general label.
  const trackingNumber = readText(trackNumber)
  return {
    logisticsCompany: trackingNumber.startsWith('SF') ? '顺丰快递' : '快递信息',
    trackingNumber,
    thirdState,
    jsonData: readTrack({ jsonData }),
    cardList: cardList ?? [],
  }
}
