import { computed, shallowReactive, shallowRef, watch } from 'vue'
import type { ListState, ScrolledRows } from '@/components/list/usePagedList'
import { ChatError, chatCodes, kits, readExtension, type IMMessage } from '@/platform/im'
import { useSessionStore } from '@/store/session'
import { recordCards } from '../card/cardStates'
import { isHidden } from '../card/serverCard'
import { hasPause } from './messageRules'

export interface MessageEntry {
  message: IMMessage
  /** The time is shown above the message. */
  hasTime: boolean
}

/** The quoted message; "noFind" when it is recalled or not loaded. */
export type Quote = IMMessage | 'noFind' | undefined

const pageSize = 15
/** Number of stored messages that are added to the list at once. */
const renderStep = 200

/** The visible messages of a chat, newest first. Older ones load on demand. */
export function useMessages(sessionId: string) {
  const store = () => kits.$UIKitStore?.msgStore
  const all = computed(() => store()?.getMsg(sessionId) ?? [])
  const state = shallowRef<ListState>('first')

  // The device may store thousands of messages: show the newest first, and the others while scrolling.
  const postponedLimit = shallowRef(Math.max(0, all.value.length - renderStep))
  const postponedCount = computed(() => Math.min(postponedLimit.value, Math.max(0, all.value.length - renderStep)))

  const entries = new WeakMap<IMMessage, MessageEntry>()
  const rows = computed(() => {
    const shown: MessageEntry[] = []
    let before: IMMessage | undefined
    for (const message of all.value.slice(postponedCount.value)) {
      if (isHidden(message)) continue
      const hasTime = hasPause(message, before)
      const known = entries.get(message)
      // Keep the same object, so that unchanged rows don't render again.
      const entry = known?.hasTime === hasTime ? known : { message, hasTime }
      if (entry !== known) entries.set(message, entry)
      shown.push(entry)
      before = message
    }
    return shown.reverse()
  })
  const keys = computed<string[]>((old) => {
    const now = rows.value.map(({ message }) => message.idClient)
    return old?.length === now.length && now.every((key, index) => key === old[index]) ? old : now
  })

  async function load(isNewest: boolean) {
    if (state.value === 'more') return false
    state.value = 'more'
    const count = keys.value.length
    try {
      for (let oldest = isNewest ? undefined : all.value.find(({ idServer }) => idServer); ;) {
        const page =
          (await store()?.getHistoryMsgActive({
            sessionId,
            endTime: oldest ? (oldest.place ?? oldest.time) : Date.now(),
            lastMsgId: oldest?.idServer,
            limit: pageSize,
          })) ?? []
        oldest = page.at(-1)
        const isEnd = page.length < pageSize
        state.value = isEnd ? 'end' : 'more'
        // Continue after pages with only hidden messages: otherwise the list would seem to have ended.
        if (isEnd || keys.value.length > count || isNewest) break
      }
      if (state.value === 'more') state.value = 'idle'
      return true
    } catch (error) {
      // Former members of a group can't load more, but still see the stored messages.
      state.value = error instanceof ChatError && error.code === chatCodes.noRight ? 'end' : 'failed'
      return false
    }
  }

  async function loadMore() {
    if (postponedCount.value === 0) return load(!all.value.some(({ idServer }) => idServer))
    // Continue after steps with only hidden messages.
    for (const count = keys.value.length; postponedCount.value > 0 && keys.value.length === count;)
      postponedLimit.value = Math.max(0, postponedCount.value - renderStep)
    return true
  }
  watch(
    () => kits.$UIKitStore?.connectStore.connectState,
    (connection) => {
      if (connection === 'connected' && (state.value === 'first' || state.value === 'failed')) void load(state.value === 'first')
    },
    { immediate: true },
  )

  // After a long absence the chat is loaded anew and may have fewer old messages than before: allow loading them again.
  watch(
    () => all.value[0]?.time ?? 0,
    (oldest, before) => {
      if (state.value === 'end' && before && oldest > before) state.value = 'idle'
    },
  )

  const fetchedQuotes = shallowReactive(new Map<string, IMMessage>())
  const requestedQuotes = new Set<string>()
  function quoteOf({ ext }: IMMessage): Quote {
    const { idClient, scene, from, to, idServer, time } = readExtension({ ext }).yxReplyMsg ?? {}
    if (!idClient) return undefined
    const quoted = all.value.find((message) => message.idClient === idClient) ?? fetchedQuotes.get(idClient)
    if (quoted) return quoted.type === 'custom' && quoted.attach?.type === 'beReCallMsg' ? 'noFind' : quoted
    if (scene && from && to && idServer && time && !requestedQuotes.has(idClient)) {
      requestedQuotes.add(idClient)
      store()
        ?.getMsgByIdServerActive({ reqMsgs: [{ scene, from, to, idServer, time }] })
        .then(
          ([found]) => found && fetchedQuotes.set(idClient, found),
          () => requestedQuotes.delete(idClient),
        )
    }
    return 'noFind'
  }

  watch(
    all,
    (messages) => {
      recordCards(messages)
      const last = messages.at(-1)
      // A person who writes has read all earlier messages.
      if (last?.flow === 'in') useSessionStore().updateMSgs([{ idClient: last.idClient, msgReceiptTime: last.time, sessionId }])
    },
    { immediate: true },
  )

  const list: ScrolledRows<MessageEntry> = {
    get rows() {
      return rows.value
    },
    get keys() {
      return keys.value
    },
    get state() {
      return postponedCount.value > 0 ? 'idle' : state.value
    },
    outdated: false,
    loadMore,
  }
  return { list, quoteOf }
}
