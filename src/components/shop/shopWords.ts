import type { CardSociety } from '@/serve/shop'

// Categories and services of card shops, in display order. Records and searches contain these texts.

export const shopProjects = [
  '篮球',
  '足球',
  '橄榄球',
  '棒球',
  '电竞',
  '冰球',
  'UFC',
  'WWE',
  'F1',
  '宝可梦',
  '其他TGC',
  '影视娱乐卡',
  '其他动漫',
] as const

export const shopServices = [
  '国内代卖',
  'PSA评级',
  'BGS评级',
  'CGC评级',
  'SGC评级',
  'KVT评级',
  '卡片修复',
  'EBAY代卖',
  'EBAY代购',
  'Goldin代卖',
  'Goldin代购',
  'PWCC代卖',
  'PWCC代购',
  '卡具保护',
] as const

/** The key of a shop in a list. The user id alone isn't unique: a user can run several shops. */
export const shopKey = ({ userId, shopName, cityName, regionName, tid }: CardSociety) =>
  [userId, shopName, cityName, regionName, tid].join()

/** Opening hours such as "09:00-18:00"; empty when unknown. Some records also have seconds. */
export const openingHours = ({ shopOpenTime, shopCloseTime }: Pick<CardSociety, 'shopOpenTime' | 'shopCloseTime'>) =>
  [shopOpenTime, shopCloseTime].flatMap((time) => time?.slice(0, 5) || []).join('-')
