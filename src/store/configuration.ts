import { appConfig } from '@/settings'
import type { AppKVConfig } from '@/serve/config'
import { asTrusted, readJson } from '@/platform/records'

/** Content of the consignment guide. */
export interface AuctionGuideConfig {
  img: string
  steps: AuctionGuideSection[]
}

interface AuctionGuideSection {
  title: string
  type: 'step' | 'collapse'
  /** Only steps have icons. */
  orders: { title: string; desc: string; icon?: string }[]
}

const builtInGuide: AuctionGuideConfig = {
  img: `${appConfig.oss}/share/auctionGuide.png`,
  steps: [
    {
      title: '上拍服务流程',
      type: 'step',
      orders: [
        { title: '选卡上拍', desc: '选择卡片提交上拍申请，等待预计报价', icon: 'icon-yishangpai' },
        { title: '确认预付', desc: '选择确认预付报价，未选择的卡片将回到您的中转仓', icon: 'icon-yufudengji' },
        { title: '签署合同', desc: '签署法大大协议', icon: 'icon-hetongdingdan' },
        { title: '钱包到账', desc: '签署协议后，平台24小时内付款', icon: 'icon-caiwudaozhangxinxi' },
      ],
    },
    {
      title: '常见问题',
      type: 'collapse',
      orders: [
        { title: '违规如何申诉?', desc: '可通过客服来进行申诉' },
        { title: '如何举报?', desc: '可通过客服来进行处理' },
        { title: '如何申请交易纠纷介入?', desc: '可通过客服来进行处理' },
        { title: '收到商品有问题怎么办?', desc: '可通过客服来进行协商，会根据具体问题进行处理' },
        { title: '邮费谁承担?', desc: '用户拍卖成功之后，邮费根据拍卖规则由拍卖用户承担' },
      ],
    },
  ],
}

// The last tier has no upper limit.
const ebayFees = JSON.stringify([
  { '0-50 USD': '18% + 3 元' },
  { '50-250 USD': '18%' },
  { '250–3000 USD': '17%' },
  { '3000–4000 USD': '15%' },
  { '4000–6000 USD': '13%' },
  { '6000–8000 USD': '12%' },
  { '8000 USD': '10%' },
])

/** Missing, false, 0 and empty values mean the default. Every other value except true and "true" turns the flag off, also "0". */
const readFlag = (value: unknown, otherwise: boolean) => (value ? value === true || value === 'true' : otherwise)
const readText = (value: unknown, otherwise = '') => (value ? String(value) : otherwise)
const readNumber = (value: unknown, otherwise: number) => (value && Number.isFinite(Number(value)) ? Number(value) : otherwise)
/** For numbers used as divisors or counts. */
const readPositive = (value: unknown, otherwise: number) => (readNumber(value, otherwise) > 0 ? readNumber(value, otherwise) : otherwise)

function readGuide(value: unknown): AuctionGuideConfig {
  const guide = readJson(value, asTrusted<Partial<AuctionGuideConfig>>)
  return Array.isArray(guide?.steps) ? { img: '', ...guide, steps: guide.steps } : builtInGuide
}

/** Settings that operators change without a release. Every field has a value, whatever `config` contains. */
export const readConfiguration = (config: AppKVConfig) => ({
  aiLimit: {
    /** From this price on, only the lower end of an estimate is shown, followed by "+". */
    hidePriceLimit: readNumber(config.aiHidePrice, 50000),
    /** Estimates that a user may read per day. 0 or less: no limit. */
    readAIPriceCountDaily: readNumber(config.readAIPriceCountDaily, -1),
  },
  showRedPack: readFlag(config.showRedPack, true),
  canGetRedPackAgain: readFlag(config.canGetRedPackAgain, false),
  isCanSetSeverTime: readFlag(config.isCanSetSeverTime, true),
  isShowAutoAlarmToAuction: readFlag(config.isShowAutoAlarmToAuction, true),
  isImgDetailFormatJGP: readFlag(config.isImgDetailFormatJGP, true),
  /** In ms. */
  serverTimeOffsetTip: readNumber(config.serverTimeOffsetTip, 3000),
  isEnableAliPayAccounts: readFlag(config.isEnableAliPayAccounts, true),
  /** User ids, comma-separated; empty for everybody. */
  canAliPayAccountIds: readText(config.canAliPayAccountIds),
  auctionPageSize: readPositive(config.auctionPageSize, 10),
  /** Yuan per US dollar. */
  exchangeRate: readPositive(config.exchangeRate, 7.25),
  enableGiftCards: readFlag(config.enableGiftCards, true),
  enableShareAuctionCards: readFlag(config.enableShareAuctionCards, true),
  giftCardsMultiMode: readFlag(config.giftCardsMultiMode, true),
  /** User ids, comma-separated, or "all"; empty for nobody. */
  enableGiftCardsUsers: readText(config.enableGiftCardsUsers),
  enableCoupon: readFlag(config.enableCoupon, true),
  withdrawEnableBank: readFlag(config.withdrawEnableBank, true),
  /** In ms, as number or text as received. */
  swiperInterval: config.swiperInterval || 3000,
  auctionGuide: readGuide(config.auctionGuide),
  isEnableReAuctioned: readFlag(config.isEnableReAuctioned, true),
  isEnableReAuctionedDesc: readFlag(config.isEnableReAuctionedDesc, false),
  /** Users who see pages about offers, and users who can list cards on eBay: user ids, comma-separated, or "all". */
  isShowQuotation: readText(config.showQuotationIds, 'all'),
  canEbay: readText(config.canEbayIds),
  /** Hours. */
  offerExpired: readNumber(config.offerExpired, 24),
  quoteMarginAmount: readText(config.quoteMarginAmount, '500'),
  buyerQuoterLimit: readNumber(config.buyerQuoterLimit, 100),
  /** JSON list of `FeeTier`. */
  quoteEbayFeeTipNew: readText(config.quoteEbayFeeTipNew, ebayFees),
  /** Percent. */
  quoteTsFeeTip: readNumber(config.quoteTsFeeTip, 2),
  quoteMarginTip: readText(config.quoteMarginTip),
  cropperType: readText(config.cropperType, 'body'),
  wxCustomerUrl: readText(config.wxCustomerUrl, appConfig.caUrl),
  isOnlyBandS: readFlag(config.isOnlyBandS, true),
  isOldCheckList: readFlag(config.isOldCheckList, true),
  /** Auction types that the app shows, comma-separated. */
  isShowOtherAuctionType: readText(config.isShowOtherAuctionType, '0,1'),
  ribbonIds: readText(config.ribbonIds, '1,2,3,4,6,5,8'),
})
