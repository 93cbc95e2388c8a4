import { asNumber, asRecord, asText, or, type Read } from '@/platform/records'

/** A shipping address. Orders contain it as JSON text written by the owner's app, so the content can't be trusted. */
export const asShippingAddress = asRecord({
  addressId: or(asNumber, 0),
  userName: or(asText, ''),
  userPhone: or(asText, ''),
  /** Calling code. */
  countryCode: asText,
  /** Empty for a region under a municipality. */
  provinceName: or(asText, ''),
  cityName: or(asText, ''),
  regionName: or(asText, ''),
  /** Street, building and door. */
  detailAddress: or(asText, ''),
  /** 1 = the user's default address. */
  defaultFlag: or(asNumber, 0),
  /** Province, city and district in one text, sent by the address form. */
  address: asText,
})
export type ShippingAddress = Omit<Read<typeof asShippingAddress>, 'countryCode'> & {
  /** Text when the user has picked the code from the list. */
  countryCode?: number | string
}

export type NewAddress = Omit<ShippingAddress, 'addressId'>

export interface AddressUpdate extends NewAddress {
  addressId: number | string
  /** Suppresses the error toast. Code 500: province, city and district must be completed. */
  isResolve?: boolean
}
