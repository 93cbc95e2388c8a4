import { fillNumbers } from './fillNumbers'
import { del, get, post, put, type CallOptions, type Current } from './operation'
import type {
  CommunityGroup,
  ConversationInfo,
  CreateGroupBody,
  GroupCardTradeBody,
  GroupTradeCardRow,
  GroupTradeChange,
  NegociationInfo,
  PeerInfo,
  PostNegociationBody,
  UpdateGroupInfoBody,
} from './records/negotiation'
import type {
  AddressChange,
  AuctionOrderQuery,
  BatchPayRequest,
  CancelReply,
  CouponQuery,
  DeliveryType,
  DiscountCoupon,
  FeeDetail,
  ImpressionTag,
  OrderInfo,
  OrderListQuery,
  OrderLogistics,
  OrderPayRequest,
  OrderPreview,
  OrderReminder,
  OrderSearchBody,
  OrderVote,
  PayChannelList,
  PayLaunchInfo,
  ShipmentRequest,
  WalletBalance,
  Warehouse,
} from './records/order'
import type { ShippingAddress } from './records/address'
import type {
  EbayNegotiationEntry,
  EbayOfferBid,
  MyOfferItem,
  MyOfferQuery,
  OfferBid,
  OfferBidQuery,
  OfferListing,
  OfferRangeBody,
  OfferSearchBody,
  QuoteAgreeBody,
  QuoteBidBody,
  QuoteCardBody,
  QuoteListingBody,
  RangeBidBody,
} from './records/quotation'
import type {
  GiftQuery,
  GiftRecord,
  GiftRequest,
  ReAuctionOrder,
  ReAuctionOrderDetail,
  WareCard,
  WareCardQuery,
  WareShipment,
  WareShipmentQuery,
  WareShipmentTrack,
  WareTakeOutRequest,
} from './records/warehouse'

export * from './records/negotiation'
export * from './records/order'
export * from './records/quotation'
export * from './records/warehouse'

const noLoading: CallOptions = { hideLoading: true }

interface OrderNumber {
  orderNo: string
}

interface OrderPage {
  orders?: OrderInfo[] | null
}

const completeOrders = fillNumbers<OrderInfo>('status', 'sellType', 'diliveryType', 'buyerPay', 'sellerPay', 'buyerFeeV2', 'sellerFeeV2')
const completeOffers = fillNumbers<MyOfferItem>('orderStatus', 'offerStatus', 'bidCnt')
const completePlan = fillNumbers<NegociationInfo>(
  'status',
  'sellType',
  'diliveryType',
  'buyerPay',
  'sellerPay',
  'buyerMargin',
  'sellerMargin',
)
const orderPageOptions = { complete: ({ orders }: OrderPage) => completeOrders(orders) }
const previewOptions = { complete: ({ OrderInfo: order }: OrderPreview) => completeOrders(order) }
/** Without a plan, the fields stay missing. */
const planOptions = { ...noLoading, complete: (plan: NegociationInfo) => Number(plan.negociationId) > 0 && completePlan(plan) }
const completeWareCards = fillNumbers<WareCard>('status')
const wareCardOptions = { complete: ({ WareOrderList }: { WareOrderList?: WareCard[] | null }) => completeWareCards(WareOrderList) }
const completeShipments = fillNumbers<WareShipment>('type', 'status', 'cardCount')
const myOfferOptions = { complete: ({ items }: { items?: MyOfferItem[] | null }) => completeOffers(items) }

const byOrderNo = { from: (orderNo: string) => ({ params: { orderNo } }) }
const byOfferId = { from: (offerId: number) => ({ params: { offerId } }) }

/** Trade plans. Code 801: the plan contains cards that can't be traded any more, and `message` lists their cabinet ids. */
const plans = {
  preSubmitOrder: post<{ negociationId: number; couponIds?: number[] }, OrderPreview>('/api/v2/order/preSubmit', previewOptions),
  submitOrder: post<{ negociationId: number }, OrderNumber>('/api/v2/order/submit'),
  /** Creates or changes the plan. The backend then posts it in the chat with the other side. */
  postNegociation: post<PostNegociationBody, NegociationInfo>('/api/v2/negociation/postNegociation', planOptions),
  getCardBargainDetail: post<{ oppUserId: number; negociationId?: number }, NegociationInfo>(
    '/api/v2/negociation/getNegociationInfo',
    planOptions,
  ),
  /** Withdraws the plan. `userId`: the other side. */
  delNegociation: post<{ userId: number }>('/api/v2/negociation/delNegociation'),
}

