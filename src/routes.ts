// All pages of the app. The path gives the component's folder:
// `pages/auction/index` is `src/pages/auction/index.vue`,
// `pages/appHome/CardDetail` is `src/pages/appHome/CardDetail/index.vue`.

import type { TabIconName } from './look/TabIcon.vue'

/**
 * One button of a page's navigation bar. The type is closed: `routes` must satisfy `PageRoute`, so
 * an unknown icon or a missing label in the table fails the type check, not the running app.
 */
export interface BarButton {
  /**
   * 'text' stands for no picture: the button displays its `label` instead. The label 联系客服 occurs
   * with two kinds: `contactService` displays the words, while the 'service' button of
   * `pages/order/orderDetail/index` has an icon and keeps the words for screen readers.
   */
  icon: 'more' | 'share' | 'search' | 'service' | 'text'
  /** Text for screen readers. Text buttons also display it. */
  label: string
  /**
   * No button in this module sets it, so code that draws the bar has to cope with undefined.
   */
  color?: string
}

/**
 * What the table says about one page. Every field is optional, so `{}` is a valid entry, as for
 * `pagesA/publishCard/index`. The flags have the type `true`, not boolean: leave a flag out to
 * turn it off, since `false` doesn't pass the type check. Fields can be combined:
 * `pages/popView/index` is native, has its own header, lies over the previous page and is closed
 * to URLs. No entry has both `inner` and `linked`, because a URL that can't open the page has no
 * query fields to set.
 */
export interface PageRoute {
  /**
   * A title doesn't mean that the navigation bar is there: `pages/message/index` has both a title
   * and `ownBar`. Nor does a missing title mean `ownBar`: `pages/my/myHomePage/index` has only a
   * button. Readers must therefore handle undefined.
   */
  title?: string
  /** For native shells: draw the page with native views. Nothing here reads it, as the web app has none. */
  native?: true
  /** The page has its own header instead of the navigation bar. */
  ownBar?: true
  /**
   * Only the app itself may open the page, because its query contains an amount, an account, a recipient or text in the app's name.
   * URLs of the page open the home page instead.
   */
  inner?: true
  /** The only query fields that a URL may set. The app itself may set others, such as amounts. */
  linked?: readonly string[]
  /**
   * The page's position in `tabItems`, counted from 0. It is absent on pages that aren't tabs, so
   * compare it with undefined: 0 is a valid tab, that of `pages/appHome/index`, but counts as
   * false in a condition. The type ends at 3, so a fifth tab needs a 4 here as well.
   */
  tab?: 0 | 1 | 2 | 3
  /**
   * Readonly, because `as const` turns the lists in the table into readonly tuples, which don't
   * fit a mutable array type. The order is kept: `pages/my/transferCardCabinet/index` lists the
   * menu first and then the search.
   */
  buttons?: readonly BarButton[]
  /** Covers the previous page, which stays visible, and fades in. */
  over?: 'transparent' | 'black'
  /**
   * Only one route sets it, `pages/poster/index`, to a dark hex colour. It is undefined for the
   * rest.
   */
  barColor?: string
  /** The navigation bar is transparent at the top and becomes opaque while the page scrolls this many px. */
  clearBarUntil?: number
}

/**
 * The annotation keeps `icon` typed as the whole union inside `routes`, although the table is `as
 * const`: that narrows only the literals written in the table itself.
 */
const menu: BarButton = { icon: 'more', label: '更多' }
/**
 * The routes that list this button hold the same object, so changing a field at run time would
 * change the button on each of these pages. Write a separate button for a page that needs another
 * label.
 */
const share: BarButton = { icon: 'share', label: '分享' }
/**
 * Used by the two pages of withdrawal records and the top-up page.
 */
const contactService: BarButton = { icon: 'text', label: '联系客服' }

/**
 * `satisfies` checks each entry against `PageRoute`, and `as const` keeps the entries' literal
 * values. An annotation as a `Record` would widen the keys to `string`, and `PagePath` would
 * accept any text. The price is that an entry's type has only the fields written in it, so code
 * that reads `tab` from any route must first treat it as a `PageRoute`. `linked: []` differs from
 * no `linked`: the empty list lets a URL set no field, an absent one names no limit. Don't add
 * both `pages/x` and `pages/x/index`, since both stand for the same folder.
 */
