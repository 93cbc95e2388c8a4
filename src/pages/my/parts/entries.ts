import type { Query } from '@/platform/pages'
import type { PageTarget } from '@/routes'
import type { AuctionUnreadCounts } from '@/serve/auction'

export interface Entry {
  name: string
  picture: string
  /** Number in the badge. 0 hides it. */
  badgeCount?: number
  /** The page or action to open. Missing for an entry that only shows a state. */
  opens?: PageTarget | 'service' | 'share' | 'grading'
  query?: Query
}

const picture = (name: string) => `/static/image/${name}.png`
const countOf = (value: number | undefined) => value ?? 0

/** Unpaid orders count only while the user is bidding. Everyone else finds them in the list of orders. */
const countBids = ({ currentJoinAuction, unPayTotalCount }: AuctionUnreadCounts) =>
  currentJoinAuction ? currentJoinAuction + countOf(unPayTotalCount) : 0

interface Shown {
  counts: AuctionUnreadCounts
  newConsignments: number
  showsQuotation: boolean
}

/** Links to the user's own lists, with badges. */
export function listShortcuts({ counts, newConsignments, showsQuotation }: Shown): Entry[] {
  const offers: Entry = {
    name: '我的报价',
    picture: picture('quick-icon-4'),
    opens: '/pages/my/myQuote/index',
    badgeCount: countOf(counts.currentMyOfferCount) + countOf(counts.currentToOfferCount),
  }
  return [
    { name: '我的收藏', picture: picture('new-quick-icon-1'), opens: '/pages/my/collection/index' },
    { name: '我的寄拍', picture: picture('new-quick-icon-2'), opens: '/pages/my/sendAuction/index', badgeCount: newConsignments },
    { name: '我的竞价', picture: picture('new-quick-icon-3'), opens: '/pages/auction/bidding/index', badgeCount: countBids(counts) },
    { name: '我的中转仓', picture: picture('new-quick-icon-4'), opens: '/pages/my/transferCardCabinet/index' },
    { name: '我的卡柜', picture: picture('quick-icon-3'), opens: '/pages/my/myCardCabinet/index' },
    ...(showsQuotation ? [offers] : []),
    { name: '我的偏好&搜索', picture: picture('quick-icon-5'), opens: '/pages/my/myPreference/index' },
    { name: '我要评级', picture: picture('quick-icon-10'), opens: 'grading' },
  ]
}

interface Services {
  /** Configured ids of the services to show, in order, separated by commas. "all" shows everything. */
  ribbonIds: string
  enableCoupon: boolean
  isVerified: boolean
  serviceUnread: number
}

/** Links to services such as help, identity verification and settings. */
export function listServices({ ribbonIds, enableCoupon, isVerified, serviceUnread }: Services): Entry[] {
  const known: [id: number, entry: Entry][] = [
    [1, { name: '人工客服', picture: picture('ribbon-icon-3'), opens: 'service', badgeCount: serviceUnread }],
    [9, { name: '卡片修复', picture: picture('ribbon-icon-9'), opens: '/pages/protocol/index', query: { type: 'ca' } }],
    [
      2,
      {
        name: isVerified ? '已认证' : '实名认证',
        picture: picture('ribbon-icon-4'),
        opens: isVerified ? undefined : '/pages/my/identityVerification/index',
      },
    ],
    [3, { name: '收货地址', picture: picture('ribbon-icon-5'), opens: '/pagesA/shippingAddressList/index' }],
    [4, { name: '设置', picture: picture('setting-icon'), opens: '/pages/setting/index' }],
    [6, { name: '卡社认证', picture: picture('ribbon-icon-6'), opens: '/pages/cardShop/applyShop/index' }],
    [5, { name: '分享', picture: picture('ribbon-icon-1'), opens: 'share' }],
  ]
  const coupons: Entry = { name: '抵用券', picture: picture('discountCoupon'), opens: '/pages/my/discountCoupon/index' }
  const isAll = ribbonIds.includes('all')
  const chosen = ribbonIds.split(',')
  const shown = isAll ? known : chosen.flatMap((id) => known.filter(([knownId]) => String(knownId) === id.trim()))
  // Unlike other ids, the one of the vouchers (8) must not have spaces around it.
  return [...shown.map(([, entry]) => entry), ...(enableCoupon && (isAll || chosen.includes('8')) ? [coupons] : [])]
}
