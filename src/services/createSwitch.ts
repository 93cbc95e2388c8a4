import { toast } from '@/platform/dialogs'
import { dataOf, type Reply } from '@/serve/operation'

interface SwitchOptions<State, Before> {
  /** `id`: of the person or thing that is meant. A success may say nothing. */
  send: (id: number, before: Before) => Reply<State>
  /** Looks up how it stands. */
  read: (id: number) => Reply<State>
}

/**
 * For a request that both switches something on and off again: sent once more after no reply, it would take itself back.
 * So that is looked up instead. Resolves with how it stands then; with nothing when the backend refused, or nobody can say.
 */
export function createSwitch<State, Before = void>({ send, read }: SwitchOptions<State, Before>) {
  const running = new Set<number>()
  /** Whether the last switch took place is not known. */
  const unclear = new Set<number>()

  return async (id: number, before: Before): Promise<State | undefined> => {
    if (running.has(id)) return undefined
    running.add(id)
    try {
      if (!unclear.has(id)) {
        const reply = await send(id, before)
        if (reply?.data || (reply && reply.resultCode !== 200)) return reply.data
        unclear.add(id)
      }
      const state = dataOf(await read(id))
      if (state) unclear.delete(id)
      else toast('网络异常，请重试')
      return state
    } finally {
      running.delete(id)
    }
  }
}
