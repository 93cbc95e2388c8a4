/*
 * Builds the list of shortcuts, each with a picture and a target page. Card prices come first, in
 * one of two variants; the others come from a fixed table, in which only the eBay zone depends on
 * the configuration. Nothing is remembered between calls, so the list has to be built again once
 * the configuration has loaded.
 */
import type { Query } from '@/platform/pages'
import type { PageTarget } from '@/routes'
import type { AppKVConfig } from '@/serve/config'

interface QuickEntry {
  name: string
  picture: string
  target: PageTarget
  query?: Query
  isNew?: boolean
  /** The configuration has not loaded: reserves the place of an entry that may be missing. */
  isAwaited?: boolean
}

/**
 * The number only selects the image file; the order of the entries is that of the table.
 */
const picture = (n: number) => `/static/image/quick-entry-${n}.png`

const entries: QuickEntry[] = [
  { name: '评级查询', picture: picture(2), target: '/pages/ratingNumber/index', query: { result: true } },
  { name: '接报价', picture: picture(4), target: '/pages/appHome/quote/index' },
  { name: '交换', picture: picture(3), target: '/pages/appHome/exchange/index' },
  { name: 'ebay专区', picture: picture(5), target: '/pages/appHome/ebay/index' },
  { name: '球衣周边', picture: picture(6), target: '/pages/appHome/jersey/index' },
  { name: '经纪人', picture: picture(7), target: '/pages/appHome/broker/index' },
  { name: '资讯', picture: picture(8), target: '/pages/appHome/information/index' },
  { name: '入驻卡社', picture: picture(9), target: '/pages/appHome/cardClub/index' },
]

interface Configuration {
  /** Card prices have the old search page. */
  isOldCheckList: boolean
  appKVConfig: Pick<AppKVConfig, 'ebayStatus' | 'showNewTag'>
}

export function listQuickEntries({ isOldCheckList, appKVConfig }: Configuration): QuickEntry[] {
  // A missing setting marks the entry for card prices as new; the setting may be a boolean or
  // text.
  const { ebayStatus, showNewTag = true } = appKVConfig
  const isAwaited = Object.keys(appKVConfig).length === 0
  const prices: QuickEntry = isOldCheckList
    ? { name: '查卡价', picture: picture(1), target: '/pages/search/index', query: { tabActiveIndex: 1 } }
    : {
        name: '查卡价',
        picture: '/static/image/checkIcon.gif',
        target: '/pages/appHome/CardPriceTrend/cardPriceHome',
        isNew: showNewTag === true || showNewTag === 'true',
      }
  return [
    prices,
    ...entries.flatMap((entry) => {
      if (entry.target !== '/pages/appHome/ebay/index') return entry
      // Once loaded, only the text '1' keeps the entry; the empty array makes `flatMap` drop it.
      return isAwaited || ebayStatus === '1' ? { ...entry, isAwaited } : []
    }),
  ]
}
