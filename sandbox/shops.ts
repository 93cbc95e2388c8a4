/*
 * Holds the sample card shops in a map from owner to shop. Three shops are written out, and the
 * rest are generated from the index of each shopkeeper id, so they vary but are the same on each
 * start. Code that needs an approved shop uses `findShop`, while the map itself also gives access
 * to applications in other states.
 */
import type { ShopApplication } from '@/serve/shop'
import { seller, shopkeeperIds } from './accounts'
import { state } from './answer'

/**
 * Builds `address` from the three names, so that they agree: the second town gives 四川省成都市锦江区.
 */
const inChina = (provinceName: string, cityName: string, regionName: string) => ({
  provinceName,
  cityName,
  regionName,
  address: provinceName + cityName + regionName,
})

/**
 * The given fields are spread last and override the defaults. A region should come from `inChina`,
 * as overriding only `cityName` would leave the old `address`.
 */
const createShop = (owner: string, shop: Partial<ShopApplication>): ShopApplication => ({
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

const projects = ['篮球', '足球', '橄榄球', '棒球', '冰球', '宝可梦', 'F1']
const services = ['国内代卖', 'PSA评级', 'BGS评级', '卡片修复', 'EBAY代购']
const towns = [inChina('上海市', '上海市', '徐汇区'), inChina('四川省', '成都市', '锦江区'), inChina('浙江省', '杭州市', '西湖区')]
const names = [
  '海棠卡社',
  '青石卡铺',
  '望舒球星卡',
  '听雨卡社',
  '云麓卡房',
  '白鹭卡社',
  '松果卡铺',
  '长风球星卡俱乐部',
  '知秋卡社',
  '未央卡房',
  '星野卡铺',
  '半山卡社',
]

/** Card shops by owner, including applications that aren't approved yet. */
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
      [10_018, createShop('南山客', { shopName: '南山卡铺', shopProject: '橄榄球,棒球,冰球,UFC,F1' })],
      [
        10_020,
        createShop('北岸', {
          ...inChina('北京市', '北京市', '东城区'),
          shopName: '北岸卡社',
          shopOpenTime: '09:30',
          shopCloseTime: '18:00',
          shopProject: '篮球',
          shopService: 'EBAY代卖,EBAY代购',
        }),
      ],
      ...shopkeeperIds.map((userId, i): [number, ShopApplication] => {
        // Takes neighbouring entries, and `slice` stops at the end of a list. Index 3 gives four
        // projects, from 棒球 to F1, and the services 卡片修复 and EBAY代购; index 5 gives 篮球 and 足球 but
        // no service, an empty string.
        const [shopProject, shopService] = [projects.slice(i % 5, (i % 5) + 1 + (i % 4)).join(), services.slice(i % 6, (i % 6) + 2).join()]
        // The name is taken by index too, so a further shopkeeper id needs a further entry in
        // `names`.
        return [
          userId,
          createShop('', { ...towns[i % 3], shopName: names[i], shopOpenTime: `${10 + (i % 3)}:00`, shopProject, shopService }),
        ]
      }),
    ]),
)

/** Returns the user's shop if it is approved. */
export function findShop(userId: number): ShopApplication | undefined {
  // A user without a shop and one whose application has another status look the same to the
  // caller.
  const shop = shops.get(userId)
  return shop?.status === 1 ? shop : undefined
}
