import { asNumber, asRecord } from '@/platform/records'

/** Value of `certifyStatus` for a verified identity. */
export const verified = 2

/** False and 0 mean no, anything else yes. The backend sends both types. */
export type Flag = boolean | number

/** The signed-in account. The device stores it as JSON text under `userInfo`. */
export interface StoredUserInfo {
  userId: number
  nickName?: string
  /** Object key or URL. */
  avatarOss?: string
  introduceSign?: string
  /** The phone number for signing in. */
  loginName?: string
  /** `verified` once the user's identity is verified. */
  certifyStatus?: number
  /** Number of the bound bank card; empty when there is none. */
  accountNo?: string
  bankName?: string
  /** "DEBIT" for a savings card; any other value means a credit card. */
  bankAccountType?: string
  isSettingGiftPwd?: boolean
  jerseyVflag?: Flag
}

/** The badges of a user or group in the chat service. The fields are explained in `ListedPerson`. */
export const badgeFields = { agentLevel: asNumber, shopVflag: asNumber, blueVflag: asNumber }
export const asBadges = asRecord(badgeFields)

/** A user's name, avatar and badges. */
export interface ListedPerson {
  nickName?: string
  /** Object key or URL. */
  avatarOss?: string
  /** 1 to 5 = a broker's level; 0 or absent = not a broker. */
  agentLevel?: number
  /** Verified card shop, shown as a yellow V. */
  shopVflag?: Flag
  /** Blue V, shown only without `shopVflag`. */
  blueVflag?: Flag
}

/** A user's public profile. Some fields are present only in the signed-in user's own profile. */
export interface UserProfile extends ListedPerson {
  /** Added by the request client when the reply has a `nickName`. */
  userId?: number
  /** Absent when the account no longer exists. */
  nickName?: string
  introduceSign?: string
  /** Contains the carrier's name: use `stripCarrierName` before showing it. */
  ipRegion?: string
  /** Credit score. */
  credit?: number
  /** Number of users that this user follows. */
  following?: number
  /** Number of followers. */
  follows?: number
  /** The signed-in user follows this user. */
  isFollow?: boolean
  /** 2 = broker, regardless of `agentLevel`. */
  roleTag?: number
  /** Verified seller of jerseys and memorabilia. */
  jerseyVflag?: Flag
  /** Own profile: `verified` once the user's identity is verified. */
  certifyStatus?: number
  /** Own profile: 1 = the broker's commission is locked until the broker submits an invoice. */
  lockAgentProfit?: number | string
  /** Own profile: absent until the user signs the entrustment contract. */
  actorOpenId?: string
  /** Own profile. */
  isSignOfferContract?: Flag
  /** Only for a card shop. */
  cardSocietyInfo?: CardShopInfo
  /** Only for a broker. */
  warehouse?: UserWarehouse
}

export interface CardShopInfo {
  shopName?: string
  provinceName?: string
  cityName?: string
  regionName?: string
  detailAddress?: string
  shopOpenTime?: string
  shopCloseTime?: string
  shopPhoneNumber?: string
  /** Business categories, comma-separated. */
  shopProject?: string
  /** Other services, comma-separated. */
  shopService?: string
}

/** A broker's warehouse. Defaults for absent fields: -1, "Tessaro仓库" and 1. */
export interface UserWarehouse {
  warehouseId?: number
  warehouseName?: string
  /** 1 = cards may also stay in the warehouse. */
  defaultFlag?: number
}

/** Changes exactly one field per request. */
export interface ProfileUpdate {
  /** `avatar_oss`: object key. */
  userParam: { avatar_oss: string } | { nick_name: string } | { introduce_sign: string }
}

export interface FollowToggle {
  followingUserID: number
}

/** State after following or unfollowing. */
export interface FollowState {
  isFollow: boolean
  /** The other user's number of followers. */
  follows: number
}

/** The backend accepts the page number in either field. */
export interface FollowQuery {
  pageNumber?: number
  page?: number
  pageSize: number
}

export interface FollowEntry extends ListedPerson {
  userId: number
  followsCount?: number
  cabinetCount?: number
  /** In the list of followed users: this user follows back. In the list of followers: the signed-in user follows back. */
  isFollow?: boolean
  /** Set by the client after the signed-in user stops following. */
  cancel?: boolean
}

export interface FavouriteContacts {
  userFavoriteUserListInfo?: { userId: number }[]
}

/** One impression given by one trade partner. Names can repeat in a list. */
export interface ImpressionEntry {
  impressionName: string
}

export interface EvaluationQuery {
  userID: number
  pageNumber: number
  pageSize: number
  /** 1 good, 0 bad; absent: all. */
  isFiveStar?: 0 | 1
}

export interface UserEvaluation {
  /** The author's name. */
  nickName?: string
  /** 0 = bad. */
  voteStar?: number
  voteInfo?: string
}

export interface UserEvaluationList {
  total: number
  goodEvaluateCount: number
  badEvaluateCount: number
  orderVoteEvaluateInfoList?: UserEvaluation[]
}

/** A message that is sent automatically in chats. */
export interface WelcomeWord {
  /** 0 welcome message, 1 automatic reply. */
  chatType: 0 | 1
  /** At most 140 characters. */
  chatContent: string
}

export interface WelcomeWordUpdate {
  wordContent: string
  wordType: WelcomeWord['chatType']
}

export interface CertifyStart {
  realName: string
  idCard: string
  /** Device data from the face verification. */
  metaInfo: string
}

export interface CertifyResult {
  /** `verified` on success. */
  code?: number
}

export interface ShareLog {
  /** JSON text of the shared item. */
  shareExtern?: string
  /** Such as "poster", "calendar", "tradeDetail". */
  shareType: string
}
