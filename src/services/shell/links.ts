import { appMoves } from '@/platform/pages'
import { clearLaunchArguments, launchArguments, type PushMessage } from '@/platform/phone'
import { findTeam } from '@/services/openTeam'
import { isSignedIn } from '@/utils/account'
import { readJson } from '@/utils/query'
import { sleep } from '@/utils/timing'

const { open, switchTab } = appMoves

type Id = number | string

/** A card that is traded in a group, as a shared link carries it. */
interface GroupCardLink {
  /** The group. */
  to?: string
  msg?: { tradeID?: Id } | string
  tradeID?: Id
}

/** What another app wants to be shown. */
export interface LaunchArguments {
  sessionType?: string
  tid?: Id
  startCard?: object
  cardSetId?: Id
  cabinetId?: Id
  groupCard?: GroupCardLink
  cardDetail?: { ratingValue?: unknown }
  tessaKvt?: Id
  notesId?: Id
  auctionItemId?: Id
  psadna?: Id
  userId?: Id
  cardSetItemId?: Id
}

async function openTeam(tid: Id) {
  const team = await findTeam(String(tid))
  if (team) await open('/pages/cardFriends/group-search/group-join', { item: team })
}

/** All else that the link says of it may be old, or made up. */
const openGroupCard = ({ to = '', msg, tradeID }: GroupCardLink) =>
  open('/pages/cardFriends/group-trade/create', { to, tradeID: readJson<{ tradeID?: Id } | null>(msg)?.tradeID ?? tradeID ?? 0 })

/** Opens one page: of several things the first that has a value. */
export async function openLaunchTarget(launch: LaunchArguments): Promise<unknown> {
  const { tid, startCard, cardSetId, cabinetId, groupCard, cardDetail, tessaKvt, notesId, auctionItemId, psadna, userId, cardSetItemId } = launch
  if (tid) return openTeam(tid)
  if (startCard) return open('/pages/cardTransaction/index', { data: startCard, isShared: true })
  if (cardSetId) return open('/pages/historicalPrices/index', { id: String(cardSetId) })
  if (cabinetId) return groupCard ? openGroupCard(groupCard) : open('/pages/appHome/CardDetail', { item: { cabinetId } })
  if (cardDetail) return open('/pages/appHome/CardDetail', { rating: cardDetail, ratingValue: cardDetail.ratingValue })
  if (tessaKvt) return open('/pages/appHome/CardDetail', { tessaKvt })
  if (notesId) return open('/pages/post/postDetail/index', { notesId })
  if (auctionItemId) return open('/pages/auction/index', { auctionItemId: Number(auctionItemId) })
  if (psadna) return open('/pages/queryCard/index', { psadna })
  if (userId) return open('/pages/my/myHomePage/index', { userId })
  if (cardSetItemId) return open('/pages/appHome/CardPriceTrend/checkListCardDetail', { id: String(cardSetItemId) })
}

const openChats = (sessionType?: string) =>
  sessionType === 'team' ? switchTab('/pages/cardFriends/index', { tabIndex: '0' }) : switchTab('/pages/message/index')

/** Shows what the app was opened for, once. */
export async function openLaunchArguments(): Promise<void> {
  const text = launchArguments()
  if (!text) return
  clearLaunchArguments()
  // WeChat hands back a sign-in in the same way.
  if (text.includes('wechat_auth_context_id') || !isSignedIn()) return
  const launch = readJson<LaunchArguments>(text)
  if (!launch || typeof launch !== 'object') return
  void openLaunchTarget(launch)
  const { sessionType } = launch
  if (sessionType !== 'p2p' && sessionType !== 'team') return
  await sleep(sessionType === 'team' ? 1000 : 500)
  await openChats(sessionType)
}

/** The user tapped a push. One that merely arrives leaves them where they are. */
export async function openPush({ payload }: PushMessage): Promise<void> {
  await sleep(500)
  await openChats(payload?.sessionType)
}
