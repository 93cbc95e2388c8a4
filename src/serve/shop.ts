import { post } from './operation'
import type { Flag } from './user'

export interface ShopApplication {
  shopName: string
  provinceName: string
  cityName: string
  regionName: string
  /** Province, city and district in one text. */
  address: string
  detailAddress: string
  /** The name on the business licence. */
  companyName: string
  /** "HH:mm", like `shopCloseTime`. */
  shopOpenTime: string
  shopCloseTime: string
  shopOwnerName: string
  shopPhoneNumber: string
  /** Business categories, comma-separated. */
  shopProject: string
  /** Other services, comma-separated. */
  shopService: string
  /** Photo of the business licence: object key of a new photo, URL of a stored one. */
  shopLicenceOss: string
  /** Latitude and longitude, joined by a comma. */
  shopLatitudeLongitude: string
  /** -1 no application, 0 under review, 1 approved, 2 rejected. */
  status: number
  /** Placeholders of the form's time fields, also sent to the server. */
  shopOpenTimeText?: string
  shopCloseTimeText?: string
}

/** The backend returns `shopProject` and `shopService` with a capital S. */
export interface StoredShopApplication extends Partial<Omit<ShopApplication, 'shopProject' | 'shopService'>> {
  ShopProject?: string
  ShopService?: string
}

export interface ShopSearchBody {
  pageNumber: number
  pageSize: number
  /** Hides the loading indicator. Also sent to the server. */
  hideLoading?: boolean
  keyword?: string
  provinceName?: string
  cityName?: string
  regionName?: string
  address?: string
  /** "HH:mm:00", like `shopCloseTime`. */
  shopOpenTime?: string
  shopCloseTime?: string
  /** Comma-separated, like `shopService`. */
  shopProject?: string
  shopService?: string
  shopOpenTimeText?: string
  shopCloseTimeText?: string
}

/** A card shop in search results. */
export interface CardSociety {
  /** The shop's owner. */
  userId: number
  /** Object key or URL. */
  avatarOss?: string
  shopName?: string
  cityName?: string
  regionName?: string
  shopOpenTime?: string
  shopCloseTime?: string
  /** Comma-separated, like `shopService`. */
  shopProject?: string
  shopService?: string
  /** Id of the shop's community group in the chat service. */
  tid?: number | string
  /** The signed-in user is a member of the community group. */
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
