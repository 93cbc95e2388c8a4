/*
 * Searches cloud messages for a text and presents the matches as a paged list of chats. `search`
 * stores the keyword and reloads; `load` fetches messages with it and moves the time cursor, and
 * the chats are computed from the rows loaded so far. Keyword and cursor live in the closure, so
 * one call of the composable serves one search at a time.
 */
import { computed } from 'vue'
import { asReply } from '@/components/chat/asReply'
import { learnPeople } from '@/components/chat/chatPeople'
import { usePagedList, type PagedRows } from '@/components/list/usePagedList'
import { hideLoading, showLoading } from '@/platform/dialogs'
import { kits, type IMMessage } from '@/platform/im'

export interface FoundChat {
  sessionId: string
  messages: IMMessage[]
}

/** By chat, in the order in which they were found. */
export function groupByChat(messages: readonly IMMessage[], scene?: string): FoundChat[] {
  const chats = new Map<string, FoundChat>()
  for (const message of messages) {
    const { sessionId } = message
    // This one chat is left out even when no scene is given.
    if (sessionId === 'p2p-10' || (scene && message.scene !== scene)) continue
    const chat = chats.get(sessionId) ?? { sessionId, messages: [] }
    chat.messages.push(message)
    chats.set(sessionId, chat)
  }
  return [...chats.values()]
}

/** Looks for a text in all chats, or in those of one scene. */
export function useMessageSearch(scene?: string) {
  let keyword = ''
  let toTime = 0

  const found = usePagedList({
    size: 50,
    async load(page, sessionLimit) {
      if (page === 1) toTime = 0
      // A blank search succeeds with no rows and sends no request.
      if (!keyword) return { resultCode: 200, message: '', data: [] }
      const reply = await asReply(kits.$UIKitNIM?.msgLog.ftsCloudMsgLogsAggWithSession({ sessionLimit, toTime, keyword }))
      // A failed or empty reply has no last message, so the cursor stays and the same stretch can
      // be requested again.
      const last = reply?.data?.at(-1)
      if (last) toTime = last.time + 1
      // Not awaited, so names don't delay the matches. In a p2p chat the sender may be the user,
      // hence both ends are needed.
      void learnPeople((reply?.data ?? []).flatMap(({ scene: where, from, to }) => (where === 'p2p' ? [from, to] : [from])))
      return reply
    },
    keyOf: ({ idClient }: IMMessage) => idClient,
  })
  const chats = computed(() => groupByChat(found.rows, scene))
  const keys = computed(() => chats.value.map(({ sessionId }) => sessionId))

  const list: PagedRows<FoundChat> = {
    ...found,
    get rows() {
      return chats.value
    },
    get keys() {
      return keys.value
    },
    get state() {
      return found.state === 'end' && !chats.value.length ? 'empty' : found.state
    },
    get outdated() {
      return found.outdated
    },
    update: () => undefined,
    remove: () => undefined,
  }

  return {
    list,
    async search(text: string) {
      // Must be set before the reload, because `load` reads it.
      keyword = text.trim()
      if (keyword) showLoading('搜索中...')
      await found.reload()
      hideLoading()
    },
  }
}