/** Payment. The request client shows no toast for messages with "地址": the caller lets the user complete the address. */
const payment = {
  getOrderFeeDetail: post<{ orderNo: string; diliveryType?: DeliveryType; couponIds?: number[] }, FeeDetail>(
    '/api/v2/order/feeDetail',
    noLoading,
  ),
  getCouponList: post<CouponQuery, DiscountCoupon[]>('/api/v2/order/couponList'),
  getPayChannelList: get<void, PayChannelList>('/api/v2/pay/payChannelList', noLoading),
  getBalance: get<Record<string, never> | undefined, WalletBalance>('/api/v1/user/balance'),
  /** Code 801: the order can't be paid any more. Code 500: the address may be missing, see `message`. */
  orderPay: post<OrderPayRequest, PayLaunchInfo>('/api/v2/order/pay', { hideLoading: true, showMask: true }),
  /** Returns the fees when `isOnlyCalc` is 1. */
  batchPayOrder: post<BatchPayRequest, PayLaunchInfo & FeeDetail>('/api/v2/order/batchPayOrder', { hideLoading: true, showMask: true }),
}

const orders = {
  getOrderDetail: get<string, OrderInfo, void>('/api/v2/order/:orderNo', { ...byOrderNo, complete: completeOrders }),
  /** Removes the order from the user's lists. */
  delOrder: del<string, unknown, void>('/api/v2/order/:orderNo', byOrderNo),
  getOrderList: post<OrderListQuery, OrderPage>('/api/v2/order/list', { ...noLoading, ...orderPageOptions }),
  getAuctionOrderList: post<AuctionOrderQuery, OrderPage>('/api/v2/order/auction/list', { ...noLoading, ...orderPageOptions }),
  searchOrder: post<OrderSearchBody, OrderPage>('/search/searchOrder', orderPageOptions),
  /** Warehouses by which the lists can be filtered. */
  getOrderWarehouseList: get<void, Warehouse[]>('/api/v2/order/warehouseList'),

  /** Cancels an unpaid order. For a paid order, only asks the other side to cancel. */
  cancelOrder: post<OrderNumber>('/api/v2/order/cancel'),
  cancelReply: post<CancelReply>('/api/v2/order/cancelReply'),
  confirmReceipt: post<OrderNumber>('/api/v2/order/confirmReceipt', noLoading),
  /** Confirms receipt of all the user's shipped orders. */
  batchConfirmReceipt: post('/api/v2/order/batchConfirmReceipt', { timeout: 60_000 }),
  logistic: post<ShipmentRequest>('/api/v2/order/logistic'),
  getLogistic: get<string, { list?: OrderLogistics[] | null }, void>('/api/v2/order/logistic/:orderNo', byOrderNo),
  /** `code`: the pick-up code that the other side shows. */
  pickup: post<{ orderNo: string; code: string }>('/api/v2/order/pickup'),
  /** Returns the transfer warehouse's address for the order's parcels. */
  getReceiveAddress: post<OrderNumber, ShippingAddress>('/api/v2/order/receiveAddress'),
  postRemindPossCard: post<OrderReminder>('/api/v2/order/postRemindPossCard'),
  /** Errors show no toast. Code 500: province, city and district must be completed. */
  postChgAddressCard: post<AddressChange>('/api/v2/order/postChgAddressCard'),
  getImpressionList: get<void, { impressionList?: ImpressionTag[] | null }>('/api/v2/systemConfig/impressconfig', noLoading),
  evaluateSubmit: post<OrderVote>('/api/v2/order/vote'),
}

const chat = {
  postTargetConversationInfo: post<{ UserIdList: number[] }, { conversationList?: ConversationInfo[] | null }>(
    '/api/v2/conversation/postTargetConversationInfo',
    noLoading,
  ),
  isCanSendRTCV2: post<{ userId: number }, PeerInfo>('/api/v2/user/isCanSendVideoV2', noLoading),
  /** Makes the customer service account `userId` send its greeting. */
  talkWithCustomer: post<{ userId: number }>('/api/v2/systemConfig/talkWithCustomer'),
  /** Returns the data for the share page of a card, to be passed on unchanged. */
  getCardShare: get<number, Record<string, unknown>, void>('/wx/cardShare/:cabinetId', {
    from: (cabinetId) => ({ params: { cabinetId } }),
  }),
}

