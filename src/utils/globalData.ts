import { shallowReactive } from 'vue'

/** What the whole app shares for one run. */
export const globalData = shallowReactive({
  /** Server clock minus device clock, in ms. Read it through `serverNow()`. */
  serverTimeOffset: 0,
  /** Clock calibration is on. */
  isGetServerTime: false,
  /** Of the message list on screen: it stands still, and what will say so after its last movement. */
  msgListScroll: { timeoutId: undefined as ReturnType<typeof setTimeout> | undefined, end: true },
  /** The user just opened a chat with unread messages. */
  $ISClickSESSION: false,
  /** Yuan for one US dollar where a price brings no rate of its own; the remote configuration sets it. */
  exchangeRate: 7.25,
  /** Auction types on offer, joined by commas; the remote configuration sets them. */
  isShowOtherAuctionType: '0, 1',
})
