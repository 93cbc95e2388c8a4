import { asNumber, asRecord, asText, or, type Read } from '@/platform/records'

/** Its owner's app writes it into orders, as JSON text. */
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
  /** Province, city and district joined; the address form sends it. */
  address: asText,
})
export type ShippingAddress = Omit<Read<typeof asShippingAddress>, 'countryCode'> & {
  /** A picked one is text. */
  countryCode?: number | string
}

export type NewAddress = Omit<ShippingAddress, 'addressId'>

export interface AddressUpdate extends NewAddress {
  addressId: number | string
  /** A refusal comes back without a toast. Code 500: province, city and district must be completed. */
  isResolve?: boolean
}
