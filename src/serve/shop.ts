import { post } from './operation'
import type { Flag } from './user'

export interface ShopApplication {
  shopName: string
  provinceName: string
  cityName: string
  regionName: string
  /** Province, city and district joined. */
  address: string
  detailAddress: string
  /** The name on the business licence. */
  companyName: string
  /** "HH:mm", like `shopCloseTime`. */
  shopOpenTime: string
  shopCloseTime: string
  shopOwnerName: string
  shopPhoneNumber: string
  /** Business categories, joined by commas. */
  shopProject: string
  /** Other services, joined by commas. */
  shopService: string
  /** Object key of the business licence's photo, or the address of an earlier one. */
  shopLicenceOss: string
  /** Latitude and longitude, joined by a comma. */
  shopLatitudeLongitude: string
  /** -1 no application, 0 under review, 1 approved, 2 rejected. */
  status: number
  /** Hints of the form, which travel along. */
  shopOpenTimeText?: string
  shopCloseTimeText?: string
}

/** The two lists come back under other names than they are sent. */
export interface StoredShopApplication extends Partial<Omit<ShopApplication, 'shopProject' | 'shopService'>> {
  ShopProject?: string
  ShopService?: string
}

export interface ShopSearchBody {
  pageNumber: number
  pageSize: number
  /** No loading indicator; travels to the server too. */
  hideLoading?: boolean
  keyword?: string
  provinceName?: string
  cityName?: string
  regionName?: string
  address?: string
  /** "HH:mm:00", like `shopCloseTime`. */
  shopOpenTime?: string
  shopCloseTime?: string
  /** Joined by commas, like `shopService`. */
  shopProject?: string
  shopService?: string
  shopOpenTimeText?: string
  shopCloseTimeText?: string
}

/** A card shop as the search lists it. */
export interface CardSociety {
  /** The shop's owner. */
  userId: number
  /** Object key or address. */
  avatarOss?: string
  shopName?: string
  cityName?: string
  regionName?: string
  shopOpenTime?: string
  shopCloseTime?: string
  /** Joined by commas, like `shopService`. */
  shopProject?: string
  shopService?: string
  /** The shop's community group. */
  tid?: number | string
  /** The signed-in user is in that group. */
  joined?: boolean
  agentLevel?: number
  shopVflag?: Flag
  blueVflag?: Flag
}

export const shopApi = {
  addShop: post<ShopApplication>('/api/v2/user/addShop'),
  getShopInfo: post<{ userId: number }, StoredShopApplication>('/api/v2/user/getShopInfo', { hideLoading: true }),
  getShopList: post<ShopSearchBody, { cardSocietyListInfo?: CardSociety[] }>('/search/userCardSociety', {
    from: (search) => ({ data: search, hideLoading: search.hideLoading }),
  }),
}
