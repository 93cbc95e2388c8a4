import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { ChatError, chatCodes, isLost, kits, whenConnected, type ChatClient, type ChatStore } from '@/platform/im'
import { currentUserId } from '@/utils/account'
import { resumeChats } from './chat'
import { findOut } from './outcome'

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
 * For whatever a tap asks of the chats: right after a start, and after a dead spot, they take a moment to connect.
 * Nothing when they can't be reached, which the user has been told.
 */
export async function reachChats(): Promise<Chats | undefined> {
  const isWaiting = kits.$UIKitNIM?.connectState.value !== 'connected'
  if (isWaiting) {
    showLoading('连接中...')
    // They may never have started.
    void resumeChats()
  }
  const chats = await connectedChats()
  if (isWaiting) hideLoading()
  if (!chats) toast('聊天还没有连接上，请稍后再试')
  return chats
}

/**
 * For whatever is written: it goes out when it can, and only has to know who writes. Nothing as long as nobody does,
 * which the user has been told: what they wrote stays where it is.
 */
export function chatsAtHand(): ChatStore | undefined {
  if (!kits.$UIKitStore) toast('聊天还没有连接上，请稍后再试')
  return kits.$UIKitStore
}

export interface ChatCall {
  /** What the user calls it, such as "退群". */
  name: string
  /** Shown while it runs, where nothing else does. */
  loading?: string
  call(chats: Chats): Promise<unknown>
  /**
   * Whether things stand as they were wanted; nothing when nobody can say. Asked when there was no reply, and after a
   * refusal: another manager, or the user's other phone, may have been quicker. Without this the call is made again
   * when its reply got lost: for what may come twice without harm.
   */
  stands?(chats: Chats): boolean | undefined | Promise<boolean | undefined>
  /** A success without this speaks for itself. */
  done?: string
  failed: string
  /** What the chat service says of a failure follows. */
  explained?: boolean
  /** A refusal that has words of its own. */
  known?(reason: unknown): string | undefined
  /** ms */
  duration?: number
}

/** Has the chat service change something, and tells the user what became of it. True when it counts. */
export async function tellCall({ name, loading, call, stands, done, failed, explained, known, duration }: ChatCall): Promise<boolean> {
  const me = currentUserId()
  const chats = await reachChats()
  if (!chats) return false

  let reason: unknown
  async function make(now: Chats): Promise<boolean | undefined> {
    if (loading) showLoading(loading, { mask: true })
    try {
      await call(now)
      return true
    } catch (error) {
      reason = error
      return isLost(error) ? undefined : false
    } finally {
      if (loading) hideLoading()
    }
  }
  const look = async (now: Chats) => (stands ? stands(now) : make(now))

  let isDone = await make(chats)
  if (isDone === false && stands) isDone = (await look(chats).catch(() => false)) ?? false
  // Whoever has signed out meanwhile asks for nothing any more.
  if (currentUserId() !== me) return false
  isDone ??= await findOut(name, async () => {
    const now = await connectedChats()
    return now && look(now).catch(() => undefined)
  })
  if (isDone === undefined) return false

  const own = known?.(reason)
  if (isDone) {
    if (done) toast(done, { icon: 'success', duration })
  } else if (!own && explained && reason instanceof Error) toast(failed + reason.message, { duration: duration ?? 2500 })
  else toast(own ?? failed, { icon: 'error', duration })
  return isDone
}

const groupRefusals: Readonly<Record<number, string>> = {
  [chatCodes.notFound]: '该群聊已解散',
  [chatCodes.teamFull]: '该群已满员',
  [chatCodes.noRight]: '您暂无权限操作',
}

/** What it means that the chat service refuses something about a group. */
export function readGroupRefusal(reason: unknown): string | undefined {
  if (!(reason instanceof Error)) return undefined
  if (reason.message.includes('The number of people in the team has reached the upper limit')) return groupRefusals[chatCodes.teamFull]
  return reason instanceof ChatError ? groupRefusals[reason.code] : undefined
}
