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

const quiet: CallOptions = { hideLoading: true }

interface ByOrder {
  orderNo: string
}

interface OrderPage {
  orders?: OrderInfo[] | null
}

/** Codes and amounts whose 0 has a meaning: some backends leave out a 0, or send numbers as text. */
const numbers =
  <Row extends object>(...names: (keyof Row & string)[]) =>
  (rows: Row | readonly Row[] | null | undefined) => {
    for (const row of [rows ?? []].flat() as Row[]) for (const name of names) Reflect.set(row, name, Number(Reflect.get(row, name) ?? 0))
  }

const completeOrders = numbers<OrderInfo>('status', 'sellType', 'diliveryType', 'buyerPay', 'sellerPay', 'buyerFeeV2', 'sellerFeeV2')
const completeOffers = numbers<MyOfferItem>('orderStatus', 'offerStatus', 'bidCnt')
const completeTerms = numbers<NegociationInfo>('status', 'sellType', 'diliveryType', 'buyerPay', 'sellerPay', 'buyerMargin', 'sellerMargin')
const ofOrders = { complete: ({ orders }: OrderPage) => completeOrders(orders) }
const ofPreview = { complete: ({ OrderInfo: order }: OrderPreview) => completeOrders(order) }
/** Without a plan there is nothing that a missing number could say. */
const ofPlan = { ...quiet, complete: (plan: NegociationInfo) => Number(plan.negociationId) > 0 && completeTerms(plan) }
const completeWareCards = numbers<WareCard>('status')
const ofWareCards = { complete: ({ WareOrderList }: { WareOrderList?: WareCard[] | null }) => completeWareCards(WareOrderList) }
const completeShipments = numbers<WareShipment>('type', 'status', 'cardCount')
const ofOwnOffers = { complete: ({ items }: { items?: MyOfferItem[] | null }) => completeOffers(items) }

const byOrderNo = { from: (orderNo: string) => ({ params: { orderNo } }) }
const byOfferId = { from: (offerId: number) => ({ params: { offerId } }) }

/** Code 801 from an operation on a plan: it holds cards that can't be traded any more, and `message` lists their cabinet ids. */
const planned = {
  preSubmitOrder: post<{ negociationId: number; couponIds?: number[] }, OrderPreview>('/api/v2/order/preSubmit', ofPreview),
  submitOrder: post<{ negociationId: number }, ByOrder>('/api/v2/order/submit'),
  /** Makes or changes the plan; the other side then finds it in the chat. */
  postNegociation: post<PostNegociationBody, NegociationInfo>('/api/v2/negociation/postNegociation', ofPlan),
  getCardBargainDetail: post<{ oppUserId: number; negociationId?: number }, NegociationInfo>(
    '/api/v2/negociation/getNegociationInfo',
    ofPlan,
  ),
  /** Withdraws the plan with that user. */
  delNegociation: post<{ userId: number }>('/api/v2/negociation/delNegociation'),
}

/** A message with "地址" comes back without a toast: the address has to be completed. */
const payment = {
  getOrderFeeDetail: post<{ orderNo: string; diliveryType?: DeliveryType; couponIds?: number[] }, FeeDetail>(
    '/api/v2/order/feeDetail',
    quiet,
  ),
  getCouponList: post<CouponQuery, DiscountCoupon[]>('/api/v2/order/couponList'),
  getPayChannelList: get<void, PayChannelList>('/api/v2/pay/payChannelList', quiet),
  getBalance: get<Record<string, never> | undefined, WalletBalance>('/api/v1/user/balance'),
  /** Code 801: the order can't be paid any more; 500: see to the address. */
  orderPay: post<OrderPayRequest, PayLaunchInfo>('/api/v2/order/pay', { hideLoading: true, showMask: true }),
  /** Answers with the fees when it only computes. */
  batchPayOrder: post<BatchPayRequest, PayLaunchInfo & FeeDetail>('/api/v2/order/batchPayOrder', { hideLoading: true, showMask: true }),
}