export const routes = {
  'pages/appHome/index': { native: true, ownBar: true, tab: 0 },
  'pages/appHome/exchange/index': { title: '交换', native: true },
  'pages/appHome/quote/index': { title: '接报价', native: true, buttons: [menu] },
  'pages/appHome/jersey/index': { title: '球衣周边', native: true },
  'pages/appHome/ebay/index': { title: 'ebay专区', ownBar: true },
  'pages/appHome/ebay/ebayAuction': { title: '竞价详情', ownBar: true, linked: ['auctionItemId'] },
  'pages/appHome/ebay/ebayQuoteDetail': { title: '商品详情' },
  'pages/appHome/cardClub/index': { title: '入驻卡社', native: true },
  'pages/appHome/broker/index': { title: '经纪人', native: true },
  'pages/appHome/information/index': { title: '资讯', native: true },
  'pages/appUpdate/index': { ownBar: true, over: 'transparent', inner: true },
  'pages/appHome/CardDetail': { ownBar: true, linked: ['item', 'isQuote', 'tessaKvt'] },
  'pages/home/index': { ownBar: true },
  'pages/login/index': { native: true, clearBarUntil: 60 },
  'pages/login/bindPhone/index': { inner: true },
  'pages/my/index': { ownBar: true, tab: 3 },
  'pages/cardFriends/index': { ownBar: true, tab: 1 },
  'pages/publish/index': { ownBar: true },
  'pages/message/index': { title: '消息', ownBar: true, tab: 2 },
  'pages/message/new_index': { title: '消息', native: true, ownBar: true },
  'pages/message/chat/index': { title: '聊天', ownBar: true, buttons: [menu], inner: true },
  'pages/message/chat/messages/index': { title: '聊天', ownBar: true, buttons: [menu], inner: true },
  'pages/message/chat/messages/meaage-group': { title: '聊天', ownBar: true, buttons: [menu], inner: true },
  'pages/message/trade': { title: '交易', inner: true },
  'pages/message/cardSelect': { title: '选择您想要的卡', ownBar: true, inner: true },
  'pages/message/chat/video-play': { native: true, ownBar: true, over: 'black', inner: true },
  'pages/search/index': { ownBar: true },
  'pages/tradeDetail/index': { title: '交易详细' },
  'pages/historicalPrices/index': { title: '交易详细' },
  'pages/cardTransaction/index': { title: '交易详细', inner: true },
  'pages/setting/index': { title: '设置' },
  'pages/qiyu/index': { title: '客服' },
  'pages/collection/index': { title: '收藏' },
  'pages/ratingNumber/index': { title: '发布' },
  'pages/cardCabinet/index': { title: '发布', linked: [] },
  'pages/cardCabinet/imgCardCabinet/index': { title: '上架卡柜', inner: true },
  'pages/poster/index': { ownBar: true, barColor: '#121317', inner: true },
  'pages/my/myCardCabinet/index': { title: '我的卡柜', ownBar: true, linked: [] },
  'pages/my/myPublishedGoods/index': { title: '我的交易卡册' },
  'pages/my/collection/index': { title: '我的收藏' },
  'pages/publishGoods/index': { title: '交易卡册', buttons: [share], linked: ['cabinetGroupId', 'userId'] },
  'pages/publishGoods/selectGoods/index': { title: '修改交易卡片' },
  'pages/my/myOrder/index': { native: true, ownBar: true },
  'pages/my/myOrder/auctionOrder': { title: '竞价订单', native: true, ownBar: true },
  'pages/my/myOrder/searchOrder': { title: '卡片订单搜索', native: true },
  'pages/my/margin/index': { title: '我的保证金', ownBar: true },
  'pages/my/margin/marginQuote/index': { ownBar: true },
  'pages/my/wallet/index': { title: '我的钱包', ownBar: true },
  'pages/my/wallet/aliPayAccounts/index': { title: '支付宝账户' },
  'pages/my/wallet/enableWallet/index': { title: '开通钱包', inner: true },
  'pages/my/wallet/walletSuccess/index': { title: '开通钱包', inner: true },
  'pages/my/wallet/editWallet/index': { title: '变更银行卡号', inner: true },
  'pages/my/wallet/withdraw/index': { title: '提现' },
  'pages/my/margin/marginWithdraw/index': { title: '保证金提现' },
  'pages/my/wallet/walletBill/index': { title: '钱包账单', native: true },
  'pages/my/margin/marginBill/index': { title: '保证金账单' },
  'pages/my/wallet/withdrawalsRecord/index': { title: '提现记录', buttons: [contactService] },
  'pages/my/wallet/invoiceManage/index': { title: '发票管理' },
  'pages/my/wallet/receiveAccount/index': { title: '收款账户' },
  'pages/my/margin/marginRecord/index': { title: '提现记录', buttons: [contactService] },
  'pages/my/wallet/topUp/index': { title: '充值', buttons: [contactService], linked: [] },
  'pages/order/creatOrder/index': { title: '待支付', linked: ['orderNo'] },
  'pages/order/orderDetail/index': { title: '订单详情', buttons: [{ icon: 'service', label: '联系客服' }] },
  'pages/appHome/appSearch/index': { title: '搜索', ownBar: true },
  'pages/appHome/myCardList': { native: true, linked: [] },
  'pages/protocol/index': { title: '协议' },
  'pages/cardCabinet/selectOption/index': { ownBar: true },
  'pages/cardFriends/group-member/index': { title: '群成员', linked: ['teamId'] },
  'pages/cardFriends/group-create/index': { title: '创建群', linked: [] },
  'pages/cardFriends/group-add/addFansFocus': { title: '邀请入群' },
  'pages/cardFriends/group-add/index': { title: '邀请入群' },
  'pages/cardFriends/group-select/index': { title: '选择群' },
  'pages/cardFriends/group-trade/create': { title: '创建交易', ownBar: true },
  'pages/cardFriends/group-set/index': { title: '群聊设置', buttons: [share] },
  'pages/cardFriends/group-search/index': { title: '群搜索' },
  'pages/cardFriends/group-search/group-join': { title: '社群资料', inner: true },
  'pages/message/chat/messages/record': { title: '消息记录' },
  'pages/message/apply': { title: '申请入群', inner: true },
  'pages/message/invite': { title: '邀请入群', inner: true },
  'pages/message/searchSession': { title: '搜索会话' },
  'pages/message/sessionItemList': { title: '聊天记录', inner: true },
  'pages/message/systemList': { title: '系统消息', native: true },
  'pages/message/contractList': { title: '合同消息', native: true },
  'pages/message/subPushList': { title: '订阅通知', native: true, buttons: [menu] },
  'pages/my/myPreference/index': { title: '我的偏好', ownBar: true },
  'pages/my/myPreference/firstPreferences/index': { ownBar: true },
  'pages/my/myPreference/firstPreferences/selectPlayer/index': { ownBar: true },
  'pages/my/myHomePage/index': { buttons: [menu] },
  'pages/my/myHomePage/searchOtherCardCabinets/index': { title: '搜索Ta的卡柜' },
  'pages/my/myHomePage/homeCard': { title: '搜索Ta的卡柜' },
  'pages/order/ship/index': { title: '去发货', inner: true },
  'pages/my/editMyProfile/index': { title: '编辑资料' },
  'pages/my/editMyProfile/editNickName/index': { title: '设置昵称', linked: [] },
  'pages/my/editMyProfile/editIntroduceSign/index': { title: '设置简介', linked: [] },
  'pages/my/editMyProfile/editImChatContent': { title: '设置' },
  'pages/realName/index': { inner: true },
  'pages/my/identityVerification/index': { title: '实名认证' },
  'pages/appHome/pictorialGuide/index': { title: 'Checklist', ownBar: true },
  'pages/appHome/pictorialGuide/checklistResult': { ownBar: true },
  'pages/post/index': { ownBar: true },
  'pages/post/postDetail/index': { ownBar: true },
  'pages/my/groupManagement/index': { title: '分组管理' },
  'pages/my/groupManagement/addGroup/index': { title: '创建分组', linked: ['cabinetGroupID', 'userId'] },
  'pages/my/groupManagement/addCard/index': { title: '添加卡片' },
  'pages/my/myHomePage/attention/index': { title: '我的关注' },
  'pages/my/myHomePage/fans/index': { title: '我的粉丝' },
  'pages/captcha/index': { native: true, ownBar: true, over: 'transparent', inner: true },
  'pages/cardShop/index': { title: '入住卡店' },
  'pages/cardShop/applyShop/index': { title: '填写商家信息' },
  'pages/pay/payWeb': { inner: true },
  'pages/popView/index': { native: true, ownBar: true, over: 'transparent', inner: true },
  'pages/auction/index': { title: '竞价详情', ownBar: true },
  'pages/auction/searchAuction/index': { title: 'Tessaro竞价' },
  'pages/auction/bidding/index': { title: '我的竞价', native: true },
  'pages/my/sendAuction/index': { title: '我的寄拍', native: true, ownBar: true },
  'pages/my/sendAuction/posterShare': { title: '寄拍分享', inner: true },
  'pages/auction/rules/index': { title: '规则' },
  'pages/auction/margin/index': { title: '支付保证金', inner: true },
  'pages/auction/marginRecharge/index': { title: '充值保证金', linked: ['isAuctionMargin'] },
  'pages/order/payOrderList/index': { title: '合并待支付', linked: ['orderNos'] },
  'pages/my/transferCardCabinet/index': {
    title: '我的中转仓',
    native: true,
    buttons: [menu, { icon: 'search', label: '搜索' }],
    linked: ['isQuote'],
  },
  'pages/my/transferCardCabinet/transferPopView': { native: true, ownBar: true, over: 'transparent', inner: true },
  'pages/my/transferCardCabinet/giftCardsRecords/setGiftPwd': { native: true, ownBar: true, over: 'transparent' },
  'pages/my/transferCardCabinet/giftCardsRecords/selectUser': { title: '选择用户', inner: true },
  'pages/my/transferCardCabinet/giftCardsRecords/giftCardsDetail': { title: '赠送详情', native: true, inner: true },
  'pages/my/transferCardCabinet/auctionOrders/auctionCardsConfirm': { title: '确认上拍信息', inner: true },
  'pages/my/transferCardCabinet/auctionOrders/auctionGuide': { title: '上拍指引' },
  'pages/my/transferCardCabinet/auctionOrders/agentUserList': { title: '经纪人选择列表', native: true },
  'pages/my/transferCardCabinet/auctionOrders/detail': { title: '上拍订单详情' },
  'pages/order/webView/index': { title: '开通电子签', inner: true },
  'pages/my/transferCardCabinet/getTransferCard': { title: '中转仓取货', inner: true },
  'pages/my/transferCardCabinet/giftCardsRecords/index': { title: '赠送记录', native: true },
  'pages/login/setNickName': { inner: true },
  'pages/my/managePoster/index': { title: '经纪人' },
  'pages/queryCard/index': { title: '查询结果', linked: ['psadna'] },
  'pages/my/discountCoupon/index': { title: '抵用券', native: true, linked: [] },
  'pages/my/myQuote/index': { title: '我的报价', native: true, ownBar: true },
  'pages/my/myQuote/QuotationDetail': { title: '报价' },
  'pages/my/myQuote/QuoteCardsView': { ownBar: true, inner: true },
  'pages/order/orderDetail/QuotationOrderDetail': { title: '订单详情' },
  'pages/cardCabinet/toQuoteCard': { title: '发布接报价商品', linked: ['isQuote'] },
  'pages/my/OthersQuoteList/OthersQuoteList': { title: '对方接报价商品', native: true },
  'pages/cardCabinet/3dModel': { title: '3D场景', inner: true },
  'pages/appHome/CardPriceTrend/cardPriceHome': { ownBar: true },
  'pages/appHome/CardPriceTrend/playerIndexList': { title: '球员', native: true },
  'pages/appHome/CardPriceTrend/checkListCardDetail': { title: '图鉴详情', buttons: [share] },
  'pages/appHome/CardPriceTrend/searchCheckListFromImg': { title: '选择匹配的卡牌' },
  'pages/my/wallet/invoiceIndex': { title: '我的钱包', ownBar: true },
  'pagesA/publishCard/index': {},
  'pagesA/addWantCard/index': {},
  'pagesA/cardCabinets/index': { title: '我的卡柜' },
  'pagesA/cardUpperCabinet/index': { title: '藏卡上柜' },
  'pagesA/addCard/index': { title: '藏卡信息' },
  'pagesA/goodsDetail/index': { title: '换卡详情' },
  'pagesA/bothSidesEdit/index': { title: '换卡修改' },
  'pagesA/shippingAddressList/index': { title: '我的收货地址', linked: [] },
  'pagesA/addShippingAddress/index': { title: '添加收货地址', inner: true },
  'pagesA/order/index': { title: '我的订单' },
  'pagesA/order/orderDetail/index': { title: '订单详情' },
  'pagesA/myDeal/myPublishCards/index': { title: '我发布的' },
  'pagesA/myDeal/myRemovalGoods/index': { title: '我下架的' },
  'pagesA/myAudit/index': { title: '上柜审核' },
} as const satisfies Record<string, PageRoute>

