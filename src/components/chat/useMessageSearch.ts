/*
 * Runs a paged message search that continues from a time instead of a page number. `search` stores
 * the trimmed text and reloads the list, and `load` then reads that text together with `before`,
 * the time of the last match so far. Both values live in the closure, so the keyword has to be set
 * before the reload starts.
 */
import { usePagedList } from '@/components/list/usePagedList'
import { hideLoading, showLoading } from '@/platform/dialogs'
import { whenConnected, type IMMessage } from '@/platform/im'
import { asReply } from './asReply'
import { loadPeople } from '@/services/chatPeople'
import { hasPause } from './message/messageRules'
import type { MessageEntry } from './message/useMessages'

interface Search {
  keyword: string
  limit: number
  /** Time of the oldest match so far, in ms; 0 for the first page. */
  before: number
}

/** Searches messages for a text, newest first. */
export function useMessageSearch(request: (search: Search) => Promise<IMMessage[]> | undefined) {
  let keyword = ''
  let before = 0

  const found = usePagedList({
    size: 50,
    async load(page, limit) {
      if (page === 1) before = 0
      if (!keyword) return { resultCode: 200, message: '', data: [] }
      // The user may search before the chats are connected.
      if (!(await whenConnected())) return undefined
      const reply = await asReply(request({ keyword, limit, before }))
      const matches = reply?.data ?? []
      // Matches come newest first, so the last one is the oldest: times 900 and 700 make the next
      // request ask before 700. An empty page keeps the old value.
      before = matches.at(-1)?.time ?? before
      void loadPeople(matches.flatMap(({ scene, from, to }) => (scene === 'p2p' ? [from, to] : [from])))
      return reply
    },
    rows: (matches) => matches.map((message, index): MessageEntry => ({ message, hasTime: hasPause(message, matches[index + 1]) })),
    keyOf: ({ message }) => message.idClient,
    noRefresh: 'costly',
  })

  return {
    found,
    async search(text: string) {
      keyword = text.trim()
      if (keyword) showLoading('搜索中...')
      await found.reload()
      hideLoading()
    },
  }
}
