import type { IMMessage, MessageAttach } from '@/platform/im'
import type { Moves } from '@/platform/pages'
import { SellType } from '@/serve/records/order'
import { MessageCode } from '@/utils/cardData'
import { runEventUrl } from '@/utils/eventUrl'
import { picturesOf } from '@/utils/images'
import { asListOf, asNumber, asRecord, asText, or, readJson, type Read } from '@/platform/records'

// Reads the notices that the platform's accounts send to users, and runs their actions.

/** By account. `webTitle`: title of a web page that is opened by a notice without a title. */
export const platformAccounts = {
  '10': { sessionId: 'p2p-10', title: '系统消息', webTitle: '系统消息' },
  '12': { sessionId: 'p2p-12', title: '合同消息', webTitle: '合同消息' },
  '11': { sessionId: 'p2p-11', title: '订阅通知', webTitle: '系统消息' },
} as const

export type PlatformAccount = keyof typeof platformAccounts

const actionFields = {
  title: asText,
  /** For `runEventUrl`. */
  eventUrl: asText,
  eventName: asText,
}
type Action = Partial<Record<keyof typeof actionFields, string>>

const asSystemNotice = asRecord({
  ...actionFields,
  content: asText,
  /** Object keys or addresses, joined by commas. */
  img: asText,
  /** Text beside the first picture; other pictures are then not shown. */
  imgTitle: asText,
})
export type SystemNotice = Read<typeof asSystemNotice>

/** The fields that a chat about the card needs. */
const asNoticedCard = asRecord(
  {
    cabinetId: asNumber,
    /** Set for a card that is listed for offers. */
    offerId: asNumber,
    userId: or(asNumber, 0),
    /** The owner's name, for the title of their album. */
    nickName: asText,
    title: asText,
    imgs: or(asText, ''),
    /** Yuan. */
    rmbPrice: asNumber,
    switchSt: or(asNumber, 0),
    /** 2 = a jersey. */
    subType: asNumber,
  },
  'cabinetId',
)

/** The price of cards that the user follows was lowered. */
const asPriceDrop = asRecord({
  /** The seller. */
  ownerId: or(asNumber, 0),
  nickName: asText,
  avatarOss: asText,
  list: asListOf(asNoticedCard),
})
export type PriceDrop = Read<typeof asPriceDrop>

const asTopUp = asRecord({
  /** Fen. */
  amount: asNumber,
  sellType: asNumber,
})
export type TopUpNotice = Read<typeof asTopUp>

const asCardClub = asRecord({
  msg: asText,
  /** The certification was refused, and customer service can explain why. */
  needConnectService: Boolean,
})
export type CardClubNotice = Read<typeof asCardClub>

/** Auctions found by a saved search. */
const asSearchPush = asRecord({
  ...actionFields,
  auctionInfoList: asListOf(
    asRecord({
      auctionItemId: asNumber,
      title: asText,
      /** Full addresses, joined by commas. */
      imgs: asText,
      finalPrice: asNumber,
      auctionEnd: or(asNumber, 0),
    }),
  ),
  /** Full addresses, joined by commas. */
  img: asText,
  /** The search as JSON text. */
  searchParamInfo: asText,
})
export type SearchPush = Read<typeof asSearchPush>

/** Messages of kinds that any user can send. */
export type PlainNotice = { kind: 'text'; text: string } | { kind: 'picture' | 'video' | 'place' | 'file'; attach: MessageAttach }

export type Notice =
  | { kind: 'notice'; data: SystemNotice }
  | { kind: 'priceDrop'; data: PriceDrop }
  | { kind: 'topUp'; data: TopUpNotice; title: string }
  | { kind: 'cardClub'; data: CardClubNotice }
  | { kind: 'search'; data: SearchPush }
  | PlainNotice

const fileKinds = { image: 'picture', video: 'video', geo: 'place', file: 'file' } as const
const unknownText = '【未定义消息】'

function readCustom({ attach, pushInfo }: IMMessage, account: PlatformAccount): Notice {
  const { msgType: code, data } = attach ?? {}
  const caption = pushInfo?.pushContent
  if (account === '11')
    return code === MessageCode.search ? { kind: 'search', data: readJson(data, asSearchPush) ?? {} } : { kind: 'text', text: unknownText }
  if (code === MessageCode.notice) return { kind: 'notice', data: readJson(data, asSystemNotice) ?? {} }
  if (code === MessageCode.priceDrop) return { kind: 'priceDrop', data: readJson(data, asPriceDrop) ?? { ownerId: 0 } }
  if (code === MessageCode.topUp) return { kind: 'topUp', data: readJson(data, asTopUp) ?? {}, title: caption || '充值通知' }
  if (code === MessageCode.cardClub) return { kind: 'cardClub', data: readJson(data, asCardClub) ?? { needConnectService: false } }
  return { kind: 'text', text: caption || unknownText }
}

/** Reads a message of a platform account. Returns undefined for messages of others and for unknown kinds. */
export function readNotice(message: IMMessage, account: PlatformAccount): Notice | undefined {
  const { type, scene, sessionId, from, body, attach = {} } = message
  if (scene !== 'p2p' || sessionId !== platformAccounts[account].sessionId || String(from) !== account) return undefined
  if (type === 'custom') return readCustom(message, account)
  if (type === 'text' || type === 'tip') return { kind: 'text', text: body }
  return type in fileKinds ? { kind: fileKinds[type as keyof typeof fileKinds], attach } : undefined
}

export const runNotice = (page: Moves, { eventUrl, title }: Action, account: PlatformAccount) =>
  runEventUrl(page, eventUrl, title || platformAccounts[account].webTitle)

/** Opens the push's search if it has one, else runs its action. */
export async function runSearchPush(page: Moves, push: SearchPush) {
  if (push.searchParamInfo) void page.open('/pages/appHome/appSearch/index', { searchParamInfo: push.searchParamInfo })
  else await runNotice(page, push, '11')
}

const topUpPages = { [SellType.topUp]: '/pages/my/wallet/index', [SellType.depositTopUp]: '/pages/my/margin/index' } as const

/** Page with the topped-up money; undefined for unknown types. */
export const pageOfTopUp = ({ sellType }: TopUpNotice) =>
  sellType === SellType.topUp || sellType === SellType.depositTopUp ? topUpPages[sellType] : undefined

/** Pictures of a push are full URLs, some of which already have processing parameters. */
export const picturesOfPush = (imgs?: string) =>
  picturesOf(imgs).map((address) => `${address}${address.includes('x-oss-process') ? ',' : '?x-oss-process='}image/format,jpg`)
