import { shallowRef } from 'vue'
import { createId } from '../id'
import { openSocket } from '../socket'
import { isOnline, onAppShow, onNetworkChange } from '../system'
import { ChatError, codes, type CallFrame, type CallName, type Push, type ReplyFrame, type Result, type Sent } from './protocol'

export type ConnectState = 'disconnected' | 'connecting' | 'connected'
export type Ask = <Name extends CallName>(call: Name, data: Sent<Name>) => Promise<Result<Name>>

interface PendingCall {
  frame: CallFrame
  timer: ReturnType<typeof setTimeout>
  resolve(data: unknown): void
  reject(error: ChatError): void
}

interface ConnectionOptions {
  url: string
  /** Makes the first calls on each new socket, such as signing in. All other calls wait until it resolves. */
  handshake(ask: Ask): Promise<void>
  onPush(push: Push): void
  /** Called when the server rejects the token. The connection is then closed. */
  onWrongToken?(): void
}

const replyTimeoutMs = 15_000
const pingIntervalMs = 25_000
const pingTimeoutMs = 7_000
/** Ms without a response after which the socket is checked with a ping. */
const slowReplyMs = 4_000
/** Ms to wait for a socket to open. Some networks drop packets without ever reporting an error. */
const connectTimeoutMs = 10_000
/** Failed attempts that still count as "connecting". After these the state is "disconnected", while attempts go on. */
const maxQuickAttempts = 3

/**
 * A connection that restores itself. Unanswered calls are sent again on the next socket. The server runs each call
 * only once, by its id.
 */
export function createConnection({ url, handshake, onPush, onWrongToken }: ConnectionOptions) {
  // Initially "connecting", so that calls made before `connect()` wait instead of failing.
  const state = shallowRef<ConnectState>('connecting')
  const pendingCalls = new Map<string, PendingCall>()
  let socket: ReturnType<typeof openSocket> | undefined
  let wanted = false
  let failedAttempts = 0
  let receivedFrames = 0
  let retry: ReturnType<typeof setTimeout> | undefined
  let pingTimer: ReturnType<typeof setTimeout> | undefined
  let slowReplyTimer: ReturnType<typeof setTimeout> | undefined
  let stopListening: (() => void)[] = []

  function post(call: CallName, data: unknown, time: number, atOnce: boolean): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const frame = { id: createId(), call, data } as CallFrame
      const timer = setTimeout(() => {
        pendingCalls.delete(frame.id)
        reject(new ChatError(codes.timeout, '请求超时'))
      }, time)
      pendingCalls.set(frame.id, { frame, timer, resolve, reject })
      if (atOnce) socket?.send(JSON.stringify(frame))
    })
  }

  const ask = (async (call: CallName, data: unknown) => {
    if (state.value === 'disconnected') throw new ChatError(codes.notConnected, '网络未连接')
    const isNow = state.value === 'connected'
    if (isNow) slowReplyTimer ??= setTimeout(() => void check(), slowReplyMs)
    return post(call, data, replyTimeoutMs, isNow)
  }) as Ask

  function receive(text: string) {
    // oxlint-disable-next-line no-restricted-properties -- the frame comes from the chat server; `readMessage` checks what users wrote
    const frame = JSON.parse(text) as ReplyFrame | Push
    const call = 'push' in frame ? undefined : pendingCalls.get(frame.id)
    if (call) {
      pendingCalls.delete(call.frame.id)
      clearTimeout(call.timer)
    }
    // Any data proves that the socket works.
    receivedFrames += 1
    clearSlowReplyTimer()
    if (pendingCalls.size > 0) slowReplyTimer = setTimeout(() => void check(), slowReplyMs)
    if ('push' in frame) return onPush(frame)
    if (!call) return
    if (frame.error) call.reject(new ChatError(frame.error.code, frame.error.message))
    else call.resolve(frame.data)
  }

  function clearSlowReplyTimer() {
    clearTimeout(slowReplyTimer)
    slowReplyTimer = undefined
  }

  /** Rejects the calls that belong to the lost socket, such as signing in. The next socket makes its own. */
  function rejectHandshake() {
    for (const [id, { frame, timer, reject }] of pendingCalls) {
      if (frame.call !== 'signIn' && frame.call !== 'visit' && frame.call !== 'ping') continue
      pendingCalls.delete(id)
      clearTimeout(timer)
      reject(new ChatError(codes.notConnected, '连接已断开'))
    }
  }

  function leaveSocket() {
    const old = socket
    socket = undefined
    clearTimeout(pingTimer)
    clearSlowReplyTimer()
    old?.close()
    rejectHandshake()
  }

  function handleLoss() {
    leaveSocket()
    if (!wanted) return
    failedAttempts += 1
    const givesUp = failedAttempts > maxQuickAttempts || !isOnline()
    state.value = givesUp ? 'disconnected' : 'connecting'
    if (givesUp) rejectAll('网络未连接')
    clearTimeout(retry)
    retry = setTimeout(openNextSocket, Math.min(15_000, 250 * 2 ** Math.min(failedAttempts, 6)))
  }

  function keepAlive() {
    clearTimeout(pingTimer)
    pingTimer = setTimeout(() => void check(), pingIntervalMs)
  }

  /** Sends a ping, because sockets can look open although the phone has changed its network. */
  async function check() {
    const checked = socket
    const framesBefore = receivedFrames
    try {
      await post('ping', undefined, pingTimeoutMs, true)
      if (checked === socket) keepAlive()
    } catch {
      if (!checked || checked !== socket) return
      if (receivedFrames > framesBefore) keepAlive()
      else handleLoss()
    }
  }

  function openNextSocket() {
    clearTimeout(retry)
    leaveSocket()
    // From now on calls are accepted, and sent after signing in.
    state.value = 'connecting'
    const current = openSocket(url, {
      onOpen: () => void open(),
      onMessage: (text: string) => {
        if (current === socket) receive(text)
      },
      onClose: () => {
        if (current === socket) handleLoss()
      },
    })
    socket = current
    retry = setTimeout(() => current === socket && handleLoss(), connectTimeoutMs)

    async function open() {
      if (current !== socket) return
      clearTimeout(retry)
      try {
        await handshake(((call: CallName, data: unknown) => post(call, data, replyTimeoutMs, true)) as Ask)
      } catch (error) {
        if (current !== socket) return
        if (error instanceof ChatError && error.code === codes.wrongToken) {
          disconnect()
          return onWrongToken?.()
        }
        return handleLoss()
      }
      if (current !== socket) return
      failedAttempts = 0
      state.value = 'connected'
      for (const { frame } of pendingCalls.values()) current.send(JSON.stringify(frame))
      keepAlive()
    }
  }

  function rejectAll(reason: string) {
    for (const { timer, reject } of pendingCalls.values()) {
      clearTimeout(timer)
      reject(new ChatError(codes.notConnected, reason))
    }
    pendingCalls.clear()
  }

  /** Also called when the user taps "try again". */
  function connect() {
    if (state.value === 'connected') return
    if (!wanted) stopListening = [onNetworkChange((online: boolean) => (online ? reconnectNow() : handleLoss())), onAppShow(reconnectNow)]
    wanted = true
    failedAttempts = 0
    state.value = 'connecting'
    openNextSocket()
  }

  function reconnectNow() {
    if (state.value === 'connected') void check()
    else connect()
  }

  function disconnect() {
    wanted = false
    clearTimeout(retry)
    for (const stop of stopListening.splice(0)) stop()
    leaveSocket()
    rejectAll('已退出登录')
    state.value = 'disconnected'
  }

  return { state, ask, connect, disconnect }
}