/** A page's path without a leading slash. */
export type PagePath = keyof typeof routes
/** A page's path for `open` and similar functions. */
export type PageTarget = `/${PagePath}`

/**
 * One tab of the app. Its page is in `routes` too, where `tab` gives the position in `tabItems`,
 * so both places must be changed together.
 */
export interface TabItem {
  /**
   * Has no leading slash, like the keys of `routes`. Code that opens the page needs a
   * `PageTarget`, which is `/` plus this path. Renaming or removing the route makes the entry fail
   * the type check.
   */
  path: PagePath
  /**
   * Independent of the route's `title`: `pages/appHome/index` has the text 首页 here but no title at
   * all.
   */
  text: string
  /**
   * The names come from the icon component, which is imported as a type only, so this module
   * doesn't load it at run time.
   */
  icon: TabIconName
}

/**
 * The order must match the `tab` numbers in `routes`: 首页 0, 社群 1, 消息 2, 我的 3. The compiler checks
 * only that the paths exist, not their order. To swap 社群 and 消息, for example, swap the two entries
 * here and also the `tab` values 1 and 2 of `pages/cardFriends/index` and `pages/message/index`;
 * otherwise each number would point to the other page's entry.
 */
export const tabItems: readonly TabItem[] = [
  { path: 'pages/appHome/index', text: '首页', icon: 'home' },
  { path: 'pages/cardFriends/index', text: '社群', icon: 'people' },
  { path: 'pages/message/index', text: '消息', icon: 'message' },
  { path: 'pages/my/index', text: '我的', icon: 'me' },
]
