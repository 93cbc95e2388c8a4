import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { whenUntouched } from '@/platform/fingers'
import { isUnanswered, saysGone, type ApiResponse, type LoadOptions, type Loaded } from '@/serve/operation'
import { attempt, pageOptions, silentOptions } from '@/serve/request'
import { useFollowing, type Refreshed, type NoRefreshReason } from './useFollowing'

/**
 * - `first`: on its way, or not asked for yet
 * - `ready`: here
 * - `failed`: it did not come; `refusal` may say why
 * - `missing`: the backend has answered, and there is none
 */
export type RecordState = 'first' | 'ready' | 'failed' | 'missing'

export interface RecordOptions<Data, Item extends object> {
  /** Asks for it, and tells each operation how. What several operations tell together is put into the reply of the first. */
  load(loadOptions: LoadOptions): Loaded<Data>
  /** What of the data the page is about, if not all. Data may be missing in a success: nothing here means that there is no such record. */
  read?(data: Data | undefined): Item | null | undefined
  /** What it is about: an id, a period. When it changes, the record leaves and another one is asked for. */
  query?: () => unknown
  /** Nothing is asked for before this holds. */
  when?: () => boolean
  /** Somebody waits for this user, or the user's money is at stake: it is polled while it is seen. */
  pollWhile?(item: Item): boolean
  /** Why it is not even looked at again when its page or the app comes back, as all others are, and what isn't here. */
  noRefresh?: NoRefreshReason
}

export interface LoadedRecord<Item extends object> {
  /** Here while the state is `ready`. It is changed with `update` alone. */
  readonly data: Item | undefined
  readonly state: RecordState
  /** What the backend said when it refused last; empty when there was no reply. */
  readonly refusal: string
  /** The last refresh failed, or was refused: what stands here may have changed. */
  readonly outdated: boolean
  /** Another question: takes the record away and starts over. True once the new one is here. */
  reload(): Promise<boolean>
  /** The same question again; joins a request that runs. The record stays if it fails. */
  refresh(): Promise<boolean>
  /** The user has changed something: asks again, and drops the answer of a request that runs and may not know it yet. */
  renew(): Promise<boolean>
  /** Writes down what the backend has agreed to. */
  update(change: Partial<Item> | ((item: Item) => Item)): void
}

/** What it takes to draw a record, wherever it comes from. */
export type ShownRecord<Item extends object> = Pick<LoadedRecord<Item>, 'data' | 'state' | 'refusal'> & { reload(): unknown }

/** One record of the backend, for `RecordView` to draw. */
export function useRecord<Data, Item extends object = Data & object>(options: RecordOptions<Data, Item>): LoadedRecord<Item> {
  const { load, query, when = () => true, pollWhile, noRefresh } = options
  const read = options.read ?? ((data: Data | undefined) => data as Item | undefined)
  const data = shallowRef<Item>()
  const state = ref<RecordState>('first')
  const refusal = ref('')
  const outdated = ref(false)

  // Requests are numbered: an answer counts only while its request is the newest.
  let newest = 0
  let running: Promise<boolean> | undefined
  let isOver = false

  function ask(): Promise<boolean> {
    newest += 1
    running = when() ? work(newest) : undefined
    return running ?? Promise.resolve(false)
  }

  async function work(own: number): Promise<boolean> {
    // What a page changes in one go is one question.
    await Promise.resolve()
    const reply = own === newest ? await attempt(() => load(pageOptions)) : undefined
    // Whoever waits for it waits for the newest.
    if (own !== newest) return running ?? false
    running = undefined
    if (reply?.resultCode === 200) return take(reply)
    refusal.value = reply?.message ?? ''
    outdated.value = data.value !== undefined
    if (!outdated.value) state.value = 'failed'
    // The record that stays hides it; a refusal has been shown.
    else if (isUnanswered(reply)) toast('刷新失败，请检查网络后重试')
    return false
  }

  function take(reply: ApiResponse<Data>) {
    const found = read(reply.data) ?? undefined
    // What is the same stays the same object: nothing is drawn anew.
    if (JSON.stringify(found) !== JSON.stringify(data.value)) data.value = found
    state.value = found === undefined ? 'missing' : 'ready'
    refusal.value = ''
    outdated.value = false
    return found !== undefined
  }

  /** In the background. */
  async function refreshSilently(): Promise<Refreshed> {
    if (running) return running
    if (isOver || !when() || (noRefresh && data.value !== undefined)) return true
    const own = newest
    const reply = await attempt(() => load(silentOptions))
    await whenUntouched()
    // The user has changed something meanwhile.
    if (own !== newest) return refreshSilently()
    // A refusal, an empty success or no reply leaves everything as it is.
    const before = data.value
    if (reply?.resultCode === 200 && (reply.data !== undefined || before === undefined)) take(reply)
    else if (saysGone(reply)) {
      data.value = undefined
      state.value = 'failed'
      refusal.value = reply?.message ?? ''
      outdated.value = false
    } else return false
    return data.value === before || 'changed'
  }

  function reload() {
    data.value = undefined
    state.value = 'first'
    outdated.value = false
    return ask()
  }

  const renew = () => (data.value === undefined ? reload() : ask())
  const refresh = () => running ?? renew()

  function update(change: Partial<Item> | ((item: Item) => Item)) {
    if (data.value === undefined) return
    data.value = typeof change === 'function' ? change(data.value) : { ...data.value, ...change }
    // An answer that is on its way may not know it.
    if (running) void ask()
    else newest += 1
  }

  if (query) watch(() => JSON.stringify(query()), reload)
  watch(when, (isAsked) => isAsked && data.value === undefined && void refresh(), { immediate: true })
  useFollowing(refreshSilently, { when, pollWhile: pollWhile && (() => data.value !== undefined && pollWhile(data.value)) })
  onScopeDispose(() => {
    isOver = true
    newest += 1
    running = undefined
  })

  return {
    get data() {
      return data.value
    },
    get state() {
      return state.value
    },
    get refusal() {
      return refusal.value
    },
    get outdated() {
      return outdated.value
    },
    reload,
    refresh,
    renew,
    update,
  }
}
