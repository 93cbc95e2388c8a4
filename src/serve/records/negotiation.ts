import { asListOf, asNumber, asRecord, asText, or, type Read } from '@/platform/records'
import type { Current } from '../operation'
import { asCardFilter } from './card'
import type { DeliveryType, SellType } from './order'
import { badgeFields } from './user'

export const PlanStatus = {
  open: 0,
  proposed: 1,
  /** The plan has become an order that both sides, or one side, still have to pay. */
  paying: 2,
  buyerPaid: 3,
  sellerPaid: 4,
  sold: 5,
  removed: 6,
} as const

/** A trade plan between two users in a chat. Amounts in fen. */
export interface NegociationInfo {
  /** 0 or absent when there is no plan. */
  negociationId: number
  /** `SellType.exchange` or `SellType.sale`. */
  sellType: SellType
  /** In an exchange, the user who was asked for cards. */
  sellerId: number
  buyerId: number
  /** Cabinet ids, comma-separated. */
  sellerCardIds: string
  buyerCardIds: string
  sellerMargin: number
  buyerMargin: number
  /** Amount that each side pays in addition to its cards. */
  sellerPay: number
  buyerPay: number
  diliveryType: DeliveryType
  /** The user whose proposal is open; 0 means the buyer. */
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
  /** Object keys or URLs, comma-separated. */
  imgs?: string
  /** Yuan. */
  rmbPrice?: number | string
  /** 1 = the card can't be traded any more. */
  isDeleted?: number
  subType?: number
  authenticNumber?: string | number
}

/** Amounts in whole fen. */
export interface PostNegociationBody {
  /** 0 creates a new plan. */
  negociationId: number
  /** The other user. */
  oppUserId: number
  /** True when the signed-in user is the plan's seller. */
  isSeller: boolean
  buyerCabinetIds: number[]
  sellerCabinetIds: number[]
  buyerMargin: number
  sellerMargin: number
  buyerPay: number
  sellerPay: number
  diliveryType: DeliveryType
  /** 1 = the buyer pays the listed prices. */
  isFixedPrice: number
  /** A message to the other user. */
  notifyToOther?: string
}

export interface ConversationInfo {
  toUserId: number
  /** Pictures of the user's cards: object keys or URLs, comma-separated. */
  cabinetImg?: string
}

export interface PeerInfo {
  /** The signed-in user may make video calls to this user. */
  isCanSendVideo: boolean
  /** Version of the other user's app. */
  appVersion?: string
}

/** A community group in lists. */
export interface CommunityGroup {
  groupId: number
  /** The group's id in the chat service. */
  tid: number
  name: string
  /** Object key or URL. */
  avatar?: string
  intro?: string
  memberCnt?: number
  /** 1 = the signed-in user is a member. */
  joined?: number
  ownerId?: number | string
  /** Names of preferred players, comma-separated. */
  player?: string
}

/** The card preferences of a group, stored in `serverExt` of its record in the chat service. The backend adds the group's badges. */
export const asTeamServerExt = asRecord({
  ...badgeFields,
  /** Ids. This list and the next two are filled when the group is created and emptied when its preferences change. */
  sportLabels: asListOf(asText),
  playerLabels: asListOf(asText),
  /** Names. */
  players: asListOf(asText),
  /** Id of the chosen `AttributeOption`, like the next three. */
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

/** -1 no preference, 0 without, 1 with. */
type Preference = -1 | 0 | 1

export interface CreateGroupBody {
  name: string
  /** URL. */
  avatar: string
  intro: string
  /** "1" = new members need approval. */
  joinMode: '0' | '1'
  beInviteMode: '1'
  /** JSON text of `TeamServerExt`. */
  jsonData: string
  /** Ids, comma-separated, like `playerIds`. */
  sportId: string
  playerIds: string
  /** Names, comma-separated. */
  player: string
  /** Rookie. */
  rc: Preference
  /** Signed. */
  auto: Preference
  /** With a piece of a jersey. */
  patch: Preference
  type: 0
}

/** Changes the avatar, the name or the preferences. */
export type UpdateGroupInfoBody =
  | {
      teamId: string
      tid: number
      /** Object key. */
      avatar: string
      isChangeAvatar: true
    }
  | { teamId: string; tid: number; name: string }
  | Current<GroupPreferencesUpdate>

export interface GroupPreferencesUpdate {
  tid: number
  intro: string
  /** Ids, comma-separated, like `playerList`. */
  sportId: string
  playerList: string
  /** Always 1, like the next three: `jsonData` contains the user's choices. */
  rookie: 1
  garded: 1
  auto: 1
  memorabilia: 1
  /** JSON text of `TeamServerExt`. */
  jsonData: string
}

/** A card for sale in a community group. */
export interface GroupTradeCardRow {
  /** The trade's id. */
  id: number
  /** Id of the chat message that announced the trade. */
  msgId: string
  /** The seller. */
  userId: number
  nickName: string
  cabinetId: number
  title: string
  /** Yuan. */
  rmbPrice: number
  /** Object keys or URLs, comma-separated. */
  imgs: string
  createdAt: string
  updateAt?: string
}

export interface GroupCardTradeBody {
  tid: number
  /** The card's title. */
  desc: string
  /** Object key or URL. */
  imgs: string
  /** Yuan. */
  rmbPrice: number
  Id?: undefined
  type?: undefined
}

/** Changes or closes a group trade. */
export interface GroupTradeChange extends Omit<GroupCardTradeBody, 'Id' | 'type'> {
  /** The trade's id. The backend requires the capital letter. */
  Id: number
  type: 'update' | 'del'
}
