import { uploadForm } from '../../upload'
import { createId } from '../../id'
import { loadLocalFile } from '../../media'
import type { ChatClient } from '../client'
import { cleanAttach, readMessage, type IMMessage } from '../messages'
import { ChatError, codes, recallTime, type Draft, type HistoryQuery, type MessageAttach, type MessageType, type Scene, type SentMessage } from '../protocol'
import { recallNoticeOf, type ChatLog } from './chatLog'
import { createOutbox } from './outbox'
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

/** What is known of the message that another one answers. */
type ReplyReference = Pick<IMMessage, 'scene' | 'from' | 'to' | 'idServer' | 'time'>

/** So long a text waits for a connection before it counts as not sent. Files don't: they are large, and seen to be waiting. */
const textPatience = 120_000
/** An upload ends when nothing of it has gone out for so long. */
const uploadPause = 20_000

const isAway = (error: unknown): error is ChatError => error instanceof ChatError && (error.code === codes.notConnected || error.code === codes.timeout)

async function measurePicture(blob: Blob): Promise<Pick<MessageAttach, 'w' | 'h'>> {
  if (typeof createImageBitmap === 'undefined' || !blob.type.startsWith('image/')) return {}
  try {
    const picture = await createImageBitmap(blob)
    const size = { w: picture.width, h: picture.height }
    picture.close()
    return size
  } catch {
    return {}
  }
}

