import { namesOf, splitRegionText, type RegionNode } from '@/components/address/regions'
import { isAreaCode } from '@/components/form/phoneNumber'
import type { NewAddress, ShippingAddress } from '@/serve/user'

// An address while it is being filled in. `address` is its region as one text.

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

/** What of it the region sheet can find again. */
export const regionOf = ({ provinceName, cityName, regionName }: AddressDraft) =>
  // Under a municipality the province stays empty.
  regionName ? [provinceName, cityName, regionName].filter(Boolean) : [provinceName, cityName]

export function pickRegion(draft: AddressDraft, path: readonly Pick<RegionNode, 'name'>[]) {
  Object.assign(draft, namesOf(path), { address: path.map(({ name }) => name).join('') })
}

/** From the text of a place on the map. */
export function fillPlace(draft: AddressDraft, text: string) {
  const { detail, ...names } = splitRegionText(text)
  Object.assign(draft, names, { address: names.provinceName + names.cityName + names.regionName, detailAddress: detail })
}

/** The backend wants a city in any case. */
export const toSend = (draft: AddressDraft): NewAddress => ({ ...draft, cityName: draft.cityName || draft.address })

/** Nobody means a street of one town in another, or a number without its code. */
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

/** One rule for all calling codes. */
export const findPhoneFault = (phone: string) => (/^1[3-9]\d{9}$/.test(phone) ? undefined : '手机号格式不正确')

const compared = ['userName', 'userPhone', 'provinceName', 'cityName', 'regionName', 'detailAddress'] as const

/** One that says the same: the new one, when only its answer got lost. */
export const findSame = (addresses: readonly ShippingAddress[], sent: NewAddress) =>
  addresses.find((one) => compared.every((key) => (one[key] ?? '') === sent[key]))
