/*
 * Turns a paged message search into a paged list of chats. Messages load page by page into
 * `found`; the chats are computed from its rows, so a later page can extend an earlier chat or add
 * one at the end.
 */
import { computed } from 'vue'
import { useMessageSearch } from '@/components/chat/useMessageSearch'
import type { PagedRows } from '@/components/list/usePagedList'
import { kits, type IMMessage } from '@/platform/im'
import { isPlatformChat } from '@/store/session'

interface FoundChat {
  sessionId: string
  messages: IMMessage[]
}

/** Searches all chats, or those of one scene, for a text. Groups the matches by chat, in the order found. */
export function useFoundChats(scene?: string) {
  // 0 stays 0 for the first page. Later the bound is one above the last time, 951 giving 952, so
  // that messages sharing that time stay in reach.
  const { found, search } = useMessageSearch(({ keyword, limit, before }) =>
    kits.$UIKitNIM?.msgLog.ftsCloudMsgLogsAggWithSession({ keyword, sessionLimit: limit, toTime: before && before + 1 }),
  )

  const chats = computed(() => {
    const known = new Map<string, FoundChat>()
    for (const { message } of found.rows) {
      const { sessionId } = message
      if (isPlatformChat(sessionId) || (scene && message.scene !== scene)) continue
      const chat = known.get(sessionId) ?? { sessionId, messages: [] }
      chat.messages.push(message)
      known.set(sessionId, chat)
    }
    return [...known.values()]
  })
  const keys = computed(() => chats.value.map(({ sessionId }) => sessionId))

  // The spread copies current values, so changing members need getters to stay live.
  const list: PagedRows<FoundChat> = {
    ...found,
    get rows() {
      return chats.value
    },
    get keys() {
      return keys.value
    },
    get state() {
      // Matches may exist and still all be filtered out.
      return found.state === 'end' && !chats.value.length ? 'empty' : found.state
    },
    get outdated() {
      return found.outdated
    },
    update: () => undefined,
    remove: () => undefined,
  }
  return { list, search }
}