export function createMessages(client: ChatClient, log: ChatLog, sessions: Sessions, sendMsgBefore?: SendHook) {
  const me = client.options.account
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const replies = new Map<string, IMMessage>()
  /** Files that are not up yet, by client id: a second try needs them again. */
  const files = new Map<string, { path: string; onUploadDone?: () => void }>()
  const recalling = new Set<string>()
  const outbox = createOutbox(me)
  /** Texts that wait for the connection, in the order of writing. */
  let waiting: (() => void)[] = []
  let isOver = false

  function later(ms: number, run: () => void) {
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
    const answers = type === 'text' || type === 'image' || type === 'video'
    if (type === 'text') replies.delete(sessionId)
    const all: Extension = { ...ext, ...(reply && answers && { yxReplyMsg: referTo(reply) }) }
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

  /** Behind everything at hand, until the server gives the message its time. */
  const nextTime = (sessionId: string) => Math.max(client.now(), (log.list(sessionId).at(-1)?.time ?? 0) + 1)

  const referTo = ({ idClient, scene, from, to, idServer, time }: IMMessage) => ({ idClient, scene, from, to, idServer, time })

  async function upload(message: IMMessage): Promise<IMMessage> {
    const file = files.get(message.idClient)
    if (!file) return message
    const local = await loadLocalFile(file.path)
    const { size, blob } = local
    const known = /\.([a-z0-9]+)$/i.exec(local.name)?.[1]
    const ext = known ?? /\/(\w+)/.exec(blob.type)?.[1] ?? ''
    const name = known || !ext ? local.name : `${local.name}.${ext}`
    const { address, key, url } = await client.ask('prepareUpload', { name })
    const { status } = await uploadForm(address, { file: local, name: 'file', fields: { key } }, { timeout: uploadPause, onProgress() {} })
    if (status !== 200) throw new ChatError(status, '文件上传失败')
    files.delete(message.idClient)
    file.onUploadDone?.()
    return { ...message, attach: { ...message.attach, url, name, size, ext, ...(await measurePicture(blob)) } }
  }

  /** The same text may go out again: the service takes it once. */
  async function post(sent: Draft): Promise<SentMessage> {
    const end = Date.now() + textPatience
    for (;;) {
      try {
        return await client.ask('sendMessage', sent)
      } catch (error) {
        const left = end - Date.now()
        if (sent.type !== 'text' || !isAway(error) || left <= 0 || isOver) throw error
        // Connected, but unheard: nothing would end the waiting.
        if (error.code === codes.timeout) continue
        await new Promise<void>((goOn) => {
          waiting.push(goOn)
          later(left, goOn)
        })
      }
    }
  }

  /** The message stands in its chat at once, and stays there when it fails. */
  async function deliver(given: IMMessage): Promise<IMMessage> {
    let message = put({ ...given, status: 'sending' })
    sessions.follow(message)
    outbox.follow(message)
    try {
      message = await upload(message)
      const { idClient, scene, to, type, body, attach, ext, pushInfo } = sendMsgBefore ? await sendMsgBefore(message, message.type) : message
      const sent = await post({ idClient, scene, to, type, body, attach: cleanAttach(attach), ext, pushInfo })
      const done = readMessage(sent, me)
      outbox.follow(done)
      later(recallTime, () => changeAttach(idClient, { canRecall: undefined }))
      put({ ...done, attach: { ...done.attach, canRecall: true } })
      sessions.follow(done)
      return done
    } catch (error) {
      // The device keeps it as it was: on its way.
      if (isOver) throw error
      const current = log.find(message.idClient)
      // Its own echo may have arrived although the reply did not.
      if (current?.status === 'sent') {
        outbox.follow(current)
        return current
      }
      // Its chat was cleared meanwhile.
      if (!current) throw error
      const refused = error instanceof ChatError && error.code === codes.blacklisted
      const failed = put({ ...message, status: refused ? 'refused' : 'sendFailed', attach: withoutLocalFile(message) })
      outbox.follow(failed)
      changeLast(failed.idClient, failed)
      throw error
    }
  }

  /** What is not up yet has no address that others could open; it is still seen from the device. */
  function withoutLocalFile({ idClient, attach }: IMMessage): MessageAttach | undefined {
    const file = files.get(idClient)
    if (!file) return attach
    const { url: _local, ...rest } = attach ?? {}
    return { previewImg: file.path, ...rest }
  }

  function sendFile(target: Target & { filePath: string }, type: MessageType, attach: MessageAttach, onUploadDone?: () => void) {
    const message = draft(target, { type, attach })
    files.set(message.idClient, { path: target.filePath, onUploadDone })
    return deliver(message)
  }

  const read = (sent: Parameters<typeof readMessage>[0][]) => sent.map((message) => readMessage(message, me))

  function join(sessionId: string, messages: IMMessage[]) {
    // What is at hand may know more: that it can be taken back, for one.
    const isNews = (message: IMMessage) => {
      const known = log.find(message.idClient)
      return !known || known.status !== 'sent' || (message.recalled && !known.recalled)
    }
    const news = messages.filter(isNews)
    // The reply to a text may have got lost, though not the text.
    for (const message of news) outbox.follow(message)
    if (news.length > 0) log.put(sessionId, news)
  }

  const msgStore = {
    /** The messages of a chat at hand, oldest first, or of them those with the given client ids. */
    getMsg(sessionId: string, idClients?: string[]): readonly IMMessage[] {
      const all = log.list(sessionId)
      return idClients ? all.filter(({ idClient }) => idClients.includes(idClient)) : all
    },

    /** A page of older messages, newest first; they join the chat. */
    async getHistoryMsgActive({ endTime = 0, ...query }: HistoryQuery): Promise<IMMessage[]> {
      // "Now" by a clock that is slow would hide the newest ones.
      const isNow = !query.lastMsgId && endTime > Date.now() - 10_000
      const messages = read(await client.ask('getHistory', { ...query, endTime: isNow ? 0 : endTime }))
      join(query.sessionId, messages)
      return messages
    },

    getMsgByIdServerActive: async ({ reqMsgs }: { reqMsgs: ReplyReference[] }) =>
      read(await client.ask('getMessages', { idServers: reqMsgs.map(({ idServer }) => idServer) })),

    sendTextMsgActive: ({ body, ext, ...target }: Target & { body: string; ext?: Extension }) => deliver(draft(target, { type: 'text', body, ext })),
    /** `filePath`: of a chosen or taken picture. It is shown from there until the service has it. */
    sendImageMsgActive: (picture: Target & { filePath: string }) => sendFile(picture, 'image', { url: picture.filePath }),
    sendVideoMsgActive: ({ previewImg, ...video }: Target & { filePath: string; previewImg?: string }, onUploadDone?: () => void) =>
      sendFile(video, 'video', { previewImg }, onUploadDone),
    sendCustomMsgActive: ({ attach, body, ext, ...target }: Target & { attach: MessageAttach; body?: string; ext?: Extension }) =>
      deliver(draft(target, { type: 'custom', attach, body, ext })),

    resendMsgActive(message: IMMessage) {
      const known = log.find(message.idClient) ?? message
      const file = files.get(known.idClient)
      const attach = file && known.type === 'image' ? { ...known.attach, url: file.path } : known.attach
      return deliver({ ...known, attach, time: nextTime(known.sessionId) })
    },

    async forwardMsgActive({ msg, scene, to }: Target & { msg: IMMessage }, comment = '') {
      const forwarded = draft({ scene, to }, { type: msg.type, body: msg.body, attach: cleanAttach(msg.attach) })
      const file = files.get(msg.idClient)
      if (file) files.set(forwarded.idClient, { path: file.path })
      const sent = await deliver(forwarded)
      // Words that fail stand in that chat, to be sent again: the message itself has arrived.
      if (comment.trim()) await deliver(draft({ scene, to }, { type: 'text', body: comment })).catch(() => undefined)
      return sent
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
        if (canEdit) later(recallTime, () => changeAttach(idClient, { canEdit: undefined }))
      } finally {
        recalling.delete(message.idClient)
      }
    },

    /** The next text to the chat answers this message. */
    async replyMsgActive(message: IMMessage) {
      replies.set(message.sessionId, message)
    },
    async removeReplyMsgActive(sessionId: string) {
      replies.delete(sessionId)
    },

    /** Tells the other side that everything up to this message was read. */
    sendMsgReceiptActive: ({ idClient }: IMMessage) => client.ask('sendReceipt', { idClient }),
  }

  return {
    msgStore,
    join,
    /** Taken back here: the call's own reply puts the notice. */
    isRecalling: (idClient: string) => recalling.has(idClient),
    /** Signed in again. */
    goOn() {
      const texts = waiting
      waiting = []
      for (const goOn of texts) goOn()
    },
    /** Texts that an earlier run of the app left: those on their way go on, as long as their writer may still expect it. */
    takeUp() {
      for (const text of outbox.texts()) {
        const known = log.find(text.idClient)
        const last = sessions.sessions.get(text.sessionId)?.lastMsg
        if (last?.idClient === text.idClient) outbox.follow(last)
        // The chats came anew, without what stands unsent in them.
        else if (known) sessions.follow(known)
        else if (text.status === 'sending' && client.now() - text.time < textPatience) deliver(text).catch(() => undefined)
        else {
          const failed = put({ ...text, status: text.status === 'refused' ? 'refused' : 'sendFailed' })
          sessions.follow(failed)
          outbox.follow(failed)
        }
      }
    },
    forget: outbox.forget,
    clear() {
      isOver = true
      this.goOn()
      for (const timer of timers) clearTimeout(timer)
      timers.clear()
      replies.clear()
      files.clear()
    },
  }
}

export type Messages = ReturnType<typeof createMessages>
