import { toRaw } from 'vue'
import { kits } from '@/platform/im'
import { showIconBadge } from '@/platform/phone'
import { auctionApi, type AuctionUnreadCounts } from '@/serve/auction'
import { currentUserId } from '@/utils/account'
import { isOpenNotice, showTabBadge, useSessionStore } from '@/store/session'
import type { KeptSession } from '@/store/sessionOrder'
import { useTeamSessionStore } from '@/store/teamSession'

export const countUnread = (sessions: readonly Pick<KeptSession, 'unread'>[]) =>
  sessions.reduce((total, { unread }) => total + (Math.trunc(Number(unread)) || 0), 0)

function showChatBadges(p2p: number, team: number) {
  showTabBadge(2, p2p)
  showTabBadge(1, team)
  useSessionStore().setSessionUnread('p2p', p2p)
  useTeamSessionStore().setSessionUnread('team', team)
  showIconBadge(Math.max(0, p2p + team))
}

/**
 * Updates the badges of the community tab, the message tab and the app icon. Counts the stored chats. With `useKitLists`, and for
 * accounts without stored chats, counts those of the chat client. `needKit`: show no badges while the chat client isn't running.
 */
export function refreshUnreadBadges(useKitLists = false, needKit = true): void {
  const me = String(currentUserId() || '')
  const kit = kits.$UIKitStore
  if (!me || (!kit && needKit)) return showChatBadges(0, 0)
  const running = kit?.uiStore.sessionList ?? []
  const session = useSessionStore()
  const team = useTeamSessionStore()

  // Raw objects: after each message, reading hundreds of chats through Vue's proxies would delay a frame.
  const account = toRaw(session.allSession[me])
  const chats: KeptSession[] =
    account && !useKitLists
      ? [account.sessionP2PMap, account.sysMsgList, account.contractMsgList, account.subPushMsgList].flatMap((map) => Object.values(map))
      : running.filter(({ scene }) => scene === 'p2p')
  const notices = Object.values(session.applyList[me] ?? {}).filter(isOpenNotice)

  const ownTeams = toRaw(team.allSession[me])
  const groups: KeptSession[] =
    ownTeams && !useKitLists ? Object.values(ownTeams.sessionTeamMap) : running.filter(({ scene }) => scene === 'team')
  const muted = new Set(team.bitSession)

  showChatBadges(
    countUnread(chats.filter(({ id }) => id !== 'p2p-7')) + notices.length,
    countUnread(groups.filter(({ id, teamId }) => !muted.has(String(teamId ?? id.replace(/^team-/, ''))))),
  )
}

const countNames = [
  'endAuctionTotalCount',
  'onlineAuctionTotalCount',
  'unPayTotalCount',
  'unReceiptCount',
  'unShipCount',
  'currentMyOfferCount',
  'currentToOfferCount',
  'currentJoinAuction',
] as const

/** Consignments that have started or ended since the user last looked at them. */
export function countNewConsignments(): number {
  const { unReadCount, localAuctionWithUser } = useSessionStore()
  const { endAuctionTotalCount = 0, onlineAuctionTotalCount = 0 } = unReadCount.auction
  const seen = localAuctionWithUser[currentUserId()] ?? { endAuctionTotalCount: 0, onlineAuctionTotalCount: 0 }
  return Math.max(0, endAuctionTotalCount + onlineAuctionTotalCount - seen.endAuctionTotalCount - seen.onlineAuctionTotalCount)
}

/** Like `countNewConsignments`, but only for running or only for ended consignments. */
export function countNewOf(kind: 'endAuctionTotalCount' | 'onlineAuctionTotalCount'): number {
  const { unReadCount, localAuctionWithUser } = useSessionStore()
  return Math.max(0, (unReadCount.auction[kind] ?? 0) - (localAuctionWithUser[currentUserId()]?.[kind] ?? 0))
}

/** Loads the counts of the user's auctions and offers, and updates the badge of "我的". Returns false when the request failed. */
export async function refreshAuctionBadge(): Promise<boolean> {
  const me = currentUserId()
  if (!me) return true
  const reply = await auctionApi.getAuctionTotalCountList({}, { silent: true })
  if (reply?.resultCode !== 200 || !reply.data || currentUserId() !== me) return reply?.resultCode === 200
  const { data } = reply
  const counts = Object.fromEntries(countNames.map((name) => [name, Number(data[name]) || 0])) as Required<AuctionUnreadCounts>
  const session = useSessionStore()
  session.setSessionUnread('auction', counts)
  session.setTabMyAuctionUnreadWithUser(countNewConsignments() + counts.unPayTotalCount + counts.currentJoinAuction)
  session.updateQiUnread(session.qiUnread)
  return true
}
