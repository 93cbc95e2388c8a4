import { openOutside } from '@/platform/outside'
import { appConfig } from '@/settings'

/** Opens an eBay listing outside the app, because eBay doesn't allow itself to be embedded. */
export const openOnEbay = (itemId = '') => openOutside(appConfig.ebayItemUrl + encodeURIComponent(itemId))
