import type { ShopApplication, StoredShopApplication } from '@/serve/shop'
import { splitList } from '@/utils/lists'

/** `unknown`: what that means is the backend's business, and nothing can be sent. */
export type ApplicationState = 'none' | 'review' | 'approved' | 'refused' | 'unknown'

const states: Record<number, ApplicationState> = { [-1]: 'none', 0: 'review', 1: 'approved', 2: 'refused' }

export const stateOf = ({ status = -1 }: Pick<StoredShopApplication, 'status'>): ApplicationState => states[status] ?? 'unknown'

/** Once it waits for its review or has passed it, another one would replace the shop. */
export const canApply = (stored: StoredShopApplication = {}) => ['none', 'refused'].includes(stateOf(stored))

/** What is typed and chosen. */
interface ShopDraft extends Omit<ShopApplication, 'shopProject' | 'shopService' | 'shopLicenceOss'> {
  projects: readonly string[]
  services: readonly string[]
}

export function createDraft(stored: StoredShopApplication): ShopDraft {
  const { provinceName = '', cityName = '', regionName = '', status = -1 } = stored
  return {
    shopName: stored.shopName ?? '',
    provinceName,
    cityName,
    regionName,
    // A municipality stands for its city too.
    address: [...new Set([provinceName, cityName, regionName])].join(''),
    detailAddress: stored.detailAddress ?? '',
    companyName: stored.companyName ?? '',
    shopOpenTime: stored.shopOpenTime ?? '',
    shopCloseTime: stored.shopCloseTime ?? '',
    shopOpenTimeText: '请选择开店时间',
    shopCloseTimeText: '请选择关店时间',
    shopLatitudeLongitude: '24.483895,118.196490',
    shopOwnerName: stored.shopOwnerName ?? '',
    shopPhoneNumber: stored.shopPhoneNumber ?? '',
    projects: splitList(stored.ShopProject),
    services: splitList(stored.ShopService),
    status,
  }
}

/** By which one is told from another. The address of its photo may differ each time. */
export const contentOf = (stored: StoredShopApplication = {}) => JSON.stringify(createDraft(stored))

export const createApplication = ({ projects, services, ...draft }: ShopDraft, licence: string): ShopApplication => ({
  ...draft,
  shopProject: projects.join(','),
  shopService: services.join(','),
  shopLicenceOss: licence,
})

/** As it comes back once it has arrived. */
export const storedAs = ({ shopProject, shopService, ...rest }: ShopApplication): StoredShopApplication => ({
  ...rest,
  ShopProject: shopProject,
  ShopService: shopService,
  status: 0,
})

const typed = ['shopName', 'detailAddress', 'companyName', 'shopOwnerName', 'shopPhoneNumber'] as const

/** What was sent waits for its review, or has had it already. */
export const hasArrived = (sent: ShopApplication, stored: StoredShopApplication) =>
  !canApply(stored) && typed.every((field) => stored[field] === sent[field])
