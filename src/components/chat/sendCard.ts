import { cardsOf, codeOf } from '@/components/chat/card/serverCard'
import { kits } from '@/platform/im'
import { openPages, type Moves } from '@/platform/pages'
import type { CabinetCard } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { openChat } from '@/services/openChat'
import { createMoneyAction } from '@/services/outcome'
import { cardDataOf, MessageCode } from '@/utils/cardData'

/** A person or a group. */
export interface ChatTarget {
  scene: string
  to: string
}

interface Posting {
  cabinetId: number
  /** Time in ms of the chat's last message before the request; the current time if the chats haven't loaded. */
  after: number
}

/** Has the backend post a card into a chat. After a lost response, the chat's history shows whether the card was posted. */
export function createCardPosting({ scene, to }: ChatTarget, content: string, done: () => unknown) {
  const isPerson = scene === 'p2p'
  const sessionId = `${isPerson ? 'p2p' : 'team'}-${to}`
  const post = createMoneyAction<Posting>({
    name: '发送',
    subject: ({ cabinetId }) => cabinetId,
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
          cardsOf(cardDataOf(message)).some((card) => card.cabinetId === cabinetId),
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

/** Posts a card into a chat and opens this chat. */
export const createCardSender = (page: Moves, target: ChatTarget) =>
  createCardPosting(target, '发送了一张卡片', async () => {
    // Usually this page was opened from the chat, which is still below it.
    if (openPages().at(-2)?.route === 'pages/message/chat/index') await page.back()
    else await openChat(page, `${target.scene === 'p2p' ? 'p2p' : 'team'}-${target.to}`)
  })
