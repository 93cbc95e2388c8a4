import { asNumber, asRecord } from '@/platform/records'

/** Of an identity. */
export const verified = 2

/** Set when not 0 or false; the backend sends both forms. */
export type Flag = boolean | number

/** The signed-in account, as the device keeps it (JSON text under `userInfo`). */
export interface StoredUserInfo {
  userId: number
  nickName?: string
  /** Object key or address. */
  avatarOss?: string
  introduceSign?: string
  /** The phone number the user signs in with. */
  loginName?: string
  /** `verified`, once the person's identity is. */
  certifyStatus?: number
  /** Number of the bound bank card; empty while no card is bound. */
  accountNo?: string
  bankName?: string
  /** "DEBIT" a savings card, anything else a credit card. */
  bankAccountType?: string
  /** A password for gifts from the warehouse has been set. */
  isSettingGiftPwd?: boolean
  jerseyVflag?: Flag
}

/** The marks of a person or a group, as chats know them: the fields are those of `ListedPerson`. */
export const markFields = { agentLevel: asNumber, shopVflag: asNumber, blueVflag: asNumber }
export const asMarks = asRecord(markFields)

/** A person, as shown beside what is theirs. */
export interface ListedPerson {
  nickName?: string
  /** Object key or address. */
  avatarOss?: string
  /** 1 to 5 = broker of that level; 0 or absent = no broker. */
  agentLevel?: number
  /** Verified card shop: yellow V. */
  shopVflag?: Flag
  /** Blue V, shown only without `shopVflag`. */
  blueVflag?: Flag
}

/** What everybody sees of a user; some fields come only in the user's own profile. */
export interface UserProfile extends ListedPerson {
  /** Filled in by the request client when the reply has a `nickName`. */
  userId?: number
  /** Absent: the account no longer exists. */
  nickName?: string
  introduceSign?: string
  /** With the carrier's name in it; `stripCarrierName` before it is shown. */
  ipRegion?: string
  /** Credit score. */
  credit?: number
  /** How many users this user follows. */
  following?: number
  /** How many users follow this user. */
  follows?: number
  /** The signed-in user follows this user. */
  isFollow?: boolean
  /** 2 = broker, whatever `agentLevel` says. */
  roleTag?: number
  /** Verified seller of jerseys and memorabilia. */
  jerseyVflag?: Flag
  /** Own profile: `verified`, once the person's identity is. */
  certifyStatus?: number
  /** Own profile: 1 = the broker's proceeds are locked until invoiced. */
  lockAgentProfit?: number | string
  /** Own profile: absent while the entrustment contract is not signed. */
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
  /** Business categories, joined by commas. */
  shopProject?: string
  /** Other services, joined by commas. */
  shopService?: string
}

/** A broker's warehouse. Absent fields mean -1, "Tessaro仓库" and 1. */
export interface UserWarehouse {
  warehouseId?: number
  warehouseName?: string
  /** 1 = cards may also stay in the warehouse. */
  defaultFlag?: number
}

/** Exactly one field a request. */
export interface ProfileUpdate {
  userParam: { /** Object key. */ avatar_oss: string } | { nick_name: string } | { introduce_sign: string }
}

export interface FollowToggle {
  followingUserID: number
}

/** After the switch. */
export interface FollowState {
  isFollow: boolean
  /** The other user's number of fans. */
  follows: number
}

/** The lists take the page under either name. */
export interface FollowQuery {
  pageNumber?: number
  page?: number
  pageSize: number
}

export interface FollowEntry extends ListedPerson {
  userId: number
  followsCount?: number
  cabinetCount?: number
  /** Among those the user follows: it is mutual. Among the fans: the user follows back. */
  isFollow?: boolean
  /** Set by the client: the user has just stopped following. */
  cancel?: boolean
}

export interface FavouriteContacts {
  userFavoriteUserListInfo?: { userId: number }[]
}

/** One entry for each counterpart who gave it, so names repeat. */
export interface ImpressionEntry {
  impressionName: string
}

export interface EvaluationQuery {
  userID: number
  pageNumber: number
  pageSize: number
  /** 1 good, 0 bad, absent all. */
  isFiveStar?: 0 | 1
}

export interface UserEvaluation {
  /** Who wrote it. */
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

/** A greeting that the chat sends by itself. */
export interface WelcomeWord {
  /** 0 welcome word, 1 automatic reply. */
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
  /** What the phone's face verification says about the device. */
  metaInfo: string
}

export interface CertifyResult {
  /** `verified`, or anything else. */
  code?: number
}

export interface ShareLog {
  /** JSON text of the shared item. */
  shareExtern?: string
  /** Such as "poster", "calendar", "tradeDetail". */
  shareType: string
}
