import type { ShippingAddress } from '@/serve/user'
import { broker, collector, memberIds, seller } from './accounts'
import { fail, state, getOrCreate } from './answer'

// The users' shipping addresses.

const shanghai = { provinceName: '', cityName: '上海市', regionName: '徐汇区', detailAddress: '漕溪北路 88 号 1203 室' }
/** An address from an early release, without a city. The user must complete it before using it. */
const incomplete = { provinceName: '', cityName: '广东省', regionName: '', detailAddress: '科技园 1 号' }
const chengdu = { provinceName: '四川省', cityName: '成都市', regionName: '武侯区', detailAddress: '科华北路 62 号 5 幢' }
const xiamen = { provinceName: '福建省', cityName: '厦门市', regionName: '思明区', detailAddress: '环岛路 18 号' }

export const addresses = state(
  () =>
    new Map<number, ShippingAddress[]>([
      [
        collector,
        [
          { addressId: 1, userName: '林远', userPhone: '13800000001', countryCode: 86, ...shanghai, defaultFlag: 1 },
          { addressId: 3, userName: '林远（公司）', userPhone: '13800000001', ...incomplete, defaultFlag: 0 },
        ],
      ],
      [seller, [{ addressId: 2, userName: '晨光卡社', userPhone: '13800000002', countryCode: 86, ...xiamen, defaultFlag: 1 }]],
      [broker, [{ addressId: 5, userName: '周经纪', userPhone: '13800000003', countryCode: 86, ...chengdu, defaultFlag: 1 }]],
      // This member has bought a card from the collector.
      ...memberIds
        .slice(0, 1)
        .map((id): [number, ShippingAddress[]] => [
          id,
          [{ addressId: 4, userName: '老周', userPhone: '13800000004', countryCode: 86, ...chengdu, defaultFlag: 1 }],
        ]),
    ]),
)

export const addressesOf = (userId: number) => getOrCreate(addresses, userId, () => [])

export const defaultAddressOf = (userId: number) => addressesOf(userId).find(({ defaultFlag }) => defaultFlag === 1)

/** At least two of province, city and district are needed. */
export const isComplete = ({ provinceName, cityName, regionName }: Pick<ShippingAddress, 'provinceName' | 'cityName' | 'regionName'>) =>
  [provinceName, cityName, regionName].filter(Boolean).length > 1

/** Fails for addresses of other users. */
export const findAddress = (userId: number, addressId: number | string | undefined) =>
  addressesOf(userId).find((address) => address.addressId === Number(addressId)) ?? fail(404, '地址不存在')

/** Proposed address changes by order number. `to` is the user who may read the address and answer. */
export const proposedAddresses = state(() => new Map<string, { to: number; address: ShippingAddress }>())

export const readableAddress = (userId: number, addressId: number | string | undefined) =>
  [...proposedAddresses.values()].find(({ to, address }) => to === userId && address.addressId === Number(addressId))?.address ??
  findAddress(userId, addressId)
