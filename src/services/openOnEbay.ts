import { openOutside } from '@/platform/outside'
import { appConfig } from '@/settings'

/** What is for sale there, outside the app: eBay lets nobody show it in a frame. */
export const openOnEbay = (itemId = '') => openOutside(appConfig.ebayItemUrl + encodeURIComponent(itemId))
