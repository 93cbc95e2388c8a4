import { shallowReactive } from 'vue'
import { confirm, hideLoading, showLoading, toast } from '@/platform/dialogs'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { isUnanswered, type ApiResponse, type Reply } from '@/serve/operation'
import { ownKey } from '@/utils/account'
import { noteUserChange } from '@/utils/userChanges'
import { createSingleFlight, pollUntil } from '@/utils/timing'

/** For what may be sent twice without harm: tells the user what became of it. True when it counts. Refusals have been explained already. */
export async function tellOutcome(request: Reply<unknown>, success = ''): Promise<boolean> {
  const reply = await request
  noteUserChange()
  if (isUnanswered(reply)) toast('网络异常，请重试')
  if (reply?.resultCode !== 200) return false
  if (success) toast(success, { icon: 'success' })
  return true
}

/** Whether something has happened; or what has happened in its place, as a sentence. */
export type Outcome = boolean | string

/** Ms after which nothing is asked again by itself: without a network each attempt takes its time to fail. */
const patience = 5000

/**
 * Asks a few times whether something has happened, as money may need a moment. While nobody can say, the user
 * decides whether to ask on; nothing when they leave it open.
 */
export async function findOut<Found extends Outcome>(
  name: string,
  hasHappened: () => Promise<Found | undefined>,
): Promise<Found | undefined> {
  const answer: { found?: Found } = {}
  const start = performance.now()
  showLoading(`正在查询${name}结果...`)
  const isSettled = () => Boolean(answer.found) || performance.now() - start >= patience
  const ask = async () => void (answer.found = (await hasHappened()) ?? answer.found)
  await pollUntil(isSettled, ask, hideLoading, 1000, 3)
  const { found } = answer
  if (found !== undefined) return found
  const question = {
    title: `暂时无法确认${name}结果`,
    content: `请检查网络后重新查询，无需再次${name}`,
    confirmText: '重新查询',
    cancelText: '稍后再看',
  }
  return (await confirm(question)) ? findOut(name, hasHappened) : undefined
}

interface MoneyAction<Request, Result> {
  /** What the user calls it, such as "支付". */
  name: string | ((request: Request) => string)
  /** Tells one from another where several are asked for in turn, such as "￥19.99". */
  detail?: (request: Request) => string
  /** What a request is about, such as an order number: others can go on while the outcome of one is unknown. */
  about?: (request: Request) => string | number
  /** What of a request the user decides. Without this all that it holds. */
  content?: (request: Request) => unknown
  /** Keeps an unknown request for the account under this name, also when its page has gone. It must hold no secret. */
  keptAs?: string
  send: (request: Request) => Reply<Result>
  /** Reads the state again, and compares all that was sent; nothing when that fails. What somebody else has done with the same thing is no success. */
  hasHappened: (request: Request) => Promise<Outcome | undefined>
  /** Lists may know of it only some time later: what was not found there is looked for once more before anything is sent again. */
  showsLate?: boolean
  /** Without `data` it counts all the same: read again what the page shows. */
  done: (data: Result | undefined, request: Request) => unknown
  /** An earlier request was done after all when the user asked for another one, which was not sent: its form stays open. Without this `done` follows. */
  doneBefore?: (request: Request) => unknown
  /** Nothing has moved: refused, or without a `reply` not known to the backend. */
  undone?: (reply: ApiResponse<Result> | undefined, request: Request) => unknown
}

interface Unanswered<Request> {
  request: Request
  /** Nothing for one of another page: no request is the same. */
  content?: string
  /** It was not found, and may still show. */
  isMissed?: boolean
}

/**
 * For what moves money or cards. It runs once at a time, and what got no reply is looked up before anything else is sent:
 * as long as its outcome is `unknown`, a further call only asks about it. Its success counts for the same request alone.
 */
export function createMoneyAction<Request = void, Result = unknown>(action: MoneyAction<Request, Result>) {
  const { name, detail, about = () => '', content = (request) => request, send, hasHappened, showsLate = false, done, undone } = action
  const { doneBefore = (request) => done(undefined, request) } = action
  const textOf = (request: Request) => JSON.stringify(content(request)) ?? ''

  const place = action.keptAs && `${action.keptAs}-${ownKey()}`
  const kept = place ? getStorage<Request>(place) : undefined
  const unanswered = shallowReactive(
    new Map<string | number, Unanswered<Request>>(kept === undefined ? [] : [[about(kept), { request: kept }]]),
  )

  function forget(request: Request) {
    unanswered.delete(about(request))
    if (place) removeStorage(place)
  }

  async function lookUp(request: Request, isEarlier = false) {
    const called = typeof name === 'string' ? name : name(request)
    const described = detail ? `${called} ${detail(request)} ` : called
    const found = await findOut(called, () => hasHappened(request))
    if (found === undefined) return
    if (found || !showsLate) forget(request)
    else unanswered.set(about(request), { request, content: textOf(request), isMissed: true })
    const tell = (title: string, text: string) => confirm({ title, content: text, confirmText: '知道了', showCancel: false })
    if (found === true && isEarlier) {
      // First: what follows may close the page, and the word with it.
      await tell(`上次${described}已提交`, '本次填写的内容尚未提交，请核对后再决定是否继续')
      return void (await doneBefore(request))
    }
    if (found === true) return void (await done(undefined, request))
    void tell(isEarlier ? `没有查到上次${described.trim()}` : `没有查到这次${called}`, found || '请核对后再决定是否重试')
    await undone?.(undefined, request)
  }

  const act = createSingleFlight(async (request: Request) => {
    const earlier = unanswered.get(about(request))
    const isGone = earlier?.isMissed && (await hasHappened(earlier.request)) === false
    if (earlier && !isGone) return lookUp(earlier.request, earlier.content !== textOf(request))
    const sent = { request, content: textOf(request) }
    // The app may be closed before the reply comes.
    if (place) setStorage(place, request)
    const reply = await send(request)
    noteUserChange()
    if (isUnanswered(reply)) {
      unanswered.set(about(request), sent)
      return lookUp(request)
    }
    forget(request)
    if (reply?.resultCode === 200) await done(reply.data, request)
    else await undone?.(reply, request)
  })

  return Object.defineProperty(act, 'unknown', { get: () => unanswered.size > 0 }) as typeof act & { readonly unknown: boolean }
}