/** Community groups. `tid` and `teamId` are the group's id in the chat service. */
const groups = {
  createGroup: post<CreateGroupBody, { tid: number | string }>('/api/v2/group/create'),
  updateGroupInfo: put<UpdateGroupInfoBody>('/api/v2/group/updateGroupInfo'),
  /** Returns the data for the share page of a group, to be passed on unchanged. */
  getShareGroupInfo: get<number, Record<string, unknown>, void>('/api/v2/group/:teamId', { from: (teamId) => ({ params: { teamId } }) }),
  mallGroup: post<{ pageNumber: number; pageSize: number; keyword: string }, { items?: CommunityGroup[] | null }>('/search/mallGroup'),
  getRecommendGroup: get<{ page: number; pageSize: number }, CommunityGroup[]>('/api/v2/rec/group', noLoading),
  getTradingCardsList: get<{ tid: number; pageNumber: number; pageSize: number }, GroupTradeCardRow[]>(
    '/api/v2/group/groupTradeCardList',
    noLoading,
  ),
  setGroupCardTrade: post<GroupCardTradeBody | Current<GroupTradeChange>>('/api/v2/cabinet/cardTrade'),
  /** `id`: the trade's id. */
  toGroupBuyCard: post<{ id: number }, OrderNumber>('/api/v2/group/groupBuyCard'),
}

const warehouse = {
  getWareCardListInfo: get<WareCardQuery, { WareOrderList?: WareCard[] | null }>('/api/v2/userWare/wareCardListInfo', {
    ...noLoading,
    ...wareCardOptions,
  }),
  getWareStatusList: get<WareShipmentQuery, { WareOrderList?: WareShipment[] | null }>('/api/v2/userWare/wareStatusList', {
    ...noLoading,
    complete: ({ WareOrderList }) => completeShipments(WareOrderList),
  }),
  searchMyWareCabinet: post<WareCardQuery & { keyWord: string }, { WareOrderList?: WareCard[] | null }>('/search/myWareCabinet', {
    ...noLoading,
    ...wareCardOptions,
  }),
  /** Requests shipment of the cards to the user. `order`: the order for the shipping fee, to be paid first with `orderPay`. */
  withDrawOutMyWareCard: post<WareTakeOutRequest, { order?: string }>('/api/v2/userWare/withDrawOutMyWareCard'),
  withDrawOutLogisticStatus: post<OrderNumber, WareShipmentTrack>('/api/v2/userWare/withDrawOutLogisticStatus'),
  /** Adds warehouse cards to the cabinet so that they can be listed for offers. Returns their cabinet ids. */
  toSetQuote: post<{ authenticNumberList: (number | string)[] }, number[]>('/api/v2/userWare/wareCard2Cabinet'),
  /** `blackAgentIds`: hidden brokers, comma-separated. */
  getAllWarehouseList: post<{ blackAgentIds?: string }, Warehouse[]>('/api/v2/userWare/warehouseList'),

  // Gifts
  /** `code`: the SMS code for "wareGitPassword". */
  updateResetGiftPassword: post<{ code: string; newPassword: string }>('/api/v2/userWare/updateResetGiftPassword'),
  giftToSomebody: post<GiftRequest>('/api/v2/userWare/giftToSomebody'),
  giftCardList: post<GiftQuery, { list?: GiftRecord[] | null }>('/api/v2/userWare/giftCardList'),
  receiveFromCard: post<OrderNumber>('/api/v2/userWare/receiveFromCard'),
  /** Takes back the user's own gift before the receiver accepts it. */
  cancelYourselfCard: post<OrderNumber>('/api/v2/userWare/cancelYourselfCard'),

  // Back to auction
  /** `toUserID`: the broker, when the user has chosen one. */
  wareToReAuction: post<{ authenticNumber: number[]; toUserID?: number }>('/api/v2/userWare/wareToReAuction'),
  wareReAuctionList: post<{ pageNumber: number; pageSize: number; orderStatus?: number }, { list?: ReAuctionOrder[] | null }>(
    '/api/v2/userWare/wareReAuctionList',
  ),
  wareReAuctionDetail: get<{ orderNo: string; pageNumber: number; pageSize: number }, ReAuctionOrderDetail>(
    '/api/v2/userWare/wareReAuctionDetail',
  ),
  /** Accepts the platform's quotes for these cards. */
  wareReAuctionSubmit: post<{ authenticNumber: number[]; orderNo: string }>('/api/v2/userWare/wareReAuctionSubmit'),
  removeReAuction: del<OrderNumber>('/api/v2/userWare/removeReAuction/:orderNo', {
    from: ({ orderNo }) => ({ params: { orderNo }, data: { orderNo } }),
  }),
}

