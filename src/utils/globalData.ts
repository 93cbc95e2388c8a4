import { shallowReactive } from 'vue'

/** Places in the app where adverts pop up. */
export type PopViewKey = 'tabHome' | 'tabGroup' | 'tabP2P' | 'tabMy' | 'marginWallet' | 'wallet'

export interface AdDisplayRecord {
  /** How often it was shown. */
  popFrequency?: number
  /** Day of the last time, such as "Sun Dec 20 2026". */
  lastPopDate?: string
}

/** An advert that waits for the page of its place. */
export interface PopViewAd {
  route: PopViewKey
  /** Address of the picture; tells adverts apart. */
  pathname: string
  /** For `runEventUrl`. */
  adEvent: string
  /** How often it may show. */
  mode: number
  /** How it was shown so far. */
  type: AdDisplayRecord
}

/** What the whole app shares for one run. */
export const globalData = shallowReactive({
  /** Server clock minus device clock, in ms. Read it through `serverNow()`. */
  serverTimeOffset: 0,
  /** Clock calibration is on. */
  isGetServerTime: false,
  /** Of the message list on screen: it stands still, and what will say so after its last movement. */
  msgListScroll: { timeoutId: undefined as ReturnType<typeof setTimeout> | undefined, end: true },
  /** Adverts that wait for the page of their place. */
  showPopView: { tabHome: [], tabGroup: [], tabP2P: [], tabMy: [], marginWallet: [], wallet: [] } as Record<PopViewKey, PopViewAd[]>,
  /** The user just opened a chat with unread messages. */
  $ISClickSESSION: false,
  /** Yuan for one US dollar where a price brings no rate of its own; the remote configuration sets it. */
  exchangeRate: 7.25,
  /** Auction types on offer, joined by commas; the remote configuration sets them. */
  isShowOtherAuctionType: '0, 1',
})
