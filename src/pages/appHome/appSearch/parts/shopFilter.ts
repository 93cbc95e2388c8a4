import { createFilter } from '@/components/list/createFilter'

/** By what card shops are searched; an empty text or list leaves it open. */
export interface ShopChoices {
  provinceName: string
  cityName: string
  regionName: string
  /** The whole place in one text. */
  address: string
  projects: readonly string[]
  services: readonly string[]
  /** At which the shop is open, as "HH:mm". */
  time: string
}

export const createShopFilter = () =>
  createFilter((): ShopChoices => ({ provinceName: '', cityName: '', regionName: '', address: '', projects: [], services: [], time: '' }))

export const countShopChoices = ({ address, projects, services, time }: ShopChoices) =>
  Number(address !== '') + projects.length + services.length + Number(time !== '')