const quotation = {
  // For owners of listed cards
  /** `type`: 1 for cards in the transfer warehouse, 0 for others. `needFlag`: the user must pay the deposit for offers first. */
  checkNeedPayOfferMargin: get<{ type: 0 | 1 }, { needFlag?: boolean }>('/api/v3/bidorder/checkNeedPayOfferMargin', noLoading),
  /** Returns a list whose first entry is the new card's cabinet id. */
  toPutCards: post<QuoteCardBody, number[]>('/api/v3/bidorder/card', { showMask: true }),
  toUpdateCards: put<Current<QuoteCardBody & { cabinetId: number }>, number[]>('/api/v3/bidorder/card', { showMask: true }),
  /** Turns an ordinary card into a card that takes offers. */
  switchQuoteCard: post<Current<QuoteCardBody & { cabinetId: number }>, number[]>('/api/v3/bidorder/card/fromNormal', { showMask: true }),
  /** Lists the card. Never shows the loading indicator. */
  toQuotedCards: post<QuoteListingBody>('/api/v3/bidorder/chgOnListing'),
  removeQuoteItem: del<number, unknown, void>('/api/v3/bidorder/lightingOffer/:offerId', byOfferId),

  // For owners and buyers
  searchQuoteBidorderItem: post<OfferSearchBody, { item?: OfferListing[] | null; total?: number }>('/search/searchOfferItem', {
    ...noLoading,
    complete: ({ item }) => fillNumbers<OfferListing>('orderStatus', 'bidCnt')(item),
  }),
  getQuoteCardDetail: get<number, OfferListing, void>('/api/v3/bidorder/cardDetail/:offerId', {
    ...byOfferId,
    complete: fillNumbers('orderStatus', 'bidCnt', 'offerType'),
  }),
  /** Returns the latest offer first. */
  getQuoteBidHist: post<OfferBidQuery, OfferBid[]>('/api/v3/bidorder/bidHist', noLoading),
  queryOwnerEbayOffer: get<{ offerId: number; pageNumber: number; pageSize: number }, { data?: EbayOfferBid[] | null; total?: number }>(
    '/api/v3/bidorder/queryOwnerEbayOffer',
    noLoading,
  ),
  queryEbayAndOwnerSessionOffer: get<{ auctionOfferId: number; auctionOfferDetailId: number }, { data?: EbayNegotiationEntry[] | null }>(
    '/api/v3/bidorder/queryEbayAndOwnerSessionOffer',
  ),
  /** Makes an offer, counters one, or refuses one. The reply has an `orderNo` when this closed the deal. */
  quoteBid: post<QuoteBidBody, { orderNo?: string }>('/api/v3/bidorder/postBid'),
  quoteAgree: post<QuoteAgreeBody, { orderNo?: string }>('/api/v3/bidorder/agreeBid'),
  prePayQuoteItem: post<{ offerId: number }, OrderPreview>('/api/v3/bidorder/preSubmit', previewOptions),
  /** Buys the card at its listed price. `auctionOfferID`: the listing's `offerId`. */
  payQuoteItem: post<{ auctionOfferID: number }, OrderNumber>('/api/v3/bidorder/onFixBuyOfferItem'),
  /** Offers that the user has received. */
  myGetQuoteList: post<MyOfferQuery, { items?: MyOfferItem[] | null }>('/api/v3/bidorder/mySelfOfferIn', myOfferOptions),
  /** Offers that the user has made. */
  mySendQuoteList: post<MyOfferQuery, { items?: MyOfferItem[] | null }>('/api/v3/bidorder/mySelfOfferOut', myOfferOptions),

  // Listings that take offers within a price range, an older kind
  chgOnListing: put<OfferRangeBody>('/api/v2/bidorder/chgOnListing', { timeout: 20_000 }),
  postQuoteBid: post<RangeBidBody>('/api/v2/bidorder/postBid'),
  /** Creates the order for an accepted offer. `rmbPriceFen`: the offered price. */
  submitQuoteOrder: post<{ cabinetId: number; negociationId: number; rmbPriceFen: number; sellerId: number }, OrderNumber>(
    '/api/v2/order/submitBidorder',
  ),
}

export const orderApi = { ...plans, ...payment, ...orders, ...chat, ...groups, ...warehouse, ...quotation }
