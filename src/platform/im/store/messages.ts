import { createId } from '../../id'
import { TransportError } from '../../http'
import { asUnknown, asListOf, asMapOf, asNumber, asRecord, or, type Read } from '../../records'
import { getStorage, setStorage } from '../../storage'
import type { ChatClient } from '../client'
import { asMessage, type IMMessage } from '../messages'
import { createOutbox } from '../outbox'
import {
  ChatError,
  codes,
  hasNoResponse,
  recallTime,
  type HistoryQuery,
  type MessageAttach,
  type MessageType,
  type Scene,
  type SentMessage,
  type Unchecked,
} from '../protocol'
import { cleanAttach, readMessage, recallNoticeOf } from '../reading'
import type { ChatLog } from './chatLog'
import { createFiles } from './files'
import type { Sessions } from './sessions'

export type SendHook = (message: IMMessage, type: MessageType) => Promise<IMMessage>

interface Target {
  scene: Scene
  to: string
}

type Extension = Record<string, unknown>

interface Content {
  type: MessageType
  body?: string
  attach?: MessageAttach
  ext?: Extension
}

/** The part of a message that replies refer to. */
type ReplyReference = Pick<IMMessage, 'scene' | 'from' | 'to' | 'idServer' | 'time'>

const asUnsent = asRecord(
  {
    message: asMessage,
    /** When the user tapped "send", by the phone's clock. */
    since: or(asNumber, 0),
  },
  'message',
)
type Unsent = Read<typeof asUnsent>

/** Ms until a message that can't be delivered counts as failed. */
const sendTimeoutMs = 120_000
/** Delay between attempts while connected, in ms. When offline, the next connection triggers the retry. */
const retryDelayMs = 2000
/** Ms that texts wait for the upload of a picture or video sent before them. */
const fileWaitMs = 5000

/** True when a request may be repeated: there was no response. The server accepts each message only once. */
const isRetryable = (error: unknown) => error instanceof TransportError || hasNoResponse(error)

