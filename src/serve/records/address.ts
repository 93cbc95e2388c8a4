export interface ShippingAddress {
  addressId: number
  userName: string
  userPhone: string
  /** Calling code; a picked one is text. */
  countryCode?: number | string
  /** Empty for a region under a municipality. */
  provinceName: string
  cityName: string
  regionName: string
  /** Street, building and door. */
  detailAddress: string
  /** 1 = the user's default address. */
  defaultFlag: number
  /** Province, city and district joined; the address form sends it. */
  address?: string
}

export type NewAddress = Omit<ShippingAddress, 'addressId'>

export interface AddressUpdate extends NewAddress {
  addressId: number | string
  /** A refusal comes back without a toast. Code 500: province, city and district must be completed. */
  isResolve?: boolean
}
