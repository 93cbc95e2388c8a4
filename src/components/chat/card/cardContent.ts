import { worthOf } from '@/components/card/cardRules'
import type { IMMessage } from '@/platform/im'
import { CardAccess } from '@/serve/records/cabinet'
import { cardDataOf, MessageCode, type CardData, type CardEntry } from '@/utils/cardData'
import { asCode, asListOf, asRecord, asText, readJson, type Read } from '@/platform/records'
import { cardsOf, codeOf, giftOf, isWish } from './serverCard'

/** The shared album, or the author of a shared post. */
const asAlbum = asRecord({
  userId: asCode,
  nickName: asText,
  avatarOss: asText,
  /** The shared group of cards; empty for the whole album. */
  userCabinetGroupName: asText,
  cabinetGroupId: asCode,
  cabinetList: asListOf(asRecord({ imgs: asText })),
})
type Album = Read<typeof asAlbum>

export const albumOf = ({ jsonData }: CardData): Album => readJson(jsonData, asAlbum) ?? {}

export const albumTitle = ({ nickName, userCabinetGroupName }: Album) =>
  (nickName || '个人') + (userCabinetGroupName ? `${userCabinetGroupName}分组推荐` : '交易卡册')

type CardShape = 'album' | 'post' | 'gift' | 'wish' | 'shared' | 'groupTrade' | 'pickup' | 'order'

export function shapeOf(message: IMMessage): CardShape {
  const code = codeOf(message)
  if (code === MessageCode.cards) return isWish(message) ? 'wish' : 'shared'
  const shapes: Record<number, CardShape> = {
    [MessageCode.album]: 'album',
    [MessageCode.post]: 'post',
    [MessageCode.gift]: 'gift',
    [MessageCode.pickup]: 'pickup',
  }
  return shapes[code] ?? (message.scene === 'team' ? 'groupTrade' : 'order')
}

/** The person named at the bottom of a shared post or card. */
export function authorOf(message: IMMessage): { userId?: number | string; nickName?: string; avatarOss?: string } | undefined {
  const data = cardDataOf(message)
  return { post: albumOf(data), shared: cardsOf(data)[0] }[shapeOf(message) as 'post' | 'shared']
}

const offerLabels: Record<number, string> = {
  [CardAccess.shown]: '展示中',
  [CardAccess.sale]: '购买',
  [CardAccess.exchange]: '交换',
  [CardAccess.saleOrExchange]: '交换/购买',
}
export const offerLabel = ({ switchSt = 0 }: CardEntry) => offerLabels[switchSt]

const asPlace = asRecord({ address: asText, detailAddress: asText })

/** Address where the cards are handed over in person. The caption holds it as JSON text. */
export function pickupPlace({ pushInfo }: Pick<IMMessage, 'pushInfo'>): string {
  const { address = '', detailAddress = '' } = readJson(pushInfo?.pushContent, asPlace) ?? {}
  return address + detailAddress
}

interface Summary {
  title: string
  /** Image URLs or storage keys, joined by commas. */
  imgs?: string
  count: number
  /** Total value of the counted cards, in yuan. */
  worth: string
}

/** Picture and title at the top of a card. */
export function headingOf(message: IMMessage): Pick<Summary, 'title' | 'imgs'> {
  const data = cardDataOf(message)
  const shape = shapeOf(message)
  if (shape === 'gift') return { title: giftOf(data).title ?? '', imgs: giftOf(data).img }
  if (shape === 'post') return { title: cardsOf(data)[0]?.title ?? '', imgs: cardsOf(data)[0]?.imgs }
  return summarise(message)
}

/** Sums up the receiver's cards, or the sender's when the receiver gives none. Title and picture are those of the most expensive card. */
export function summarise(message: Pick<IMMessage, 'attach' | 'from' | 'to'>): Summary {
  const cards = cardsOf(cardDataOf(message))
  const ownedBy = (account: string) => cards.filter(({ userId }) => String(userId) === account)
  const receivers = ownedBy(message.to)
  const senders = ownedBy(message.from)
  // Shared cards may belong to neither of the two.
  const shown = [receivers, senders].find(({ length }) => length > 0) ?? cards
  const counted = receivers.length > 0 ? cards.filter(({ userId }) => String(userId) !== message.from) : cards
  const mostExpensive = shown.reduce((best, card) => (Number(card.rmbPrice) > Number(best?.rmbPrice) ? card : best), shown[0])
  return { title: mostExpensive?.title ?? '', imgs: mostExpensive?.imgs, count: counted.length, worth: worthOf(counted) }
}