export function createMessages(client: ChatClient, log: ChatLog, sessions: Sessions, sendMsgBefore?: SendHook) {
  const me = client.options.account
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const replies = new Map<string, IMMessage>()
  const recalling = new Set<string>()
  const outbox = createOutbox(`unsent ${me} `, asUnsent, ({ message }) => message.time)
  const files = createFiles(client, outbox.has)
  /** The previous send. Messages are sent one at a time, so that none overtakes one that has to be repeated. */
  let lastSend: Promise<unknown> = Promise.resolve()
  /** Functions that resume sending after the next sign-in. */
  let resumeCallbacks: (() => void)[] = []
  /** True once the chat list is loaded. Adding an unsent message before that would show a list with only its chat. */
  let areChatsLoaded = false
  let isClosed = false

  function delay(ms: number, run: () => void) {
    const timer = setTimeout(() => {
      timers.delete(timer)
      run()
    }, ms)
    timers.add(timer)
  }

  function put(message: IMMessage) {
    log.put(message.sessionId, [message])
    return message
  }

  function changeLast(idClient: string, message: IMMessage) {
    const session = sessions.changeLast(idClient, message)
    if (session) client.emit('updateSession', session)
  }

  function changeAttach(idClient: string, change: MessageAttach) {
    const message = log.find(idClient)
    if (message) put({ ...message, attach: { ...message.attach, ...change } })
  }

  function draft({ scene, to }: Target, { type, body = '', attach, ext }: Content): IMMessage {
    const sessionId = `${scene}-${to}`
    const reply = replies.get(sessionId)
    const canReply = type === 'text' || type === 'image' || type === 'video'
    if (type === 'text') replies.delete(sessionId)
    const all: Extension = { ...ext, ...(reply && canReply && { yxReplyMsg: referTo(reply) }) }
    return {
      idClient: createId(),
      idServer: '',
      sessionId,
      scene,
      to: String(to),
      target: String(to),
      from: me,
      fromNick: '',
      fromClientType: 'Web',
      time: nextTime(sessionId),
      type,
      body,
      flow: 'out',
      status: 'sending',
      ...(attach && { attach }),
      ...(Object.keys(all).length > 0 && { ext: JSON.stringify(all) }),
    }
  }

  /** A time after all loaded messages, until the server sets the real one. */
  const nextTime = (sessionId: string) => Math.max(client.now(), (log.list(sessionId).at(-1)?.time ?? 0) + 1)

  const referTo = ({ idClient, scene, from, to, idServer, time }: IMMessage) => ({ idClient, scene, from, to, idServer, time })

  /** Repeats `attempt` until it gets a response or the message has timed out. */
  async function retryUntilTimeout<Result>(since: number, attempt: () => Promise<Result>): Promise<Result> {
    for (;;) {
      try {
        return await attempt()
      } catch (error) {
        const left = since + sendTimeoutMs - Date.now()
        if (!isRetryable(error) || left <= 0 || isClosed) throw error
        await new Promise<void>((resume) => {
          resumeCallbacks.push(resume)
          delay(client.connectState.value === 'connected' ? Math.min(left, retryDelayMs) : left, resume)
        })
      }
    }
  }

  function enqueue<Result>(send: () => Promise<Result>): Promise<Result> {
    const sending = lastSend.then(send)
    lastSend = sending.catch(() => undefined)
    return sending
  }

  /** Sends a file message in order after its upload. If the upload takes too long, later messages go first. */
  async function enqueueWithFile<Result>(upload: Promise<true>, send: () => Promise<Result>): Promise<Result> {
    const signedIn = new Promise<void>(
      (resume) => void (client.connectState.value === 'connected' ? resume() : resumeCallbacks.push(resume)),
    )
    const tooLong = signedIn.then(() => new Promise<false>((end) => delay(fileWaitMs, () => end(false))))
    const isUp = Promise.race([upload, tooLong]).catch(() => false)
    const sent = await enqueue(async () => ((await isUp) ? send() : undefined))
    if (sent) return sent
    await upload
    return enqueue(send)
  }

  /** Shows an unsent message in its chat and stores it on the device. */
  function showUnsent(given: IMMessage, since: number): IMMessage {
    const message = put(files.show(given))
    outbox.put(message.idClient, { message, since })
    return message
  }

  /** Sends a message. It is shown in the chat at once, and stays there if it fails. `since` is when the user sent it. */
  async function deliver(given: IMMessage, since = Date.now()): Promise<IMMessage> {
    let message = showUnsent({ ...given, status: 'sending' }, since)
    if (areChatsLoaded) sessions.addMessage(message)
    const send = () => retryUntilTimeout(since, () => post(message))
    async function upload(): Promise<true> {
      message = await retryUntilTimeout(since, () => files.upload(message))
      outbox.put(message.idClient, { message, since })
      void files.drop(message)
      return true
    }
    try {
      return confirmSent(await (files.has(message) ? enqueueWithFile(upload(), send) : enqueue(send)))
    } catch (error) {
      // The store is closed. The message stays stored as pending for the next start.
      if (isClosed) throw error
      const current = log.find(message.idClient)
      // The server may have pushed the message back although the response got lost.
      if (current?.status === 'sent') return current
      // The chat was cleared meanwhile.
      if (!current) {
        forget(message)
        throw error
      }
      const refused = error instanceof ChatError && error.code === codes.blacklisted
      const failed = showUnsent({ ...message, status: refused ? 'refused' : 'sendFailed' }, since)
      changeLast(failed.idClient, failed)
      throw error
    }
  }

  async function post(message: IMMessage): Promise<Unchecked<SentMessage>> {
    const { idClient, scene, to, type, body, attach, ext, pushInfo } = sendMsgBefore ? await sendMsgBefore(message, message.type) : message
    return client.ask('sendMessage', { idClient, scene, to, type, body, attach: cleanAttach(attach), ext, pushInfo })
  }

  function confirmSent(sent: Unchecked<SentMessage>): IMMessage {
    const done = readMessage(sent, me)
    forget(done)
    delay(recallTime, () => changeAttach(done.idClient, { canRecall: undefined }))
    put({ ...done, attach: { ...done.attach, canRecall: true } })
    if (areChatsLoaded) sessions.addMessage(done)
    return done
  }

  /** Deletes the stored copy after the message was sent or its chat deleted. */
  function forget(message: IMMessage) {
    outbox.remove(message.idClient)
    void files.drop(message)
  }

  function sendFile(target: Target & { filePath: string }, type: MessageType, attach: MessageAttach, onUploadDone?: () => void) {
    const message = draft(target, { type, attach })
    files.add(message, { path: target.filePath, onUploadDone })
    return deliver(message)
  }

  const read = (sent: Parameters<typeof readMessage>[0][]) => sent.map((message) => readMessage(message, me))

  function merge(sessionId: string, messages: IMMessage[]) {
    // Loaded messages are only replaced if needed, because they have local fields such as `canRecall`.
    const isNews = (message: IMMessage) => {
      const known = log.find(message.idClient)
      return !known || known.status !== 'sent' || (message.recalled && !known.recalled)
    }
    const news = messages.filter(isNews)
    // A message from the server was sent successfully, even if its response got lost.
    for (const message of news) forget(message)
    if (news.length > 0) log.put(sessionId, news)
  }

  /** Continues sending a stored message after a restart, or marks it as failed if it has timed out. */
  async function restoreUnsent({ message: left, since }: Unsent) {
    const isFile = (left.type === 'image' || left.type === 'video') && !left.attach?.url?.startsWith('http')
    const message = isFile ? await files.restore(left) : left
    if (isClosed) return
    if (!message) return forget(left)
    if (message.status === 'sending' && Date.now() - since < sendTimeoutMs) return void deliver(message, since).catch(() => undefined)
    const failed = showUnsent({ ...message, status: message.status === 'refused' ? 'refused' : 'sendFailed' }, since)
    if (areChatsLoaded) sessions.addMessage(failed)
  }
  // Releases before 1.10 stored the unsent texts of all accounts in one record.
  const { [me]: earlier, ...ofOthers } = asMapOf(asUnknown)(getStorage('unsentTexts')) ?? {}
  if (earlier) setStorage('unsentTexts', ofOthers)
  for (const message of asListOf(asMessage)(earlier) ?? []) outbox.put(message.idClient, { message, since: message.time })
  void (async () => {
    // One after another, to keep their order although files take longer to load.
    for (const unsent of outbox.list()) await restoreUnsent(unsent)
  })()

  const msgStore = {
    /** The loaded messages of a chat, oldest first, or only those with the given client ids. */
    getMsg(sessionId: string, idClients?: string[]): readonly IMMessage[] {
      const all = log.list(sessionId)
      return idClients ? all.filter(({ idClient }) => idClients.includes(idClient)) : all
    },

    /** Loads a page of older messages, newest first, and adds them to the chat. */
    async getHistoryMsgActive({ endTime = 0, ...query }: HistoryQuery): Promise<IMMessage[]> {
      // If the phone's clock is slow, "now" would exclude the newest messages.
      const isNow = !query.lastMsgId && endTime > Date.now() - 10_000
      const messages = read(await client.ask('getHistory', { ...query, endTime: isNow ? 0 : endTime }))
      merge(query.sessionId, messages)
      return messages
    },

    getMsgByIdServerActive: async ({ reqMsgs }: { reqMsgs: ReplyReference[] }) =>
      read(await client.ask('getMessages', { idServers: reqMsgs.map(({ idServer }) => idServer) })),

    sendTextMsgActive: ({ body, ext, ...target }: Target & { body: string; ext?: Extension }) =>
      deliver(draft(target, { type: 'text', body, ext })),
    /**
     * `filePath` is the local URL of a picture, which is shown until the upload is done. `w` and `h` keep its size in
     * the chat constant.
     */
    sendImageMsgActive: ({ w, h, ...picture }: Target & Pick<MessageAttach, 'w' | 'h'> & { filePath: string }) =>
      sendFile(picture, 'image', { url: picture.filePath, w, h }),
    sendVideoMsgActive: ({ previewImg, ...video }: Target & { filePath: string; previewImg?: string }, onUploadDone?: () => void) =>
      sendFile(video, 'video', { previewImg }, onUploadDone),

    async resendMsgActive(message: IMMessage) {
      const known = log.find(message.idClient) ?? message
      return known.status === 'sending' ? known : deliver({ ...known, time: nextTime(known.sessionId) })
    },

    async forwardMsgActive({ msg, scene, to }: Target & { msg: IMMessage }, comment = '') {
      const forwarded = draft({ scene, to }, { type: msg.type, body: msg.body, attach: cleanAttach(msg.attach) })
      files.share(msg, forwarded)
      const sending = deliver(forwarded)
      // If the comment fails, it stays in the chat and can be sent again.
      const saying = comment.trim() && deliver(draft({ scene, to }, { type: 'text', body: comment })).catch(() => undefined)
      await Promise.all([sending, saying])
      return sending
    },

    async reCallMsgActive(message: IMMessage) {
      recalling.add(message.idClient)
      try {
        const { time } = await client.ask('recallMessage', { idServer: message.idServer })
        const canEdit = message.type === 'text' || message.type === 'custom'
        const idClient = recallNoticeOf(message.idClient)
        const { pushInfo: _push, ...rest } = message
        const attach = { type: 'reCallMsg', oldBody: message.body, ...(canEdit && { canEdit }) }
        const notice: IMMessage = { ...rest, idClient, time, place: message.place ?? message.time, type: 'custom', body: '', attach }
        log.replace(message, notice)
        changeLast(message.idClient, notice)
        if (canEdit) delay(recallTime, () => changeAttach(idClient, { canEdit: undefined }))
      } finally {
        recalling.delete(message.idClient)
      }
    },

    /** The next text in this chat replies to `message`, and so do pictures and videos sent before that text. */
    async replyMsgActive(message: IMMessage) {
      replies.set(message.sessionId, message)
    },
    async removeReplyMsgActive(sessionId: string) {
      replies.delete(sessionId)
    },

    /** Tells the other person that all messages up to this one were read. */
    sendMsgReceiptActive: ({ idClient }: IMMessage) => client.ask('sendReceipt', { idClient }),
  }

  return {
    msgStore,
    merge,
    /** True while this device recalls the message. `reCallMsgActive` then adds the notice itself. */
    isRecalling: (idClient: string) => recalling.has(idClient),
    /** Resumes sending after signing in. */
    resume() {
      const callbacks = resumeCallbacks
      resumeCallbacks = []
      for (const resume of callbacks) resume()
    },
    /** Adds unsent messages to the chat list, which the server sends without them. */
    addUnsentToChats() {
      areChatsLoaded = true
      for (const { message } of outbox.list()) {
        const last = sessions.sessions.get(message.sessionId)?.lastMsg
        const known = log.find(message.idClient)
        // The message was sent, but its response got lost.
        if (last?.idClient === message.idClient) merge(message.sessionId, [last])
        else if (known) sessions.addMessage(known)
      }
    },
    /** Deletes the failed messages of a chat that was cleared or deleted. */
    forgetFailed(sessionId: string) {
      for (const { message } of outbox.list()) if (message.sessionId === sessionId && message.status !== 'sending') forget(message)
    },
    clear() {
      isClosed = true
      this.resume()
      for (const timer of timers) clearTimeout(timer)
      timers.clear()
      replies.clear()
      files.clear()
    },
  }
}
