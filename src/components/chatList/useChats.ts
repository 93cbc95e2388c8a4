import { computed, ref, watch } from 'vue'
import { loadPeople } from '@/services/chatPeople'
import { useChatConnection } from '@/services/useChatConnection'
import type { PagedRows } from '@/components/list/usePagedList'
import { on } from '@/platform/events'
import { kits } from '@/platform/im'
import { orderApi } from '@/serve/order'
import { areFriendsKnown, loadFriends } from '@/services/friends'
import { useCardMsgStore } from '@/store/cardMsg'
import { isPlatformChat, useSessionStore } from '@/store/session'
import type { KeptSession } from '@/store/sessionOrder'
import { useTeamSessionStore } from '@/store/teamSession'
import { useUserStore } from '@/store/user'

const size = 15

/** Copies the chat service's chats and group requests into the store while the page exists. `isPaused` stops the update of the chats. */
export function syncChats(isPaused: () => boolean) {
  const session = useSessionStore()
  watch(
    () => [isPaused(), kits.$UIKitStore?.uiStore.sessionList] as const,
    ([held, sessions]) => !held && sessions && session.setSession(sessions),
    { immediate: true },
  )
  watch(
    () => kits.$UIKitStore?.uiStore.applyMsgList,
    (notices) => notices && session.setApplyList(notices),
    { immediate: true },
  )
}

/** Copies all groups of the user into the store, including those without messages. */
export function syncGroups(isPaused: () => boolean) {
  const groups = useTeamSessionStore()
  watch(
    () => [isPaused(), kits.$UIKitStore?.uiStore.teamList, kits.$UIKitStore?.uiStore.sessionList] as const,
    ([held, teams, sessions]) => {
      if (held || !teams || !sessions) return
      groups.setTeamList(teams)
      groups.setSession(sessions)
    },
    { immediate: true },
  )
}

/** Accounts whose details were requested since the last sign-in. */
const requestedAccounts = new Set<string>()
on('accountReset', () => requestedAccounts.clear())

/** Loads the names of people, and pictures of the cards that they have on sale. */
export async function loadChatDetails(sessions: readonly KeptSession[]) {
  const accounts = sessions.filter(({ scene }) => scene === 'p2p').map(({ to }) => to)
  if (!accounts.length) return
  for (const account of accounts) requestedAccounts.add(account)
  const cards = loadPeople(accounts)
  const reply = await orderApi.postTargetConversationInfo({ UserIdList: accounts.map(Number) })
  if (reply?.resultCode === 200) useCardMsgStore().setSessionImg(reply.data?.conversationList ?? [])
  else for (const account of accounts) requestedAccounts.delete(account)
  await cards
}

/** The stored chats, in pages. Details of each person are requested once, when their chat is first listed. */
export function useChats(kind: 'all' | 'friends' | 'groups'): PagedRows<KeptSession> {
  const store = useSessionStore()
  const groups = useTeamSessionStore()
  const users = useUserStore()
  /** Read from the user store, because the list outlives a sign-out and only this store is reactive. */
  const account = computed(() => String(users.userConfig.userId ?? ''))
  const all = computed(() => {
    if (kind === 'groups') return groups.allSession[account.value]?.orderedTeamSessions ?? []
    const own = store.allSession[account.value]
    const sessions = (kind === 'all' ? own?.orderedP2PSessions : own?.orderedSessionsFriends) ?? []
    return sessions.filter(({ id }) => !isPlatformChat(id))
  })
  const connection = useChatConnection()
  /** True when an empty list means that there are no chats; undefined while chats load, false when loading failed. */
  const isKnown = computed(() => {
    if (!connection.isConnected) return connection.hasFailed ? false : undefined
    return kind !== 'friends' || areFriendsKnown.value
  })
  const count = ref(size)
  // While a chat is being opened the order is frozen, but the rows still show new messages.
  const rows = computed(() => {
    const latest = kind === 'groups' ? groups.sessionTeamMap : store.sessionP2PMap
    return all.value.slice(0, count.value).map((session) => latest[session.id] ?? session)
  })
  const keys = computed(() => rows.value.map(({ id }) => id))

  const loadNewDetails = () => loadChatDetails(rows.value.filter(({ to }) => !requestedAccounts.has(to)))
  // Also loads the details of people who write for the first time.
  watch(keys, loadNewDetails, { immediate: true })

  async function refresh() {
    if (kind !== 'groups') await Promise.all([loadFriends(), loadChatDetails(rows.value)])
    return true
  }
  // Friends are needed as soon as the first chats arrive.
  if (kind === 'all') watch(() => all.value.length > 0, loadFriends, { immediate: true })

  return {
    get rows() {
      return rows.value
    },
    get keys() {
      return keys.value
    },
    get state() {
      if (all.value.length > 0) return all.value.length > count.value ? 'idle' : 'end'
      return isKnown.value === undefined ? 'first' : isKnown.value ? 'empty' : 'failed'
    },
    outdated: false,
    reload() {
      if (!connection.isConnected) connection.retry()
      return refresh()
    },
    refresh,
    async loadMore() {
      count.value += size
      await loadNewDetails()
      return true
    },
    clear: () => undefined,
    update: () => undefined,
    remove: () => undefined,
  }
}
