import { openPages, type Moves } from '@/platform/pages'
import type { CabinetCard } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { openChat } from '@/services/openChat'
import { tellOutcome } from '@/services/outcome'
import { createSingleFlight } from '@/utils/timing'

/** Where a card goes: a person, or a group. */
export interface ChatTarget {
  scene: string
  to: string
}

/** Puts a card into a chat, and goes there. */
export const createCardSender = (page: Moves, { scene, to }: ChatTarget) =>
  createSingleFlight(async ({ cabinetId }: CabinetCard) => {
    const target = scene === 'p2p' ? { targetUserIDS: [to] } : { targetTidS: [to] }
    if (!(await tellOutcome(cardApi.showCabientToUser({ cabinetIds: String(cabinetId), content: '发送了一张卡片', ...target })))) return
    // Cards are mostly chosen from the chat itself, which lies beneath.
    if (openPages().at(-2)?.route === 'pages/message/chat/index') await page.back()
    else await openChat(page, `${scene === 'p2p' ? 'p2p' : 'team'}-${to}`)
  })
