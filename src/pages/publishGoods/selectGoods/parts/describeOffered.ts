import { canChoose, takesOffers, withOffer } from '@/components/cabinet/cardRules'
import { cabinetApi, type CabinetCard, type CabinetCardUpdate } from '@/serve/cabinet'
import { dataOf, isUnanswered, type Current } from '@/serve/operation'
import { CardStatus } from '@/serve/records/cabinet'
import { joinChange } from '@/services/joinChange'
import { isMe } from '@/utils/account'

type Change = Current<CabinetCardUpdate>

/**
 * What is sent to put cards on offer, or take them off: `bit` of their `switchSt`. Those that were sold or listed meanwhile
 * are left out, or they would hold up the others. Nothing when nobody can say how they stand.
 */
export async function describeOffered(
  cards: readonly CabinetCard[],
  bit: 1 | 2,
  isOffered: (card: CabinetCard) => boolean,
): Promise<Change[] | undefined> {
  const changes = await Promise.all(
    cards.map(async (card) => {
      const { cabinetId, switchSt } = card
      const reply = await cabinetApi.getCardLibraryDetail({ cabinetId })
      const now = dataOf(reply)
      const isHeld = now && isMe(now.userId) && !takesOffers(now) && canChoose(now)
      if (!isHeld && !isUnanswered(reply)) return []
      return joinChange({
        before: card,
        read: () => Promise.resolve(reply),
        fill: (stored) => ({ isOn: (stored.switchSt & bit) > 0, switchSt: stored.switchSt }),
        form: { isOn: isOffered(card), switchSt },
        body: (fields) => ({ cabinetId, switchSt: withOffer(fields.switchSt, fields.isOn, bit), status: CardStatus.listed }),
      })
    }),
  )
  return changes.includes(undefined) ? undefined : changes.flatMap((change) => change ?? [])
}
