import { shallowReactive } from 'vue'

/** Pages that can show a pop-up advert. */
export type PopViewKey = 'tabHome' | 'tabGroup' | 'tabP2P' | 'tabMy' | 'marginWallet' | 'wallet'

export interface AdDisplayRecord {
  /** How often the advert was shown. */
  popFrequency?: number
  /** The day it was last shown, such as "Sun Dec 20 2026". */
  lastPopDate?: string
}

/** An advert to be shown when its page opens. */
export interface PopViewAd {
  route: PopViewKey
  /** URL of the picture. Identifies the advert. */
  pathname: string
  /** The target that a tap opens, for `runEventUrl`. */
  adEvent: string
  /** A `PopMode`. */
  mode: number
  /** Earlier displays of this advert. */
  type: AdDisplayRecord
}

/** State shared by the whole app. Lost when the app closes. */
export const globalData = shallowReactive({
  /** Server clock minus device clock, in ms. Read it through `serverNow()`. */
  serverTimeOffset: 0,
  /** True when clock calibration is on. */
  isGetServerTime: false,
  /** Scroll state of the visible message list. `end`: not scrolling. `timeoutId`: the timer that detects the end of a scroll. */
  msgListScroll: { timeoutId: undefined as ReturnType<typeof setTimeout> | undefined, end: true },
  /** Adverts to be shown, by page. */
  showPopView: { tabHome: [], tabGroup: [], tabP2P: [], tabMy: [], marginWallet: [], wallet: [] } as Record<PopViewKey, PopViewAd[]>,
  /** True when the user has just opened a chat with unread messages. */
  $ISClickSESSION: false,
  /** Yuan per US dollar, for prices without a rate of their own. Set by the remote configuration. */
  exchangeRate: 7.25,
  /** Auction types that the app shows, comma-separated. Set by the remote configuration. */
  isShowOtherAuctionType: '0, 1',
})
