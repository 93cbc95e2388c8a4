import { defineStore } from 'pinia'
import { removeStorage } from '@/platform/storage'
import type { Sport } from '@/serve/cabinet'
import type { AppKVConfig } from '@/serve/config'
import type { IMTokenInfo, PersonalSettings, PreferenceTag, StoredUserInfo, WelcomeWord } from '@/serve/user'
import type { AliPayAccount } from '@/serve/wallet'
import { accountKey } from '@/utils/account'
import { restoreCalibration } from '@/utils/clock'
import { globalData, type AdDisplayRecord, type PopViewKey } from '@/utils/globalData'
import { readConfiguration } from './configuration'
import './persist'

type Id = number | string

export interface GiftRecipient {
  userId: Id
  /** The chat account, equal to the user's id. */
  to?: Id
  nickName?: string
  /** Object key or URL. */
  avatarOss?: string
}

export type { AdDisplayRecord, PopViewKey }

const mostRecentRecipients = 20

/** "2026-12-20", in the phone's time zone. Doesn't use dayjs, which is too large for the first page. */
const today = () => new Date().toLocaleDateString('sv-SE')

const createState = () => ({
  /** The last user's id, kept after sign-out. Use `currentUserId()` for the signed-in user. */
  userId: 0,
  /** JSON text of `StoredUserInfo`. */
  userInfo: null as string | null,
  userConfig: {} as Partial<StoredUserInfo>,
  /** Tokens for the chat service, by chat account. */
  IMToken: {} as Record<string, string>,
  /** By `chatType`. */
  IMWelComeInfo: {} as Record<Id, WelcomeWord>,
  /** True when the home feed must reload the next time it is shown. */
  reloadStatus: false,
  /** Filled by `loadSports()`. Names have the form "篮球/Basketball". */
  sportArray: [] as Sport[],
  aliPayAccounts: [] as AliPayAccount[],
  exchangeRateLive: 0,
  /** Server clock minus device clock as last measured, in ms. */
  serverOffset: 0,

  /** By user id, then by auction id: ids of calendar entries. */
  alarmIds: {} as Record<Id, Record<Id, Id>>,
  /** By user id: auctions for which the app has already offered a reminder. */
  showAlarmTip: {} as Record<Id, Id[]>,
  /** By user id, newest first. */
  recentGiftCardsUsers: {} as Record<Id, GiftRecipient[]>,
  /** Recipients' phone numbers by "<giver's id>-<recipient's id>". */
  giftUserWithPhone: {} as Record<string, string>,

  /** By day ("YYYY-MM-DD"): auctions whose price estimate the user has read. */
  readAIPriceDaily: {} as Record<string, Id[]>,
  /** The daily limit that the user was last told about. */
  readAIPriceCountDailyTip: 0,

  showTradeGuideView: true,
  isAutoAlarmToAuction: false,
  hasReAuctioned: false,
  hasAgreeQuote: false,
  hasShowSearchTip: { 0: false, 1: false, 2: false } as Record<number, boolean>,
  defaultPushTime: '09:00',
  /** Adverts already shown, by page and picture. */
  swiperImgUrlsWithPath: { tabHome: {}, tabGroup: {}, tabP2P: {}, tabMy: {}, marginWallet: {}, wallet: {} } as Record<
    PopViewKey,
    Record<string, AdDisplayRecord>
  >,
  /** Ids of hidden brokers, comma-separated. */
  blackAgentIds: '',
  auctionTags: [] as PreferenceTag[],
  userAuctionConfig: null as PersonalSettings | null,
  /** null until tested. */
  canUseModel: null as boolean | null,
  /** Number of spaces before a title, to make room for its badge. */
  spaceCount: { spaceCountImg: 10, spaceCountImgDelay: 20 },

  /** The remote configuration as received. Most of its settings also have fields of their own. */
  appKVConfig: {} as AppKVConfig,
  ...readConfiguration({}),
  isEnableSendVideo: true,
  isOldCheckList: false,
  isShowOtherAuctionType: '0, 1',
})

/** Copies settings to `globalData`, because `src/utils` may not import stores. */
function shareConfiguration({ exchangeRate, isShowOtherAuctionType }: { exchangeRate: number; isShowOtherAuctionType: string }) {
  Object.assign(globalData, { exchangeRate, isShowOtherAuctionType })
}

