// What differs between deployments. Values come from the build's environment
// (`VITE_API_BASE=https://… vite build --mode users`); the defaults point at the sandbox.
const env: Record<string, string | undefined> = import.meta.env ?? {}

/** The sandbox is behind the app: sheets that play a phone's services may show. */
export const sandbox = typeof __SANDBOX__ === 'undefined' ? true : __SANDBOX__

const origin = typeof location === 'undefined' ? '' : location.origin

/** What a build for users must name. Everywhere else the sandbox stands in, at the app's own address. */
export const standIns = {
  VITE_API_BASE: origin,
  VITE_SITE_BASE: origin,
  VITE_OSS_BASE: `${origin}/oss`,
  VITE_CARD_PRICE_BASE: `${origin}/oss`,
  VITE_IMAGE_SEARCH_URL: `${origin}/image-search`,
  VITE_CHAT_FILES: `${origin}/chat/files`,
  VITE_ICP_NUMBER: '沪ICP备00000000号-1A',
  VITE_APP_STORE_ID: '0',
}

/** An address may be written with a slash at its end; what builds upon it brings its own. */
const named = (name: keyof typeof standIns) => (env[name] || standIns[name]).replace(/\/+$/, '')

const apiBase = named('VITE_API_BASE')
/** Sockets carry the sign-in token: without an address of their own they belong to the backend. */
const socketBase = apiBase.replace(/^http/, 'ws')
/** What the sandbox takes for an id; a deployment that names none has none. */
const sandboxId = sandbox ? 'sandbox' : ''

export const settings = {
  /** Origin of the backend. */
  apiBase,
  /** Live auction prices; carries the sign-in token, so it is `wss` wherever the app itself is served safely. */
  priceSocket: env.VITE_PRICE_SOCKET ?? `${socketBase}/socket/price`,
  chatSocket: env.VITE_CHAT_SOCKET ?? `${socketBase}/socket/chat`,
  /** Where the chat service keeps the files of its messages. A chat shows those from elsewhere as links. */
  chatFiles: named('VITE_CHAT_FILES'),
  /** The app at the chat service, and at customer service. */
  chatAppKey: env.VITE_CHAT_APP_KEY ?? sandboxId,
  serviceAppKey: env.VITE_SERVICE_APP_KEY ?? sandboxId,
  /** Takes reports of the chat kit's use as JSON; none is sent without it. */
  kitReports: env.VITE_KIT_REPORTS ?? '',
  /** The app at the phone makers' push services, as JSON: for a shell whose chat client sends pushes. */
  pushCertificates: env.VITE_PUSH_CERTIFICATES ?? '{}',
  /** The product's public web site: agreements, rules, share pages, the 3D viewer. */
  siteBase: named('VITE_SITE_BASE'),
  imageSearchUrl: named('VITE_IMAGE_SEARCH_URL'),
  /** The company that knows what cards were sold for. */
  priceSource: env.VITE_PRICE_SOURCE ?? 'Tessaro',
  /** Takes the app's error reports as JSON; none is sent without it. */
  errorService: env.VITE_ERROR_SERVICE ?? '',
  /** Where anybody can look up `caseNumber`. */
  icpSite: env.VITE_ICP_SITE ?? 'https://beian.miit.gov.cn/',
  /** The app's id at WeChat's open platform. */
  wechatAppId: env.VITE_WECHAT_APP_ID ?? sandboxId,
  /** The company at WeChat Work whose people serve customers. */
  wechatCorporation: env.VITE_WECHAT_CORPORATION ?? sandboxId,
  /** The mini program in which WeChat payments go on when the backend names none. */
  payMiniProgram: env.VITE_PAY_MINI_PROGRAM ?? sandboxId,
  /** Where a bank's cashier leads after a payment. The app brings a page for this, which leads back to where the payment is looked up. */
  payResultPage: env.VITE_PAY_RESULT_PAGE ?? `${origin}/static/pay-result.html`,
}

const agreement = `${settings.siteBase}/static/index.html`

/** Fixed addresses that pages show or build upon; the two stores stand without a trailing slash. */
export const appConfig = {
  /** What users share to invite others, and the picture with it. */
  homeUrl: `${settings.siteBase}/`,
  logoUrl: env.VITE_LOGO_URL ?? `${origin}/icon-192.png`,
  tradeUrl: `${agreement}#/transactionAgreement`,
  idVertifyUrl: `${agreement}#/verified`,
  delayedAuctionUrl: `${settings.siteBase}/delayedAuction.html`,
  redPacketUrl: `${settings.siteBase}/redPacketUrl.html`,
  /** Shows a shared poster of auctioned cards. */
  auctionCardsShareUrl: `${settings.siteBase}/static/auctionCardsShare/index.html`,
  /** What is for sale at eBay; takes an item's id. */
  ebayItemUrl: env.VITE_EBAY_ITEM_URL ?? 'https://www.ebay.com/itm/',
  appStoreUrl: `https://apps.apple.com/app/id${named('VITE_APP_STORE_ID')}`,
  auctiontUrl: `${settings.siteBase}/auctionAgreement.html`,
  /** Rules for who takes offers. */
  quotationUrl: `${settings.siteBase}/offer_protocol/index.html`,
  /** Rules for who makes them. */
  quotationAgreement: `${settings.siteBase}/quotationAgreement.html`,
  /** Customer service, unless the remote configuration names another (`wxCustomerUrl`). */
  caUrl: env.VITE_CUSTOMER_SERVICE_URL ?? (sandbox ? `${origin}/ca/sandbox` : ''),
  /** The app's ICP record number. */
  caseNumber: named('VITE_ICP_NUMBER'),
  /** The 3D viewer; takes the address of a card's model behind "?config=". */
  imgModelUrl: `${settings.siteBase}/3dModel/index.html`,
  /** Says that a card was authenticated; its number follows behind a slash. */
  certificateUrl: `${settings.siteBase}/certificate`,
  /** The object store of uploads and of the app's own pictures. */
  oss: named('VITE_OSS_BASE'),
  /** The store of the catalogue's card pictures. */
  ossCardPrice: named('VITE_CARD_PRICE_BASE'),
}
