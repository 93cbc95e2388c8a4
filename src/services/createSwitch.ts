import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { dataOf, isUnanswered, type Reply } from '@/serve/operation'
import { noteUserChange } from '@/utils/userChanges'

interface SwitchOptions<State> {
  /** Asks for it; `id`: of the person or thing that is meant. A success may say how it stands then, or nothing. */
  send: (id: number, on: boolean) => Reply<State>
  /** Looks up how it stands; nothing where a request may be sent twice without harm. */
  read?: (id: number) => Reply<State>
  /** Any form of yes and no: backends send true or 1, and leave out what is not so. */
  isOn: (state: State) => unknown
}

/** Nobody waits for a backend that goes on saying the opposite. */
const mostRequests = 4

/**
 * For whatever is on or off. It is told what the user wants, as the button said, and ends there: also when another phone
 * was quicker, when the request only turns over what it finds, and when its reply got lost. One request at a time for
 * each thing, and the last wish counts. Resolves with how it stands then; with nothing when nobody can say.
 */
export function createSwitch<State>({ send, read, isOn }: SwitchOptions<State>) {
  const wishes = shallowReactive(new Map<number, boolean>())
  const running = new Map<number, Promise<State | undefined>>()
  /** How they stand is not known: a request could take back what an earlier one did. */
  const unclear = new Set<number>()

  async function look(id: number): Promise<State | undefined> {
    unclear.add(id)
    const state = read && dataOf(await read(id))
    if (state !== undefined) unclear.delete(id)
    else toast('网络异常，请重试')
    return state
  }

  async function work(id: number): Promise<State | undefined> {
    let state: State | undefined
    if (read && unclear.has(id)) {
      state = await look(id)
      if (state === undefined) return undefined
    }
    for (let count = 0; count < mostRequests; count++) {
      const wish = wishes.get(id) ?? false
      if (state !== undefined && Boolean(isOn(state)) === wish) break
      const reply = await send(id, wish)
      noteUserChange()
      if (reply && reply.resultCode !== 200 && !isUnanswered(reply)) break
      const now = dataOf(reply) ?? (await look(id))
      if (now === undefined) break
      state = now
    }
    return state
  }

  function turn(id: number, on: boolean): Promise<State | undefined> {
    wishes.set(id, on)
    const end =
      running.get(id) ??
      work(id).finally(() => {
        running.delete(id)
        wishes.delete(id)
      })
    running.set(id, end)
    return end
  }

  return Object.assign(turn, {
    /** What is being asked for; nothing while it stands as it does. */
    wish: (id: number) => wishes.get(id),
  })
}

/** The same for a request that names what is wanted: a success means that it is so. */
export const createPlainSwitch = (request: (id: number, on: boolean) => Reply<unknown>) =>
  createSwitch<{ isOn: boolean; message: string }>({
    async send(id, isOn) {
      const reply = await request(id, isOn)
      return reply && { ...reply, data: reply.resultCode === 200 ? { isOn, message: reply.message } : undefined }
    },
    isOn: (state) => state.isOn,
  })
