import { asListOf, asNumber, asRecord, asText, or, type Read } from '@/platform/records'
import type { Current } from '../operation'
import { asCardFilter } from './card'
import type { DeliveryType, SellType } from './order'
import { markFields } from './user'

export const PlanStatus = {
  open: 0,
  proposed: 1,
  /** It is an order now, and waits for the money: of both, or of one side. */
  paying: 2,
  buyerPaid: 3,
  sellerPaid: 4,
  sold: 5,
  removed: 6,
} as const

/** What two people in a chat have agreed on so far. Amounts in fen. */
export interface NegociationInfo {
  /** 0 or absent: there is no plan. */
  negociationId: number
  /** 0 cards for cards, 2 cards at their prices. */
  sellType: SellType
  /** In an exchange, whose cards were asked for. */
  sellerId: number
  buyerId: number
  /** Cabinet ids, joined by commas. */
  sellerCardIds: string
  buyerCardIds: string
  sellerMargin: number
  buyerMargin: number
  /** What each side pays on top of its cards. */
  sellerPay: number
  buyerPay: number
  diliveryType: DeliveryType
  /** Whose proposal is open; 0: the buyer's. */
  bidUserId: number
  /** A `PlanStatus`. */
  status: number
  lockEndTime?: string
  orderNo?: string
  /** The cards of both sides. */
  cardInfo?: NegociationCard[] | null
}

export interface NegociationCard {
  cabinetId: number
  /** The owner. */
  userId: number
  title?: string
  /** Object keys or addresses, joined by commas. */
  imgs?: string
  /** Yuan. */
  rmbPrice?: number | string
  /** 1 = can't be traded any more. */
  isDeleted?: number
  subType?: number
  authenticNumber?: string | number
}

/** Amounts in whole fen. */
export interface PostNegociationBody {
  /** 0 makes a new plan. */
  negociationId: number
  /** The other side. */
  oppUserId: number
  /** The sender is the plan's seller. */
  isSeller: boolean
  buyerCabinetIds: number[]
  sellerCabinetIds: number[]
  buyerMargin: number
  sellerMargin: number
  buyerPay: number
  sellerPay: number
  diliveryType: DeliveryType
  /** 1 = the cards are bought at their prices. */
  isFixedPrice: number
  /** A note for the other side. */
  notifyToOther?: string
}

export interface ConversationInfo {
  toUserId: number
  /** Pictures of that user's cards: object keys or addresses, joined by commas. */
  cabinetImg?: string
}

export interface PeerInfo {
  /** Video calls to that user are allowed. */
  isCanSendVideo: boolean
  /** The app that the other side uses. */
  appVersion?: string
}

/** A community group in lists. */
export interface CommunityGroup {
  groupId: number
  /** The group in the chat service. */
  tid: number
  name: string
  /** Object key or address. */
  avatar?: string
  intro?: string
  memberCnt?: number
  /** 1 = the signed-in user is a member. */
  joined?: number
  ownerId?: number | string
  /** Names of preferred players, joined by commas. */
  player?: string
}

/** Which cards a group collects, as its record in the chat service keeps it in `serverExt`. The backend adds the group's marks. */
export const asTeamServerExt = asRecord({
  ...markFields,
  /** Ids; these three stand there since the group was founded, and leave when its preferences are changed. */
  sportLabels: asListOf(asText),
  playerLabels: asListOf(asText),
  /** Names. */
  players: asListOf(asText),
  /** What was chosen, by its code, like the next three. */
  rookie: asNumber,
  garded: asNumber,
  auto: asNumber,
  memorabilia: asNumber,
  /** The group's introduction. */
  comment: asText,
  cardData: asCardFilter,
  sportList: asListOf(asRecord({ id: asNumber, name: asText, ename: or(asText, '') }, 'id', 'name')),
  playerList: asListOf(asRecord({ id: asNumber, cname: asText, name: asText })),
})
export type TeamServerExt = Read<typeof asTeamServerExt>

/** -1 either, 0 without, 1 with. */
type Preference = -1 | 0 | 1

export interface CreateGroupBody {
  name: string
  /** Address. */
  avatar: string
  intro: string
  /** "1" = whoever wants to join has to be let in. */
  joinMode: '0' | '1'
  beInviteMode: '1'
  /** JSON text of the group's preferences, as the chat service keeps them. */
  jsonData: string
  /** Ids, joined by commas, like `playerIds`. */
  sportId: string
  playerIds: string
  /** Names, joined by commas. */
  player: string
  /** Rookie. */
  rc: Preference
  /** Signed. */
  auto: Preference
  /** With a piece of a jersey. */
  patch: Preference
  type: 0
}

/** The avatar, the name, or the preferences. */
export type UpdateGroupInfoBody =
  | { teamId: string; tid: number; /** Object key. */ avatar: string; isChangeAvatar: true }
  | { teamId: string; tid: number; name: string }
  | Current<GroupPreferencesUpdate>

export interface GroupPreferencesUpdate {
  tid: number
  intro: string
  /** Ids, joined by commas, like `playerList`. */
  sportId: string
  playerList: string
  /** What was chosen stands in `jsonData`; these four are always 1. */
  rookie: 1
  garded: 1
  auto: 1
  memorabilia: 1
  /** JSON text of the group's preferences. */
  jsonData: string
}

/** A card for sale in a community group. */
export interface GroupTradeCardRow {
  /** The trade. */
  id: number
  /** The message that announced it. */
  msgId: string
  /** The seller. */
  userId: number
  nickName: string
  cabinetId: number
  title: string
  /** Yuan. */
  rmbPrice: number
  /** Object keys or addresses, joined by commas. */
  imgs: string
  createdAt: string
  updateAt?: string
}

export interface GroupCardTradeBody {
  tid: number
  /** The title. */
  desc: string
  /** Object key or address. */
  imgs: string
  /** Yuan. */
  rmbPrice: number
  Id?: undefined
  type?: undefined
}

/** Changes or closes one. */
export interface GroupTradeChange extends Omit<GroupCardTradeBody, 'Id' | 'type'> {
  /** The trade. Travels with a capital. */
  Id: number
  type: 'update' | 'del'
}
