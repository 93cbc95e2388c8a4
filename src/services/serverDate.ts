import { sendRequest, type HttpReply } from '@/platform/http'
import { settings } from '@/settings'
import { globalData } from '@/utils/globalData'
import { useUserStore } from '@/store/user'

/** Device times before and after a request, and the server's time in its response (0 if missing). All in ms. */
export interface ServerTimeSample {
  requestDate: number
  responseDate: number
  serverDate: number
}

export interface ServerOffsetResult {
  date?: number
  /** Server clock minus device clock, in ms. */
  offset?: number
  uncertainty: number
}

/** Slower responses are ignored, because the measured difference would be too inaccurate. */
const maxDurationMs = 5000

function readServerTime({ body }: HttpReply): number {
  const reply = body as { resultCode?: number; data?: { serverTime?: number } | null } | null
  return reply?.resultCode === 200 ? Number(reply.data?.serverTime) || 0 : 0
}

/** Doesn't use the request client, which needs a sign-in and would add to the measured time. */
export async function fetchServerTimeSample(): Promise<ServerTimeSample> {
  const requestDate = Date.now()
  try {
    const reply = await sendRequest({ url: `${settings.apiBase}/api/v2/systemConfig/serverTime`, method: 'GET', timeout: maxDurationMs })
    return { requestDate, responseDate: Date.now(), serverDate: readServerTime(reply) }
  } catch (error) {
    throw new Error(`请求失败: ${error instanceof Error ? error.message : String(error)}`, { cause: error })
  }
}

/** Measures the difference between server and device clock, for `serverNow()` and the settings page. Never rejects. */
export async function getServerOffset({ fetchSample = fetchServerTimeSample } = {}): Promise<ServerOffsetResult> {
  const sample = await fetchSample().catch(() => undefined)
  const duration = sample ? sample.responseDate - sample.requestDate : 0
  if (!sample?.serverDate || duration > maxDurationMs) return { uncertainty: Number.MAX_VALUE }
  const offset = sample.serverDate - (sample.requestDate + duration / 2)
  globalData.serverTimeOffset = offset
  useUserStore().setServerOffset(offset)
  return { date: sample.serverDate, offset, uncertainty: duration / 2 + 500 }
}
