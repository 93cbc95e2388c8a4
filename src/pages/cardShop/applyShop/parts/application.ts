import type { ShopApplication, StoredShopApplication } from '@/serve/shop'
import { splitList } from '@/utils/lists'

/** `unknown`: the app doesn't know the backend's status code, so nothing can be sent. */
export type ApplicationState = 'none' | 'review' | 'approved' | 'refused' | 'unknown'

const states: Record<number, ApplicationState> = { [-1]: 'none', 0: 'review', 1: 'approved', 2: 'refused' }

export const stateOf = ({ status = -1 }: Pick<StoredShopApplication, 'status'>): ApplicationState => states[status] ?? 'unknown'

/** True only without an application or after a refusal: otherwise a new application would replace the existing one. */
export const canApply = (stored: StoredShopApplication = {}) => ['none', 'refused'].includes(stateOf(stored))

/** The content of the form. */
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
    // A municipality has the same name as province and city.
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

/** Text for comparing two applications. Leaves out the photo, whose URL may differ in each response. */
export const contentOf = (stored: StoredShopApplication = {}) => JSON.stringify(createDraft(stored))

export const createApplication = ({ projects, services, ...draft }: ShopDraft, licence: string): ShopApplication => ({
  ...draft,
  shopProject: projects.join(','),
  shopService: services.join(','),
  shopLicenceOss: licence,
})

/** The record that the backend returns for a sent application. */
export const toStored = ({ shopProject, shopService, ...rest }: ShopApplication): StoredShopApplication => ({
  ...rest,
  ShopProject: shopProject,
  ShopService: shopService,
  status: 0,
})

const typedFields = ['shopName', 'detailAddress', 'companyName', 'shopOwnerName', 'shopPhoneNumber'] as const

/** True when the backend has stored the sent application and hasn't refused it. */
export const hasArrived = (sent: ShopApplication, stored: StoredShopApplication) =>
  !canApply(stored) && typedFields.every((field) => stored[field] === sent[field])
