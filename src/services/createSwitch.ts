import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { dataOf, isUnanswered, type Reply } from '@/serve/operation'
import { noteUserChange } from '@/utils/userChanges'

interface SwitchOptions<State> {
  /** Sends the request. `id`: of the person or item to change. The response may contain the new state. */
  send: (id: number, on: boolean) => Reply<State>
  /** Loads the current state. Leave this function out if the request is idempotent. */
  read?: (id: number) => Reply<State>
  /** Any truthy or falsy value: backends send true or 1, and may omit false. */
  isOn: (state: State) => unknown
}

/** Limits the requests when the backend keeps reporting the opposite state. */
const maxRequests = 4

/**
 * Creates a function that switches something on or off, such as following a user. The function reaches the wanted state even if
 * another phone has changed the state meanwhile, if the request only toggles the state, or if a response was lost. It sends one
 * request at a time for each id; after several taps, the last one counts. Returns the final state, or undefined when unknown.
 */
export function createSwitch<State>({ send, read, isOn }: SwitchOptions<State>) {
  const wantedStates = shallowReactive(new Map<number, boolean>())
  const running = new Map<number, Promise<State | undefined>>()
  /** Ids whose state is unknown. Load the state first: another request might undo the earlier one. */
  const unknownIds = new Set<number>()

  async function loadState(id: number): Promise<State | undefined> {
    unknownIds.add(id)
    const state = read && dataOf(await read(id))
    if (state !== undefined) unknownIds.delete(id)
    else toast('网络异常，请重试')
    return state
  }

  async function sendUntilReached(id: number): Promise<State | undefined> {
    let state: State | undefined
    if (read && unknownIds.has(id)) {
      state = await loadState(id)
      if (state === undefined) return undefined
    }
    for (let count = 0; count < maxRequests; count++) {
      const isWanted = wantedStates.get(id) ?? false
      if (state !== undefined && Boolean(isOn(state)) === isWanted) break
      const reply = await send(id, isWanted)
      noteUserChange()
      if (reply && reply.resultCode !== 200 && !isUnanswered(reply)) break
      const now = dataOf(reply) ?? (await loadState(id))
      if (now === undefined) break
      state = now
    }
    return state
  }

  function switchTo(id: number, on: boolean): Promise<State | undefined> {
    wantedStates.set(id, on)
    const end =
      running.get(id) ??
      sendUntilReached(id).finally(() => {
        running.delete(id)
        wantedStates.delete(id)
      })
    running.set(id, end)
    return end
  }

  return Object.assign(switchTo, {
    /** The state that is being requested, or undefined while no request is running. */
    requestedState: (id: number) => wantedStates.get(id),
  })
}

/** Like `createSwitch`, for requests that contain the wanted state. A success means that the state was reached. */
export const createPlainSwitch = (request: (id: number, on: boolean) => Reply<unknown>) =>
  createSwitch<{ isOn: boolean; message: string }>({
    async send(id, isOn) {
      const reply = await request(id, isOn)
      return reply && { ...reply, data: reply.resultCode === 200 ? { isOn, message: reply.message } : undefined }
    },
    isOn: (state) => state.isOn,
  })
