import { asRecord, asText, readJson, type Read } from '@/platform/records'

const asBroadcast = asRecord({
  title: asText,
  content: asText,
  /** Addresses, joined by commas. */
  img: asText,
  /** For `runEventUrl`. */
  eventUrl: asText,
  eventName: asText,
})
export type Broadcast = Read<typeof asBroadcast>

/** What the platform tells everybody, from the text of its message. */
export const readBroadcast = (body: unknown) => readJson(body, asBroadcast)
