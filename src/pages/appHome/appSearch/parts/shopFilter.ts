import { createFilter } from '@/components/list/createFilter'

/** The filter for card shops; an empty text or list filters nothing. */
export interface ShopChoices {
  provinceName: string
  cityName: string
  regionName: string
  /** Province, city and district in one text. */
  address: string
  projects: readonly string[]
  services: readonly string[]
  /** A time when the shop is open, as "HH:mm". */
  time: string
}

export const createShopFilter = () =>
  createFilter((): ShopChoices => ({ provinceName: '', cityName: '', regionName: '', address: '', projects: [], services: [], time: '' }))

export const countShopChoices = ({ address, projects, services, time }: ShopChoices) =>
  Number(address !== '') + projects.length + services.length + Number(time !== '')