/** The account, the remote configuration and the user's settings on this device. */
export const useUserStore = defineStore('user', {
  state: createState,
  persist({ exchangeRate, isShowOtherAuctionType, serverOffset }) {
    // Used until the next measurement, because the first lists load earlier.
    globalData.serverTimeOffset = serverOffset
    shareConfiguration({ exchangeRate, isShowOtherAuctionType })
    restoreCalibration()
  },
  actions: {
    updateUserId(id: number) {
      this.userId = id
    },
    updateUserInfo(info: string | null) {
      this.userInfo = info
    },
    setUserConfig(config: Partial<StoredUserInfo>) {
      this.userConfig = config
    },
    setIMToken({ accid, token }: IMTokenInfo) {
      if (accid) this.IMToken[accid] = token
    },
    setIMWelComeInfo(chatType: WelcomeWord['chatType'] | '', word?: WelcomeWord) {
      if (chatType !== '' && word && Object.keys(word).length > 0) this.IMWelComeInfo[chatType] = word
    },
    updateReloadStatus(isNeeded: boolean) {
      this.reloadStatus = isNeeded
    },
    setSportArray(sports: Sport[]) {
      this.sportArray = sports
    },
    setAliPayAccounts(accounts: AliPayAccount[]) {
      this.aliPayAccounts = accounts
    },
    setExchangeRateLive(rate: number) {
      this.exchangeRateLive = rate
    },
    setServerOffset(offset: number) {
      this.serverOffset = offset
    },

    setAlarmIds(auctionItemId: Id, eventId: Id) {
      this.alarmIds[accountKey()] = { ...this.alarmIds[accountKey()], [auctionItemId]: eventId }
    },
    delAlarmIds(auctionItemId: Id) {
      delete this.alarmIds[accountKey()]?.[auctionItemId]
    },
    setShowAlarmTip(auctionItemId: Id) {
      const asked = (this.showAlarmTip[accountKey()] ??= [])
      if (!asked.includes(auctionItemId)) asked.push(auctionItemId)
    },
    /** Adds the recipient at the front. A recipient who is already in the list is updated in place. */
    setRecentGiftCardsUsers(recipient: GiftRecipient) {
      const known = this.recentGiftCardsUsers[accountKey()] ?? []
      const isSame = ({ userId }: GiftRecipient) => String(userId) === String(recipient.userId)
      const recipients = known.some(isSame) ? known.map((other) => (isSame(other) ? recipient : other)) : [recipient, ...known]
      this.recentGiftCardsUsers[accountKey()] = recipients.slice(0, mostRecentRecipients)
    },
    setGiftUserWithPhone(key: string, phone: string) {
      if (key) this.giftUserWithPhone[key] = phone
    },
    setReadAIPriceDaily(auctionItemId: Id) {
      if (!auctionItemId) return
      const read = (this.readAIPriceDaily[today()] ??= [])
      if (!read.includes(auctionItemId)) read.push(auctionItemId)
    },
    setReadAIPriceCountDailyTip(limit: number) {
      this.readAIPriceCountDailyTip = limit
    },

    setShowView(name: string, isShown: boolean) {
      if (name === 'showTradeGuideView') this.showTradeGuideView = isShown
    },
    setIsAutoAlarmToAuction(isOn: boolean) {
      this.isAutoAlarmToAuction = isOn
    },
    setHasReAuctioned(isSeen: boolean) {
      this.hasReAuctioned = isSeen
    },
    setAgreeQuote(isAgreed: boolean) {
      this.hasAgreeQuote = isAgreed
    },
    setShowSearchTip(index: number) {
      this.hasShowSearchTip[index] = true
    },
    setDefaultPushTime(time: string) {
      this.defaultPushTime = time
    },
    setSwiperImgUrlsWithPath(key: PopViewKey, pathname: string, record: AdDisplayRecord) {
      this.swiperImgUrlsWithPath[key][pathname] = record
    },
    setBlackAgentIds(ids: string) {
      this.blackAgentIds = ids
    },
    setAuctionTags(tags: PreferenceTag[]) {
      this.auctionTags = tags
    },
    setUserAuctionConfig(config: PersonalSettings | null) {
      this.userAuctionConfig = config
    },
    setCanUseModel(canUse: boolean) {
      this.canUseModel = canUse
    },
    setSpaceCount({ spaceCountImg, spaceCountImgDelay }: { spaceCountImg?: number; spaceCountImgDelay?: number }) {
      if (spaceCountImg) this.spaceCount.spaceCountImg = spaceCountImg
      if (spaceCountImgDelay) this.spaceCount.spaceCountImgDelay = spaceCountImgDelay
    },

    /** Keys missing from the record return to their defaults. */
    setAppKVConfig(config: AppKVConfig) {
      this.appKVConfig = config
      Object.assign(this, readConfiguration(config))
      this.isEnableSendVideo = false
      if (!this.isShowAutoAlarmToAuction) this.isAutoAlarmToAuction = false
      if (!this.isCanSetSeverTime) {
        removeStorage('getServerTimeStatus')
        restoreCalibration()
      }
      shareConfiguration(this)
    },
  },
})
