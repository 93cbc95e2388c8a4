import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { whenUntouched } from '@/platform/userInput'
import { isUnanswered, isNotFound, type ApiResponse, type LoadOptions, type Loaded } from '@/serve/operation'
import { attempt, pageOptions, silentOptions } from '@/serve/request'
import { useAutoRefresh, type RefreshResult, type NoRefreshReason } from './useAutoRefresh'

/**
 * - `first`: loading for the first time, or not requested yet
 * - `ready`: loaded
 * - `failed`: the request failed; `refusal` can hold the backend's message
 * - `missing`: the backend responded, but there is no such record
 */
export type RecordState = 'first' | 'ready' | 'failed' | 'missing'

export interface RecordOptions<Data, Item extends object> {
  /** Requests the data, passing `loadOptions` to every operation. With several operations, merge their data into the first response. */
  load(loadOptions: LoadOptions): Loaded<Data>
  /** Picks the record from the response's data, which can be missing. Returns nothing when there is no such record. */
  read?(data: Data | undefined): Item | null | undefined
  /** The parameters of the request, such as an id. When they change, the record is removed and loaded anew. */
  query?: () => unknown
  /** Sends no request until this returns true. */
  when?: () => boolean
  /**
   * Polls while this returns true and the page is visible. Only for records where another person waits for this user, or the user's
   * money is at stake.
   */
  pollWhile?(item: Item): boolean
  /** Turns background refreshes off, for this reason. A record that failed to load is still retried. */
  noRefresh?: NoRefreshReason
}

export interface LoadedRecord<Item extends object> {
  /** Set while the state is `ready`. Change it only with `update`. */
  readonly data: Item | undefined
  readonly state: RecordState
  /** The backend's message after a failed request; empty when there was no response. */
  readonly refusal: string
  /** The last refresh failed: the data shown can be outdated. */
  readonly outdated: boolean
  /** Removes the record and loads it anew. Returns true on success. */
  reload(): Promise<boolean>
  /** Loads the record again, or joins the running request. Keeps the old record on failure. */
  refresh(): Promise<boolean>
  /** Loads the record again after a change by the user. Drops the response of a running request, which may not contain the change. */
  renew(): Promise<boolean>
  /** Changes the record locally, after the backend has confirmed the change. */
  update(change: Partial<Item> | ((item: Item) => Item)): void
}

/** The part of a record that `RecordView` needs, whatever its source. */
export type ShownRecord<Item extends object> = Pick<LoadedRecord<Item>, 'data' | 'state' | 'refusal'> & { reload(): unknown }

/** Loads one record of the backend, for `RecordView` to show. */
export function useRecord<Data, Item extends object = Data & object>(options: RecordOptions<Data, Item>): LoadedRecord<Item> {
  const { load, query, when = () => true, pollWhile, noRefresh } = options
  const read = options.read ?? ((data: Data | undefined) => data as Item | undefined)
  const data = shallowRef<Item>()
  const state = ref<RecordState>('first')
  const refusal = ref('')
  const outdated = ref(false)

  // Only the response to the newest request counts.
  let newestId = 0
  let running: Promise<boolean> | undefined
  let isDisposed = false

  function startRequest(): Promise<boolean> {
    newestId += 1
    running = when() ? request(newestId) : undefined
    return running ?? Promise.resolve(false)
  }

  async function request(requestId: number): Promise<boolean> {
    // Several changes in one tick lead to a single request.
    await Promise.resolve()
    const reply = requestId === newestId ? await attempt(() => load(pageOptions)) : undefined
    // Callers of the old request get the result of the newest one.
    if (requestId !== newestId) return running ?? false
    running = undefined
    if (reply?.resultCode === 200) return applyResponse(reply)
    refusal.value = reply?.message ?? ''
    outdated.value = data.value !== undefined
    if (!outdated.value) state.value = 'failed'
    // The old record stays visible, so the failure needs a toast. The request client has already shown refusals.
    else if (isUnanswered(reply)) toast('刷新失败，请检查网络后重试')
    return false
  }

  function applyResponse(reply: ApiResponse<Data>) {
    const found = read(reply.data) ?? undefined
    // Keeps the same object when nothing changed, to avoid a new render.
    if (JSON.stringify(found) !== JSON.stringify(data.value)) data.value = found
    state.value = found === undefined ? 'missing' : 'ready'
    refusal.value = ''
    outdated.value = false
    return found !== undefined
  }

  /** Refreshes in the background, without loading indicator or messages. */
  async function refreshSilently(): Promise<RefreshResult> {
    if (running) return running
    if (isDisposed || !when() || (noRefresh && data.value !== undefined)) return true
    const requestId = newestId
    const reply = await attempt(() => load(silentOptions))
    await whenUntouched()
    // The user has changed something meanwhile.
    if (requestId !== newestId) return refreshSilently()
    // Failures and successes without data keep the old record, unless the backend says that it was deleted.
    const before = data.value
    if (reply?.resultCode === 200 && (reply.data !== undefined || before === undefined)) applyResponse(reply)
    else if (isNotFound(reply)) {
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
    return startRequest()
  }

  const renew = () => (data.value === undefined ? reload() : startRequest())
  const refresh = () => running ?? renew()

  function update(change: Partial<Item> | ((item: Item) => Item)) {
    if (data.value === undefined) return
    data.value = typeof change === 'function' ? change(data.value) : { ...data.value, ...change }
    // A running request may not contain the change: repeat it.
    if (running) void startRequest()
    else newestId += 1
  }

  if (query) watch(() => JSON.stringify(query()), reload)
  watch(when, (isAsked) => isAsked && data.value === undefined && void refresh(), { immediate: true })
  useAutoRefresh(refreshSilently, { when, pollWhile: pollWhile && (() => data.value !== undefined && pollWhile(data.value)) })
  onScopeDispose(() => {
    isDisposed = true
    newestId += 1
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