const orders = {
  getOrderDetail: get<string, OrderInfo, void>('/api/v2/order/:orderNo', { ...byOrderNo, complete: completeOrders }),
  /** Takes the order out of the user's lists. */
  delOrder: del<string, unknown, void>('/api/v2/order/:orderNo', byOrderNo),
  getOrderList: post<OrderListQuery, OrderPage>('/api/v2/order/list', { ...quiet, ...ofOrders }),
  getAuctionOrderList: post<AuctionOrderQuery, OrderPage>('/api/v2/order/auction/list', { ...quiet, ...ofOrders }),
  searchOrder: post<OrderSearchBody, OrderPage>('/search/searchOrder', ofOrders),
  /** Warehouses by which the lists can be filtered. */
  getOrderWarehouseList: get<void, Warehouse[]>('/api/v2/order/warehouseList'),

  /** Of a paid order it only asks the other side. */
  cancelOrder: post<ByOrder>('/api/v2/order/cancel'),
  cancelReply: post<CancelReply>('/api/v2/order/cancelReply'),
  confirmReceipt: post<ByOrder>('/api/v2/order/confirmReceipt', quiet),
  /** All orders of the user that wait for it. */
  batchConfirmReceipt: post('/api/v2/order/batchConfirmReceipt', { timeout: 60_000 }),
  logistic: post<ShipmentRequest>('/api/v2/order/logistic'),
  getLogistic: get<string, { list?: OrderLogistics[] | null }, void>('/api/v2/order/logistic/:orderNo', byOrderNo),
  /** `code`: what the other side shows. */
  pickup: post<{ orderNo: string; code: string }>('/api/v2/order/pickup'),
  /** Where the transfer warehouse takes the order's parcels. */
  getReceiveAddress: post<ByOrder, ShippingAddress>('/api/v2/order/receiveAddress'),
  postRemindPossCard: post<OrderReminder>('/api/v2/order/postRemindPossCard'),
  /** No error shows a toast. Code 500: province, city and district must be completed. */
  postChgAddressCard: post<AddressChange>('/api/v2/order/postChgAddressCard'),
  getImpressionList: get<void, { impressionList?: ImpressionTag[] | null }>('/api/v2/systemConfig/impressconfig', quiet),
  evaluateSubmit: post<OrderVote>('/api/v2/order/vote'),
}

const chat = {
  postTargetConversationInfo: post<{ UserIdList: number[] }, { conversationList?: ConversationInfo[] | null }>(
    '/api/v2/conversation/postTargetConversationInfo',
    quiet,
  ),
  isCanSendRTCV2: post<{ userId: number }, PeerInfo>('/api/v2/user/isCanSendVideoV2', quiet),
  /** Lets that account greet the user. */
  talkWithCustomer: post<{ userId: number }>('/api/v2/systemConfig/talkWithCustomer'),
  /** What the share page of a cabinet's card takes, whole. */
  getCardShare: get<number, Record<string, unknown>, void>('/wx/cardShare/:cabinetId', {
    from: (cabinetId) => ({ params: { cabinetId } }),
  }),
}

/** Groups go by their id in the chat service. */
const groups = {
  createGroup: post<CreateGroupBody, { tid: number | string }>('/api/v2/group/create'),
  updateGroupInfo: put<UpdateGroupInfoBody>('/api/v2/group/updateGroupInfo'),
  /** What the share page of a group takes, whole. */
  getShareGroupInfo: get<number, Record<string, unknown>, void>('/api/v2/group/:teamId', { from: (teamId) => ({ params: { teamId } }) }),
  mallGroup: post<{ pageNumber: number; pageSize: number; keyword: string }, { items?: CommunityGroup[] | null }>('/search/mallGroup'),
  getRecommendGroup: get<{ page: number; pageSize: number }, CommunityGroup[]>('/api/v2/rec/group', quiet),
  getTradingCardsList: get<{ tid: number; pageNumber: number; pageSize: number }, GroupTradeCardRow[]>(
    '/api/v2/group/groupTradeCardList',
    quiet,
  ),
  setGroupCardTrade: post<GroupCardTradeBody | Current<GroupTradeChange>>('/api/v2/cabinet/cardTrade'),
  toGroupBuyCard: post<{ /** The trade. */ id: number }, ByOrder>('/api/v2/group/groupBuyCard'),
}

