import { cardsOf, codeOf } from '@/components/chat/card/serverCard'
import { kits } from '@/platform/im'
import { openPages, type Moves } from '@/platform/pages'
import type { CabinetCard } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { openChat } from '@/services/openChat'
import { createMoneyAction } from '@/services/outcome'
import { dataOf, MessageCode } from '@/utils/cardData'

/** Where a card goes: a person, or a group. */
export interface ChatTarget {
  scene: string
  to: string
}

interface Posting {
  cabinetId: number
  /** The time of the chat's last message before it; until the chats have come, of the sending itself. */
  after: number
}

/** Has the backend post a card into a chat, each once: without a reply the chat is read. */
export function createCardPosting({ scene, to }: ChatTarget, content: string, done: () => unknown) {
  const isPerson = scene === 'p2p'
  const sessionId = `${isPerson ? 'p2p' : 'team'}-${to}`
  const post = createMoneyAction<Posting>({
    name: '发送',
    about: ({ cabinetId }) => cabinetId,
    content: () => '',
    send: ({ cabinetId }) =>
      cardApi.showCabientToUser({ cabinetIds: String(cabinetId), content, ...(isPerson ? { targetUserIDS: [to] } : { targetTidS: [to] }) }),
    async hasHappened({ cabinetId, after }) {
      const messages = await kits.$UIKitStore?.msgStore.getHistoryMsgActive({ sessionId, limit: 20 }).catch(() => undefined)
      return messages?.some(
        (message) =>
          message.flow === 'out' &&
          message.time > after &&
          codeOf(message) === MessageCode.cards &&
          cardsOf(dataOf(message)).some((card) => card.cabinetId === cabinetId),
      )
    },
    done,
  })
  return {
    send: ({ cabinetId }: CabinetCard) =>
      post({ cabinetId, after: kits.$UIKitStore?.sessionStore.sessions.get(sessionId)?.lastMsg?.time ?? kits.$UIKitNIM?.now() ?? 0 }),
    get busy() {
      return post.busy
    },
  }
}

/** Puts a card into a chat, and goes there. */
export const createCardSender = (page: Moves, target: ChatTarget) =>
  createCardPosting(target, '发送了一张卡片', async () => {
    // Cards are mostly chosen from the chat itself, which lies beneath.
    if (openPages().at(-2)?.route === 'pages/message/chat/index') await page.back()
    else await openChat(page, `${target.scene === 'p2p' ? 'p2p' : 'team'}-${target.to}`)
  })
