import type { SystemBanner } from './home'
import { get } from './operation'

/** Form fields for one upload directly to the object store. */
export interface OssUploadPolicy {
  /** URL to post the form to. */
  host: string
  /** Prefix of the object's key. */
  dir: string
  accessid: string
  policy: string
  signature: string
  callback: string
}

/** Usually text: "true", "false", a number or a comma-separated list. */
export type ConfigValue = string | number | boolean

type MappedKey =
  | 'aiHidePrice'
  | 'readAIPriceCountDaily'
  | 'showRedPack'
  | 'canGetRedPackAgain'
  | 'isCanSetSeverTime'
  | 'isShowAutoAlarmToAuction'
  | 'isImgDetailFormatJGP'
  | 'serverTimeOffsetTip'
  | 'isEnableAliPayAccounts'
  | 'canAliPayAccountIds'
  | 'auctionPageSize'
  | 'exchangeRate'
  | 'enableGiftCards'
  | 'enableShareAuctionCards'
  | 'giftCardsMultiMode'
  | 'enableGiftCardsUsers'
  | 'enableCoupon'
  | 'withdrawEnableBank'
  | 'isEnableSendVideo'
  | 'swiperInterval'
  | 'auctionGuide'
  | 'isEnableReAuctioned'
  | 'isEnableReAuctionedDesc'
  | 'showQuotationIds'
  | 'canEbayIds'
  | 'offerExpired'
  | 'quoteMarginAmount'
  | 'buyerQuoterLimit'
  | 'quoteTsFeeTip'
  | 'quoteEbayFeeTipNew'
  | 'quoteMarginTip'
  | 'cropperType'
  | 'wxCustomerUrl'
  | 'isOnlyBandS'
  | 'isShowOtherAuctionType'
  | 'ribbonIds'
  | 'isOldCheckList'

/** The remote configuration as received. For keys of `MappedKey`, pages use the typed fields of the `user` store instead. */
export interface AppKVConfig extends Partial<Record<MappedKey, ConfigValue>> {
  /** Picture that explains auctions whose end is extended by late bids (delay auctions). */
  delayAuctionImg?: string
  /** "1": users must sign the offer contract before they make offers. */
  needSignOfferContract?: ConfigValue
  /** "1": buyers must sign the entrustment contract before they pay for an auction. */
  openFascUserBuyer?: ConfigValue
  /** When present, users can bid on eBay. */
  ebayBidStatus?: ConfigValue
  /** "1": users can confirm receipt of all their orders at once. */
  bulkReceivingStatus?: ConfigValue
  /** Adverts of the home page, separated by ";". Each is a picture's URL with "?data=" and a JSON record. */
  appHomeAd?: string
  /** Order amount from which shipping is free. In fen, like the next two fees. */
  min_no_ship_fee_order_amount?: ConfigValue
  ship_fee?: ConfigValue
  air_ship_fee?: ConfigValue
  /** Payment deadline for an auction's order, in seconds. */
  auction_72_hour_delay?: ConfigValue
  /** "1": the home page links to the eBay zone. */
  ebayStatus?: ConfigValue
  /** Shows the "new" badge on the home page. Default: true. */
  showNewTag?: ConfigValue
  cardSocietyBanner?: Partial<SystemBanner>
}

/** Links for customer service. The first two are returned for `type` 0, the last for `type` 1. */
export interface CustomerServiceLinks {
  /** Links to WeChat customer service, comma-separated. */
  customerWeChat?: string
  /** Web page of the grading service. */
  customeKVTUrl?: string
  /** Customer service for users who consign cards to an auction. */
  auctionCustomer?: string
}

export interface ShipRuleGroup {
  /** Introduction of the shop, as HTML markup. */
  remark?: string
  rules?: ShipRule[]
}

export interface ShipRule {
  /** Applies to all provinces that no other rule names. */
  isDefault?: boolean
  /** Province codes, comma-separated. */
  provinces?: string
  /** The buyer pays the carrier on delivery. */
  isFreightCollect?: boolean
  /** Yuan. */
  shipFee?: number
}

export const configApi = {
  getOssConfig: get<void, OssUploadPolicy>('/api/v2/config/oss'),
  /** Returns the whole configuration, or with a `type` only links to customer service. */
  appKVConfig: get<{ type: 0 | 1 } | undefined, AppKVConfig & CustomerServiceLinks>('/api/v2/systemConfig/appKVConfig', {
    hideLoading: true,
  }),
  /** Returns a URL for uploading one object by `PUT`. The URL may be percent-encoded. */
  getSignUrl: get<void, string>('/api/v2/config/getSignUrl', { hideLoading: true }),
  /** Like `getSignUrl`, for a named file. When the reply is a record, use the first URL present. */
  getSignUrlV2: get<{ fileName: string }, string | { signUrl?: string; url?: string; signedUrl?: string }>('/api/v2/config/getSignUrlV2', {
    hideLoading: true,
  }),
  getShipRuleDetail: get<number, ShipRuleGroup, void>('/api/v2/merchant/shipRuleGroup/detail?id=:id', {
    from: (id) => ({ params: { id } }),
  }),
}
