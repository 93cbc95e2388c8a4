import { appMoves } from '@/platform/pages'
import { clearLaunchArguments, launchArguments, type PushMessage } from '@/platform/phone'
import { findTeam } from '@/services/openTeam'
import { isSignedIn } from '@/utils/account'
import { asCode, asUnknown, asMapOf, asOneOf, asRecord, asText, readJson, type Read } from '@/platform/records'
import { sleep } from '@/utils/timing'

const { open, switchTab } = appMoves

/** Data from a link that opened the app. Anyone can create such a link, so nothing in it can be trusted. */
const asLaunchArguments = asRecord({
  sessionType: asText,
  tid: asCode,
  startCard: asMapOf(asUnknown),
  cardSetId: asCode,
  cabinetId: asCode,
  /** A card that is traded in the group with id `to`. */
  groupCard: asRecord({ to: asText, msg: (value: unknown) => readJson(value, asRecord({ tradeID: asCode })), tradeID: asCode }),
  /** A graded card, found by its certificate number `ratingValue`. */
  cardDetail: asRecord({ ratingValue: asText, psaBarcode: asText, grade: asText }),
  tessaKvt: asCode,
  notesId: asCode,
  auctionItemId: asCode,
  psadna: asCode,
  userId: asCode,
  cardSetItemId: asCode,
})
export type LaunchArguments = Read<typeof asLaunchArguments>

async function openTeam(tid: number | string) {
  const team = await findTeam(String(tid))
  if (team) await open('/pages/cardFriends/group-search/group-join', { item: team })
}

/** Uses only the ids: the other fields may be outdated or forged. */
const openGroupCard = ({ to = '', msg, tradeID }: NonNullable<LaunchArguments['groupCard']>) =>
  open('/pages/cardFriends/group-trade/create', { to, tradeID: msg?.tradeID ?? tradeID ?? 0 })

/**
 * Loads the certificate from the grading company, because the link's data may be forged. `psaBarcode` is present for the
 * platform's own certificates.
 */
const openGraded = ({ ratingValue = '', psaBarcode, grade = '' }: NonNullable<LaunchArguments['cardDetail']>) =>
  open(
    '/pages/appHome/CardDetail',
    psaBarcode === undefined
      ? { ratingValue, company: asOneOf('PSA', 'BGS', 'KVT', 'SGC', 'CGC')(grade.split(' ')[0]) }
      : { tessaKvt: ratingValue },
  )

/** Opens one page: for the first field that has a value. */
export async function openLaunchTarget(launch: LaunchArguments): Promise<unknown> {
  const { tid, startCard, cardSetId, cabinetId, groupCard, cardDetail, tessaKvt, notesId, auctionItemId, psadna, userId, cardSetItemId } =
    launch
  if (tid) return openTeam(tid)
  if (startCard) return open('/pages/cardTransaction/index', { data: startCard, isShared: true })
  if (cardSetId) return open('/pages/historicalPrices/index', { id: String(cardSetId) })
  if (cabinetId) return groupCard ? openGroupCard(groupCard) : open('/pages/appHome/CardDetail', { item: { cabinetId } })
  if (cardDetail) return openGraded(cardDetail)
  if (tessaKvt) return open('/pages/appHome/CardDetail', { tessaKvt })
  if (notesId) return open('/pages/post/postDetail/index', { notesId })
  if (auctionItemId) return open('/pages/auction/index', { auctionItemId: Number(auctionItemId) })
  if (psadna) return open('/pages/queryCard/index', { psadna })
  if (userId) return open('/pages/my/myHomePage/index', { userId })
  if (cardSetItemId) return open('/pages/appHome/CardPriceTrend/checkListCardDetail', { id: String(cardSetItemId) })
}

const openChats = (sessionType?: string) =>
  sessionType === 'team' ? switchTab('/pages/cardFriends/index', { tabIndex: '0' }) : switchTab('/pages/message/index')

/** Opens the page that the app was launched for, once. */
export async function openLaunchArguments(): Promise<void> {
  const text = launchArguments()
  if (!text) return
  clearLaunchArguments()
  // WeChat also returns the result of a sign-in through launch arguments.
  if (text.includes('wechat_auth_context_id') || !isSignedIn()) return
  const launch = readJson(text, asLaunchArguments)
  if (!launch) return
  void openLaunchTarget(launch)
  const { sessionType } = launch
  if (sessionType !== 'p2p' && sessionType !== 'team') return
  await sleep(sessionType === 'team' ? 1000 : 500)
  await openChats(sessionType)
}

/** Called when the user taps a push notification, not when one arrives. */
export async function openPush({ payload }: PushMessage): Promise<void> {
  await sleep(500)
  await openChats(payload?.sessionType)
}
