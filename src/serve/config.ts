import type { SystemBanner } from './home'
import { get } from './operation'

/** Fields of a form upload straight to the object store, issued for one request. */
export interface OssUploadPolicy {
  /** Where the form goes. */
  host: string
  /** What the object's key begins with. */
  dir: string
  accessid: string
  policy: string
  signature: string
  callback: string
}

/** Mostly texts: "true", "false", a number, a list joined by commas. */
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

/** The remote configuration as it comes. Pages read the keys of `MappedKey` as typed fields of the `user` store, and only the others here. */
export interface AppKVConfig extends Partial<Record<MappedKey, ConfigValue>> {
  /** The guide picture to delayed auctions. */
  delayAuctionImg?: string
  /** "1": who makes offers signs the offer contract first. */
  needSignOfferContract?: ConfigValue
  /** "1": buyers sign the entrustment contract before they pay. */
  openFascUserBuyer?: ConfigValue
  /** Present: bidding on eBay is offered. */
  ebayBidStatus?: ConfigValue
  /** "1": receipt of several orders can be confirmed at once. */
  bulkReceivingStatus?: ConfigValue
  /** Adverts of the home page, joined by ";": picture, "?data=" and a JSON record. */
  appHomeAd?: string
  /** From how much an order ships free; fen, like the two fees. */
  min_no_ship_fee_order_amount?: ConfigValue
  ship_fee?: ConfigValue
  air_ship_fee?: ConfigValue
  /** Seconds in which an auction's order has to be paid. */
  auction_72_hour_delay?: ConfigValue
  /** "1": the home page leads to the eBay zone. */
  ebayStatus?: ConfigValue
  /** The home page's "new" mark; absent counts as true. */
  showNewTag?: ConfigValue
  cardSocietyBanner?: Partial<SystemBanner>
}

/** The answers to `type` 0 and 1. */
export interface CustomerServiceLinks {
  /** 0: links to WeChat customer service, joined by commas. */
  customerWeChat?: string
  /** 0: the web page of the grading service. */
  customeKVTUrl?: string
  /** 1: customer service for who consigns cards to an auction. */
  auctionCustomer?: string
}

export interface ShipRuleGroup {
  /** Introduction of the shop, as markup. */
  remark?: string
  rules?: ShipRule[]
}

export interface ShipRule {
  /** For all provinces that no other rule names. */
  isDefault?: boolean
  /** Province codes, joined by commas. */
  provinces?: string
  /** The buyer pays the carrier on delivery. */
  isFreightCollect?: boolean
  /** Yuan. */
  shipFee?: number
}

export const configApi = {
  getOssConfig: get<void, OssUploadPolicy>('/api/v2/config/oss'),
  /** Without a `type` the whole configuration, with one only links to customer service. */
  appKVConfig: get<{ type: 0 | 1 } | undefined, AppKVConfig & CustomerServiceLinks>('/api/v2/systemConfig/appKVConfig', {
    hideLoading: true,
  }),
  /** An address to `PUT` one object to; may be percent-encoded. */
  getSignUrl: get<void, string>('/api/v2/config/getSignUrl', { hideLoading: true }),
  /** The same for a file with a name; in a record the first address present counts. */
  getSignUrlV2: get<{ fileName: string }, string | { signUrl?: string; url?: string; signedUrl?: string }>('/api/v2/config/getSignUrlV2', {
    hideLoading: true,
  }),
  getShipRuleDetail: get<number, ShipRuleGroup, void>('/api/v2/merchant/shipRuleGroup/detail?id=:id', {
    from: (id) => ({ params: { id } }),
  }),
}
