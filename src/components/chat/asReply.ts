import type { Loaded } from '@/serve/operation'

/** What the chat service answers, in the form that lists take from the backend. */
export async function asReply<Data>(call: Promise<Data> | undefined): Loaded<Data> {
  const data = await call?.catch(() => undefined)
  return data && { resultCode: 200, message: '', data }
}
