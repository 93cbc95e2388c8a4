import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { ChatError, chatCodes, hasNoResponse, kits, whenConnected, type ChatClient, type ChatStore } from '@/platform/im'
import { currentUserId } from '@/utils/account'
import { resumeChats } from './chat'
import { checkOutcome } from './outcome'

interface Chats {
  store: ChatStore
  client: ChatClient
}

async function connectedChats(): Promise<Chats | undefined> {
  const isConnected = await whenConnected()
  const { $UIKitStore: store, $UIKitNIM: client } = kits
  return isConnected && store && client ? { store, client } : undefined
}

/**
 * Waits for the chat service's connection after a tap. Connecting takes a moment after a start or a loss of network.
 * Returns undefined when there is no connection, and shows a toast.
 */
export async function reachChats(): Promise<Chats | undefined> {
  const isWaiting = kits.$UIKitNIM?.connectState.value !== 'connected'
  if (isWaiting) {
    showLoading('连接中...')
    // The chats may not have been started yet.
    void resumeChats()
  }
  const chats = await connectedChats()
  if (isWaiting) hideLoading()
  if (!chats) toast('聊天还没有连接上，请稍后再试')
  return chats
}

/**
 * Returns the chat store for writing messages, which are queued while offline. Before the chats have started there is no store:
 * then shows a toast and returns undefined, and the caller must keep the user's text.
 */
export function getChatStore(): ChatStore | undefined {
  if (!kits.$UIKitStore) toast('聊天还没有连接上，请稍后再试')
  return kits.$UIKitStore
}

export interface ChatCall {
  /** The action's name for the user, such as "退群". */
  name: string
  /** Text of the loading indicator. Leave it out if the page shows its own. */
  loading?: string
  call(chats: Chats): Promise<unknown>
  /**
   * Checks whether the result exists; undefined when unknown. Called when there was no response, and after a refusal, because
   * another manager or the user's other phone may have done the same. Without this function, the call is repeated when its
   * response was lost: leave it out only for idempotent calls.
   */
  hasHappened?(chats: Chats): boolean | undefined | Promise<boolean | undefined>
  /** Text of the toast after a success. No toast without it. */
  successText?: string
  failureText: string
  /** Appends the chat service's error message to `failureText`. */
  showsReason?: boolean
  /** Returns a specific text for a known refusal. */
  explainRefusal?(reason: unknown): string | undefined
  /** How long the toast is shown, in ms. */
  duration?: number
}

/** Changes something at the chat service and shows the result in a toast. Returns true on success. */
export async function tellCall({
  name,
  loading,
  call,
  hasHappened,
  successText,
  failureText,
  showsReason,
  explainRefusal,
  duration,
}: ChatCall): Promise<boolean> {
  const me = currentUserId()
  const chats = await reachChats()
  if (!chats) return false

  let reason: unknown
  async function attempt(now: Chats): Promise<boolean | undefined> {
    if (loading) showLoading(loading, { mask: true })
    try {
      await call(now)
      return true
    } catch (error) {
      reason = error
      return hasNoResponse(error) ? undefined : false
    } finally {
      if (loading) hideLoading()
    }
  }
  const check = async (now: Chats) => (hasHappened ? hasHappened(now) : attempt(now))

  let isDone = await attempt(chats)
  if (isDone === false && hasHappened) isDone = (await check(chats).catch(() => false)) ?? false
  // The account has changed during the call.
  if (currentUserId() !== me) return false
  isDone ??= await checkOutcome(name, async () => {
    const now = await connectedChats()
    return now && check(now).catch(() => undefined)
  })
  if (isDone === undefined) return false

  const explanation = explainRefusal?.(reason)
  if (isDone) {
    if (successText) toast(successText, { icon: 'success', duration })
  } else if (!explanation && showsReason && reason instanceof Error) toast(failureText + reason.message, { duration: duration ?? 2500 })
  else toast(explanation ?? failureText, { icon: 'error', duration })
  return isDone
}

const groupRefusals: Readonly<Record<number, string>> = {
  [chatCodes.notFound]: '该群聊已解散',
  [chatCodes.teamFull]: '该群已满员',
  [chatCodes.noRight]: '您暂无权限操作',
}

/** Explains why the chat service has refused a call about a group. */
export function readGroupRefusal(reason: unknown): string | undefined {
  if (!(reason instanceof Error)) return undefined
  if (reason.message.includes('The number of people in the team has reached the upper limit')) return groupRefusals[chatCodes.teamFull]
  return reason instanceof ChatError ? groupRefusals[reason.code] : undefined
}
