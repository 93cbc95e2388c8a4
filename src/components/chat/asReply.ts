import type { Loaded } from '@/serve/operation'

/** Wraps a result of the chat service as a backend response, for `usePagedList`. Returns undefined when the call fails. */
export async function asReply<Data>(call: Promise<Data> | undefined): Loaded<Data> {
  const data = await call?.catch(() => undefined)
  return data && { resultCode: 200, message: '', data }
}
