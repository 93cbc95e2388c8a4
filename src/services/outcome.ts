import { shallowReactive } from 'vue'
import { confirm, hideLoading, showLoading, toast } from '@/platform/dialogs'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { isUnanswered, type ApiResponse, type Reply } from '@/serve/operation'
import { accountKey } from '@/utils/account'
import { noteUserChange } from '@/utils/userChanges'
import { createSingleFlight, pollUntil } from '@/utils/timing'

/**
 * Awaits an idempotent request and shows a toast when it succeeded or got no response. Returns true on success. The request
 * client has already shown refusals.
 */
export async function tellOutcome(request: Reply<unknown>, success = ''): Promise<boolean> {
  const reply = await request
  noteUserChange()
  if (isUnanswered(reply)) toast('网络异常，请重试')
  if (reply?.resultCode !== 200) return false
  if (success) toast(success, { icon: 'success' })
  return true
}

/** True when the requested change has happened, false when not. A text tells the user what has happened instead. */
export type Outcome = boolean | string

/** After this time without a result, the user is asked whether to check again: without a network, each check takes long to fail. */
const retryLimitMs = 5000

/**
 * Checks a few times whether something has happened, because payments may take a moment. If that stays unknown, asks the user
 * whether to check again. Returns undefined when the user declines.
 */
export async function checkOutcome<Found extends Outcome>(
  name: string,
  hasHappened: () => Promise<Found | undefined>,
): Promise<Found | undefined> {
  const answer: { found?: Found } = {}
  const start = performance.now()
  showLoading(`正在查询${name}结果...`)
  const isSettled = () => Boolean(answer.found) || performance.now() - start >= retryLimitMs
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
  return (await confirm(question)) ? checkOutcome(name, hasHappened) : undefined
}

interface MoneyAction<Request, Result> {
  /** The action's name for the user, such as "支付". */
  name: string | ((request: Request) => string)
  /** Describes the request in messages, such as "￥19.99". */
  detail?: (request: Request) => string
  /** What the request is about, such as an order number. While its result is unknown, requests about other things stay possible. */
  subject?: (request: Request) => string | number
  /** The part of the request that the user has chosen. Default: the whole request. */
  content?: (request: Request) => unknown
  /** Stores the request under this name, per account, until its result is known, also over a restart. Not for requests with secrets. */
  storageName?: string
  send: (request: Request) => Reply<Result>
  /**
   * Loads the current state and compares it with everything that was requested. Returns undefined after a failure. The same
   * change by another person doesn't count.
   */
  hasHappened: (request: Request) => Promise<Outcome | undefined>
  /** The result may appear in lists only after some time. If it wasn't found, it is looked up once more before the next request. */
  mayAppearLate?: boolean
  /** Called after a success. `data` is missing if the response was lost: reload what the page shows. */
  done: (data: Result | undefined, request: Request) => unknown
  /**
   * Called when an earlier request turns out to have succeeded after the user has entered a different one. The new request isn't
   * sent, and its form stays open. Default: `done`.
   */
  earlierDone?: (request: Request) => unknown
  /** Called when nothing was changed: the backend has refused the request (`reply`), or doesn't know it (no `reply`). */
  failed?: (reply: ApiResponse<Result> | undefined, request: Request) => unknown
}

interface Unanswered<Request> {
  request: Request
  /** Missing for a request restored from storage, which then never equals a new one. */
  content?: string
  /** True when the result wasn't found but may still appear. */
  isMissed?: boolean
}

/**
 * Creates a function for an action that moves money or cards. It runs one request at a time. After a request without a response,
 * it looks up the result before it sends another. `unknown` is true until the result is known.
 */
export function createMoneyAction<Request = void, Result = unknown>(action: MoneyAction<Request, Result>) {
  const {
    name,
    detail,
    subject = () => '',
    content = (request) => request,
    send,
    hasHappened,
    mayAppearLate = false,
    done,
    failed,
  } = action
  const { earlierDone = (request) => done(undefined, request) } = action
  const textOf = (request: Request) => JSON.stringify(content(request)) ?? ''

  const storageKey = action.storageName && `${action.storageName}-${accountKey()}`
  const kept = storageKey ? getStorage<Request>(storageKey) : undefined
  const unanswered = shallowReactive(
    new Map<string | number, Unanswered<Request>>(kept === undefined ? [] : [[subject(kept), { request: kept }]]),
  )

  function forget(request: Request) {
    unanswered.delete(subject(request))
    if (storageKey) removeStorage(storageKey)
  }

  async function lookUp(request: Request, isEarlier = false) {
    const called = typeof name === 'string' ? name : name(request)
    const described = detail ? `${called} ${detail(request)} ` : called
    const found = await checkOutcome(called, () => hasHappened(request))
    if (found === undefined) return
    if (found || !mayAppearLate) forget(request)
    else unanswered.set(subject(request), { request, content: textOf(request), isMissed: true })
    const tell = (title: string, text: string) => confirm({ title, content: text, confirmText: '知道了', showCancel: false })
    if (found === true && isEarlier) {
      // Awaited, because `earlierDone` may close the page and this dialog with it.
      await tell(`上次${described}已提交`, '本次填写的内容尚未提交，请核对后再决定是否继续')
      return void (await earlierDone(request))
    }
    if (found === true) return void (await done(undefined, request))
    void tell(isEarlier ? `没有查到上次${described.trim()}` : `没有查到这次${called}`, found || '请核对后再决定是否重试')
    await failed?.(undefined, request)
  }

  const act = createSingleFlight(async (request: Request) => {
    const earlier = unanswered.get(subject(request))
    const isGone = earlier?.isMissed && (await hasHappened(earlier.request)) === false
    if (earlier && !isGone) return lookUp(earlier.request, earlier.content !== textOf(request))
    const sent = { request, content: textOf(request) }
    // Stored first, because the app may be closed before the response arrives.
    if (storageKey) setStorage(storageKey, request)
    const reply = await send(request)
    noteUserChange()
    if (isUnanswered(reply)) {
      unanswered.set(subject(request), sent)
      return lookUp(request)
    }
    forget(request)
    if (reply?.resultCode === 200) await done(reply.data, request)
    else await failed?.(reply, request)
  })

  return Object.defineProperty(act, 'unknown', { get: () => unanswered.size > 0 }) as typeof act & { readonly unknown: boolean }
}
