import { asRecord, asText, readJson, type Read } from '@/platform/records'

const asBroadcast = asRecord({
  title: asText,
  content: asText,
  /** URLs, joined by commas. */
  img: asText,
  /** Opened with `runEventUrl` on tap. */
  eventUrl: asText,
  eventName: asText,
})
export type Broadcast = Read<typeof asBroadcast>

/** Reads a notice to all users from the text of its message. */
export const readBroadcast = (body: unknown) => readJson(body, asBroadcast)
