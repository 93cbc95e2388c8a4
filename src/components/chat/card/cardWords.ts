import { worthOf } from '@/components/card/cardRules'
import type { IMMessage } from '@/platform/im'
import { CardAccess } from '@/serve/records/cabinet'
import { dataOf, MessageCode, type CardData, type CardEntry } from '@/utils/cardData'
import { asCode, asListOf, asRecord, asText, readJson, type Read } from '@/platform/records'
import { cardsOf, codeOf, giftOf, isWish } from './serverCard'

/** An album, or the author of a post. */
const asAlbum = asRecord({
  userId: asCode,
  nickName: asText,
  avatarOss: asText,
  /** Of a group of cards; empty for all. */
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

/** Who shows something, where its foot says so. */
export function authorOf(message: IMMessage): { userId?: number | string; nickName?: string; avatarOss?: string } | undefined {
  const data = dataOf(message)
  return { post: albumOf(data), shared: cardsOf(data)[0] }[shapeOf(message) as 'post' | 'shared']
}

const offerWords: Record<number, string> = {
  [CardAccess.shown]: '展示中',
  [CardAccess.sale]: '购买',
  [CardAccess.exchange]: '交换',
  [CardAccess.saleOrExchange]: '交换/购买',
}
export const offerWord = ({ switchSt = 0 }: CardEntry) => offerWords[switchSt]

const asPlace = asRecord({ address: asText, detailAddress: asText })

/** Where cards are handed over in person stands in the caption, as JSON text. */
export function pickupPlace({ pushInfo }: Pick<IMMessage, 'pushInfo'>): string {
  const { address = '', detailAddress = '' } = readJson(pushInfo?.pushContent, asPlace) ?? {}
  return address + detailAddress
}

interface Summary {
  title: string
  /** Addresses or keys, joined by commas. */
  imgs?: string
  count: number
  /** Of all that are counted, in yuan. */
  worth: string
}

/** The picture and title that a card opens with. */
export function faceOf(message: IMMessage): Pick<Summary, 'title' | 'imgs'> {
  const data = dataOf(message)
  const shape = shapeOf(message)
  if (shape === 'gift') return { title: giftOf(data).title ?? '', imgs: giftOf(data).img }
  if (shape === 'post') return { title: cardsOf(data)[0]?.title ?? '', imgs: cardsOf(data)[0]?.imgs }
  return summarise(message)
}

/** A card shows what the receiver gives, by its dearest piece; without any, what the sender gives. */
export function summarise(message: Pick<IMMessage, 'attach' | 'from' | 'to'>): Summary {
  const cards = cardsOf(dataOf(message))
  const ownedBy = (account: string) => cards.filter(({ userId }) => String(userId) === account)
  const receivers = ownedBy(message.to)
  const senders = ownedBy(message.from)
  // People also show what belongs to others.
  const shown = [receivers, senders].find(({ length }) => length > 0) ?? cards
  const counted = receivers.length > 0 ? cards.filter(({ userId }) => String(userId) !== message.from) : cards
  const dearest = shown.reduce((best, card) => (Number(card.rmbPrice) > Number(best?.rmbPrice) ? card : best), shown[0])
  return { title: dearest?.title ?? '', imgs: dearest?.imgs, count: counted.length, worth: worthOf(counted) }
}
