import { namesOf, splitRegionText, type RegionNode } from '@/components/address/regions'
import { isAreaCode } from '@/components/form/phoneNumber'
import type { NewAddress, ShippingAddress } from '@/serve/user'

// The form for an address. `address` contains province, city and district as one text.

type AddressDraft = Required<NewAddress>

export function readDraft(record: Partial<ShippingAddress> = {}): AddressDraft {
  const {
    userName = '',
    userPhone = '',
    provinceName = '',
    cityName = '',
    regionName = '',
    detailAddress = '',
    defaultFlag = 0,
    countryCode,
  } = record
  return {
    userName,
    userPhone,
    countryCode: countryCode && isAreaCode(countryCode) ? countryCode : 86,
    provinceName,
    cityName,
    regionName,
    address: provinceName + cityName + regionName,
    detailAddress,
    defaultFlag,
  }
}

/** The region names that the region sheet selects at first. */
export const regionOf = ({ provinceName, cityName, regionName }: AddressDraft) =>
  // In a municipality, `provinceName` is empty.
  regionName ? [provinceName, cityName, regionName].filter(Boolean) : [provinceName, cityName]

export function pickRegion(draft: AddressDraft, path: readonly Pick<RegionNode, 'name'>[]) {
  Object.assign(draft, namesOf(path), { address: path.map(({ name }) => name).join('') })
}

/** Fills in the text of a place on the map. */
export function fillPlace(draft: AddressDraft, text: string) {
  const { detail, ...names } = splitRegionText(text)
  Object.assign(draft, names, { address: names.provinceName + names.cityName + names.regionName, detailAddress: detail })
}

/** The backend requires a city for every address. */
export const toSend = (draft: AddressDraft): NewAddress => ({ ...draft, cityName: draft.cityName || draft.address })

/**
 * Groups fields that are only valid together, such as street and city, so that changes from two phones are never mixed within a
 * group.
 */
export const groupFields = ({
  provinceName,
  cityName,
  regionName,
  address,
  detailAddress,
  userPhone,
  countryCode,
  ...rest
}: NewAddress) => ({
  ...rest,
  place: { provinceName, cityName, regionName, address, detailAddress },
  phone: { userPhone, countryCode },
})

/** The same rule applies to all calling codes. */
export const findPhoneFault = (phone: string) => (/^1[3-9]\d{9}$/.test(phone) ? undefined : '手机号格式不正确')

const compared = ['userName', 'userPhone', 'provinceName', 'cityName', 'regionName', 'detailAddress'] as const

/** Finds a stored address with the same content. Used when the response to its creation was lost. */
export const findSame = (addresses: readonly ShippingAddress[], sent: NewAddress) =>
  addresses.find((one) => compared.every((key) => (one[key] ?? '') === sent[key]))