const warehouse = {
  getWareCardListInfo: get<WareCardQuery, { WareOrderList?: WareCard[] | null }>('/api/v2/userWare/wareCardListInfo', {
    ...quiet,
    ...ofWareCards,
  }),
  getWareStatusList: get<WareShipmentQuery, { WareOrderList?: WareShipment[] | null }>('/api/v2/userWare/wareStatusList', {
    ...quiet,
    complete: ({ WareOrderList }) => completeShipments(WareOrderList),
  }),
  searchMyWareCabinet: post<WareCardQuery & { keyWord: string }, { WareOrderList?: WareCard[] | null }>('/search/myWareCabinet', {
    ...quiet,
    ...ofWareCards,
  }),
  /** Has the cards shipped to the user. `order`: the shipping fee has to be paid first, with `orderPay`. */
  withDrawOutMyWareCard: post<WareTakeOutRequest, { order?: string }>('/api/v2/userWare/withDrawOutMyWareCard'),
  withDrawOutLogisticStatus: post<ByOrder, WareShipmentTrack>('/api/v2/userWare/withDrawOutLogisticStatus'),
  /** Gives the cards a place in the cabinet, to list them for offers; answers their cabinet ids. */
  toSetQuote: post<{ authenticNumberList: (number | string)[] }, number[]>('/api/v2/userWare/wareCard2Cabinet'),
  /** `blackAgentIds`: hidden brokers, joined by commas. */
  getAllWarehouseList: post<{ blackAgentIds?: string }, Warehouse[]>('/api/v2/userWare/warehouseList'),

  // Gifts
  /** `code`: the SMS code for "wareGitPassword". */
  updateResetGiftPassword: post<{ code: string; newPassword: string }>('/api/v2/userWare/updateResetGiftPassword'),
  giftToSomebody: post<GiftRequest>('/api/v2/userWare/giftToSomebody'),
  giftCardList: post<GiftQuery, { list?: GiftRecord[] | null }>('/api/v2/userWare/giftCardList'),
  receiveFromCard: post<ByOrder>('/api/v2/userWare/receiveFromCard'),
  /** Takes an own gift back that nobody has accepted yet. */
  cancelYourselfCard: post<ByOrder>('/api/v2/userWare/cancelYourselfCard'),

  // Back to auction
  /** `toUserID`: the broker, if one is wanted. */
  wareToReAuction: post<{ authenticNumber: number[]; toUserID?: number }>('/api/v2/userWare/wareToReAuction'),
  wareReAuctionList: post<{ pageNumber: number; pageSize: number; orderStatus?: number }, { list?: ReAuctionOrder[] | null }>(
    '/api/v2/userWare/wareReAuctionList',
  ),
  wareReAuctionDetail: get<{ orderNo: string; pageNumber: number; pageSize: number }, ReAuctionOrderDetail>(
    '/api/v2/userWare/wareReAuctionDetail',
  ),
  /** Accepts the quotes of these cards. */
  wareReAuctionSubmit: post<{ authenticNumber: number[]; orderNo: string }>('/api/v2/userWare/wareReAuctionSubmit'),
  removeReAuction: del<ByOrder>('/api/v2/userWare/removeReAuction/:orderNo', {
    from: ({ orderNo }) => ({ params: { orderNo }, data: { orderNo } }),
  }),
}

