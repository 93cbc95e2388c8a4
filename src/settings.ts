// Settings of a deployment, from environment variables of the build (`VITE_API_BASE=https://… vite build --mode users`). The
// defaults use the sandbox.
const env: Record<string, string | undefined> = import.meta.env ?? {}

/** True when the app uses the sandbox. Then dialogs that simulate a phone's services may be shown. */
export const sandbox = typeof __SANDBOX__ === 'undefined' ? true : __SANDBOX__

const origin = typeof location === 'undefined' ? '' : location.origin

/** Variables that a production build must set, with their defaults for the sandbox. */
export const sandboxDefaults = {
  VITE_API_BASE: origin,
  VITE_SITE_BASE: origin,
  VITE_OSS_BASE: `${origin}/oss`,
  VITE_CARD_PRICE_BASE: `${origin}/oss`,
  VITE_IMAGE_SEARCH_URL: `${origin}/image-search`,
  VITE_CHAT_FILES: `${origin}/chat/files`,
  VITE_ICP_NUMBER: '沪ICP备00000000号-1A',
  VITE_APP_STORE_ID: '0',
}

/** Removes trailing slashes, because the paths appended to these URLs begin with one. */
const requiredSetting = (name: keyof typeof sandboxDefaults) => (env[name] || sandboxDefaults[name]).replace(/\/+$/, '')

const apiBase = requiredSetting('VITE_API_BASE')
/** Default for the sockets. They send the sign-in token, which only the backend may receive. */
const socketBase = apiBase.replace(/^http/, 'ws')
/** Default for ids of external services. A production build without an id has none. */
const sandboxId = sandbox ? 'sandbox' : ''

export const settings = {
  /** Origin of the backend. */
  apiBase,
  /** Live auction prices. The connection sends the sign-in token, so it must be `wss` in production. */
  priceSocket: env.VITE_PRICE_SOCKET ?? `${socketBase}/socket/price`,
  chatSocket: env.VITE_CHAT_SOCKET ?? `${socketBase}/socket/chat`,
  /** The chat service's file store. Chats show files from other servers as links. */
  chatFiles: requiredSetting('VITE_CHAT_FILES'),
  /** The app's ids at the chat service and at customer service. */
  chatAppKey: env.VITE_CHAT_APP_KEY ?? sandboxId,
  serviceAppKey: env.VITE_SERVICE_APP_KEY ?? sandboxId,
  /** Receives usage reports of the chat kit as JSON. Empty: no reports. */
  kitReports: env.VITE_KIT_REPORTS ?? '',
  /** JSON with the app's credentials for the phone makers' push services, for native shells. */
  pushCertificates: env.VITE_PUSH_CERTIFICATES ?? '{}',
  /** The public web site with agreements, rules, share pages and the 3D viewer. */
  siteBase: requiredSetting('VITE_SITE_BASE'),
  imageSearchUrl: requiredSetting('VITE_IMAGE_SEARCH_URL'),
  /** Name of the company that provides past card prices. */
  priceSource: env.VITE_PRICE_SOURCE ?? 'Tessaro',
  /** Receives error reports as JSON. Empty: no reports. */
  errorService: env.VITE_ERROR_SERVICE ?? '',
  /** Public register in which `caseNumber` can be looked up. */
  icpSite: env.VITE_ICP_SITE ?? 'https://beian.miit.gov.cn/',
  /** The app's id at WeChat's open platform. */
  wechatAppId: env.VITE_WECHAT_APP_ID ?? sandboxId,
  /** The company's id at WeChat Work, for customer service. */
  wechatCorporation: env.VITE_WECHAT_CORPORATION ?? sandboxId,
  /** Default mini program for WeChat payments, when the backend names none. */
  payMiniProgram: env.VITE_PAY_MINI_PROGRAM ?? sandboxId,
  /** The page that a bank opens after a payment. It leads back to the app's payment page, which asks for the result. */
  payResultPage: env.VITE_PAY_RESULT_PAGE ?? `${origin}/static/pay-result.html`,
}

const agreement = `${settings.siteBase}/static/index.html`

/** Fixed URLs. `oss` and `ossCardPrice` have no trailing slash. */
export const appConfig = {
  /** URL and picture for invitations to the app. */
  homeUrl: `${settings.siteBase}/`,
  logoUrl: env.VITE_LOGO_URL ?? `${origin}/icon-192.png`,
  tradeUrl: `${agreement}#/transactionAgreement`,
  idVertifyUrl: `${agreement}#/verified`,
  delayedAuctionUrl: `${settings.siteBase}/delayedAuction.html`,
  redPacketUrl: `${settings.siteBase}/redPacketUrl.html`,
  /** The web page for a shared poster of auctioned cards. */
  auctionCardsShareUrl: `${settings.siteBase}/static/auctionCardsShare/index.html`,
  /** URL of an eBay listing. The item's id is appended. */
  ebayItemUrl: env.VITE_EBAY_ITEM_URL ?? 'https://www.ebay.com/itm/',
  appStoreUrl: `https://apps.apple.com/app/id${requiredSetting('VITE_APP_STORE_ID')}`,
  auctiontUrl: `${settings.siteBase}/auctionAgreement.html`,
  /** Rules for users who accept offers for their cards. */
  quotationUrl: `${settings.siteBase}/offer_protocol/index.html`,
  /** Rules for users who make offers. */
  quotationAgreement: `${settings.siteBase}/quotationAgreement.html`,
  /** Customer service. `wxCustomerUrl` of the remote configuration overrides this URL. */
  caUrl: env.VITE_CUSTOMER_SERVICE_URL ?? (sandbox ? `${origin}/ca/sandbox` : ''),
  /** The app's ICP record number. */
  caseNumber: requiredSetting('VITE_ICP_NUMBER'),
  /** The 3D viewer. The URL of a card's model follows after "?config=". */
  imgModelUrl: `${settings.siteBase}/3dModel/index.html`,
  /** Shows the certificate of an authenticated card. Its number follows after a slash. */
  certificateUrl: `${settings.siteBase}/certificate`,
  /** The object store of uploads and of the app's own pictures. */
  oss: requiredSetting('VITE_OSS_BASE'),
  /** The store of the catalogue's card pictures. */
  ossCardPrice: requiredSetting('VITE_CARD_PRICE_BASE'),
}
