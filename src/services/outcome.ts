import { shallowReactive } from 'vue'
import { confirm, hideLoading, showLoading, toast } from '@/platform/dialogs'
import { isUnanswered, type ApiResponse, type Reply } from '@/serve/operation'
import { createSingleFlight, sleep } from '@/utils/timing'

/** For what may be sent twice without harm: tells the user what became of it. True when it counts. Refusals have been explained already. */
export async function tellOutcome(request: Reply<unknown>, success = ''): Promise<boolean> {
  const reply = await request
  if (isUnanswered(reply)) toast('网络异常，请重试')
  if (reply?.resultCode !== 200) return false
  if (success) toast(success, { icon: 'success' })
  return true
}

/** Ms after which nothing is asked again by itself: without a network each attempt takes its time to fail. */
const patience = 5000

/**
 * Asks a few times whether something has happened, as money may need a moment. While nobody can say, the user
 * decides whether to ask on; nothing when they leave it open.
 */
export async function findOut(name: string, hasHappened: () => Promise<boolean | undefined>): Promise<boolean | undefined> {
  let found: boolean | undefined
  const start = performance.now()
  showLoading(`正在查询${name}结果...`)
  try {
    for (let attempt = 0; attempt < 3 && !found && performance.now() - start < patience; attempt++) {
      if (attempt > 0) await sleep(1000)
      found = (await hasHappened()) ?? found
    }
  } finally {
    hideLoading()
  }
  if (found !== undefined) return found
  const question = { title: `暂时无法确认${name}结果`, content: `请检查网络后重新查询，无需再次${name}`, confirmText: '重新查询', cancelText: '稍后再看' }
  return (await confirm(question)) ? findOut(name, hasHappened) : undefined
}

interface MoneyAction<Request, Result> {
  /** What the user calls it, such as "支付". */
  name: string | ((request: Request) => string)
  /** What a request is about, such as an order number: others can go on while the outcome of one is unknown. */
  about?: (request: Request) => string | number
  send: (request: Request) => Reply<Result>
  /** Reads the state again; nothing when that fails. */
  hasHappened: (request: Request) => Promise<boolean | undefined>
  /** Without `data` it counts all the same: read again what the page shows. */
  done: (data: Result | undefined, request: Request) => unknown
  /** Nothing has moved: refused, or without a `reply` not known to the backend. */
  undone?: (reply: ApiResponse<Result> | undefined, request: Request) => unknown
}

/**
 * For what moves money or cards. It runs once at a time, and what got no reply is looked up before anything else is sent:
 * as long as its outcome is `unknown`, a further call only asks about it.
 */
export function createMoneyAction<Request = void, Result = unknown>({ name, about = () => '', send, hasHappened, done, undone }: MoneyAction<Request, Result>) {
  const unanswered = shallowReactive(new Map<string | number, { request: Request }>())

  async function lookUp(request: Request) {
    const called = typeof name === 'string' ? name : name(request)
    const found = await findOut(called, () => hasHappened(request))
    if (found === undefined) return
    unanswered.delete(about(request))
    if (found) return void (await done(undefined, request))
    void confirm({ title: `没有查到这次${called}`, content: '请核对后再决定是否重试', confirmText: '知道了', showCancel: false })
    await undone?.(undefined, request)
  }

  const act = createSingleFlight(async (request: Request) => {
    const earlier = unanswered.get(about(request))
    if (earlier) return lookUp(earlier.request)
    const reply = await send(request)
    if (isUnanswered(reply)) {
      unanswered.set(about(request), { request })
      await lookUp(request)
    } else if (reply?.resultCode === 200) await done(reply.data, request)
    else await undone?.(reply, request)
  })

  return Object.defineProperty(act, 'unknown', { get: () => unanswered.size > 0 }) as typeof act & { readonly unknown: boolean }
}
