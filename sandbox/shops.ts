import type { ShopApplication } from '@/serve/shop'
import { seller } from './accounts'
import { state } from './answer'

const inChina = (provinceName: string, cityName: string, regionName: string) => ({ provinceName, cityName, regionName, address: provinceName + cityName + regionName })

const otherShop = (owner: string, shop: Partial<ShopApplication>): ShopApplication => ({
  ...inChina('广东省', '深圳市', '南山区'),
  shopName: '',
  detailAddress: '',
  companyName: '',
  shopOpenTime: '12:00',
  shopCloseTime: '22:00',
  shopOwnerName: owner,
  shopPhoneNumber: '13800000018',
  shopProject: '',
  shopService: '',
  shopLicenceOss: 'userUpImage/cards/1.jpg',
  shopLatitudeLongitude: '',
  status: 1,
  ...shop,
})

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
      [10_018, otherShop('南山客', { shopName: '南山卡铺', shopProject: '橄榄球,棒球,冰球,UFC,F1' })],
      [10_020, otherShop('北岸', { ...inChina('北京市', '北京市', '东城区'), shopName: '北岸卡社', shopOpenTime: '09:30', shopCloseTime: '18:00', shopProject: '篮球', shopService: 'EBAY代卖,EBAY代购' })],
    ]),
)

/** The shop that a user runs, once it is approved. */
export function findShop(userId: number): ShopApplication | undefined {
  const shop = shops.get(userId)
  return shop?.status === 1 ? shop : undefined
}
