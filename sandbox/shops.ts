import type { ShopApplication } from '@/serve/shop'
import { seller } from './accounts'
import { state } from './answer'

/** Card shops by their owner, with those that only apply to be one. */
export const shops = state(
  () =>
    new Map<number, ShopApplication>([
      [
        seller,
        {
          shopName: '晨光卡社',
          provinceName: '福建省',
          cityName: '厦门市',
          regionName: '思明区',
          address: '福建省厦门市思明区',
          detailAddress: '环岛路 18 号',
          companyName: '厦门晨光文化有限公司',
          shopOpenTime: '10:00',
          shopCloseTime: '21:00',
          shopOwnerName: '陈晨',
          shopPhoneNumber: '13800000002',
          shopProject: '篮球,足球,宝可梦',
          shopService: 'PSA评级,卡片修复',
          shopLicenceOss: 'userUpImage/cards/1.jpg',
          shopLatitudeLongitude: '24.483895,118.196490',
          status: 1,
        },
      ],
    ]),
)

/** The shop that a user runs, once it is approved. */
export function findShop(userId: number): ShopApplication | undefined {
  const shop = shops.get(userId)
  return shop?.status === 1 ? shop : undefined
}