const quotation = {
  // The owner's side
  /** `type`: 1 for cards in the transfer warehouse, 0 for others. `needFlag`: the deposit for offers has to be paid first. */
  checkNeedPayOfferMargin: get<{ type: 0 | 1 }, { needFlag?: boolean }>('/api/v3/bidorder/checkNeedPayOfferMargin', quiet),
  /** Answers the new cabinet id as the first of a list. */
  toPutCards: post<QuoteCardBody, number[]>('/api/v3/bidorder/card', { showMask: true }),
  toUpdateCards: put<Current<QuoteCardBody & { cabinetId: number }>, number[]>('/api/v3/bidorder/card', { showMask: true }),
  /** Turns a card of the cabinet into one for offers. */
  switchQuoteCard: post<Current<QuoteCardBody & { cabinetId: number }>, number[]>('/api/v3/bidorder/card/fromNormal', { showMask: true }),
  /** Lists the card. Never shows the loading indicator. */
  toQuotedCards: post<QuoteListingBody>('/api/v3/bidorder/chgOnListing'),
  removeQuoteItem: del<number, unknown, void>('/api/v3/bidorder/lightingOffer/:offerId', byOfferId),

  // Both sides
  searchQuoteBidorderItem: post<OfferSearchBody, { item?: OfferListing[] | null; total?: number }>('/search/searchOfferItem', {
    ...quiet,
    complete: ({ item }) => numbers<OfferListing>('orderStatus', 'bidCnt')(item),
  }),
  getQuoteCardDetail: get<number, OfferListing, void>('/api/v3/bidorder/cardDetail/:offerId', {
    ...byOfferId,
    complete: numbers('orderStatus', 'bidCnt', 'offerType'),
  }),
  /** The latest first. */
  getQuoteBidHist: post<OfferBidQuery, OfferBid[]>('/api/v3/bidorder/bidHist', quiet),
  queryOwnerEbayOffer: get<{ offerId: number; pageNumber: number; pageSize: number }, { data?: EbayOfferBid[] | null; total?: number }>(
    '/api/v3/bidorder/queryOwnerEbayOffer',
    quiet,
  ),
  queryEbayAndOwnerSessionOffer: get<{ auctionOfferId: number; auctionOfferDetailId: number }, { data?: EbayNegotiationEntry[] | null }>(
    '/api/v3/bidorder/queryEbayAndOwnerSessionOffer',
  ),
  /** Offers, answers with another price, or refuses. `orderNo`: that closed the deal. */
  quoteBid: post<QuoteBidBody, { orderNo?: string }>('/api/v3/bidorder/postBid'),
  quoteAgree: post<QuoteAgreeBody, { orderNo?: string }>('/api/v3/bidorder/agreeBid'),
  prePayQuoteItem: post<{ offerId: number }, OrderPreview>('/api/v3/bidorder/preSubmit', ofPreview),
  /** Buys at the listed price. */
  payQuoteItem: post<{ /** The `offerId`. */ auctionOfferID: number }, ByOrder>('/api/v3/bidorder/onFixBuyOfferItem'),
  /** Offers that the user has received. */
  myGetQuoteList: post<MyOfferQuery, { items?: MyOfferItem[] | null }>('/api/v3/bidorder/mySelfOfferIn', ofOwnOffers),
  /** Offers that the user has made. */
  mySendQuoteList: post<MyOfferQuery, { items?: MyOfferItem[] | null }>('/api/v3/bidorder/mySelfOfferOut', ofOwnOffers),

  // Cards that take offers within a range, an older kind of listing
  chgOnListing: put<OfferRangeBody>('/api/v2/bidorder/chgOnListing', { timeout: 20_000 }),
  postQuoteBid: post<RangeBidBody>('/api/v2/bidorder/postBid'),
  /** Makes the order of an accepted offer. `rmbPriceFen`: that offer. */
  submitQuoteOrder: post<{ cabinetId: number; negociationId: number; rmbPriceFen: number; sellerId: number }, ByOrder>(
    '/api/v2/order/submitBidorder',
  ),
}

export const orderApi = { ...planned, ...payment, ...orders, ...chat, ...groups, ...warehouse, ...quotation }
