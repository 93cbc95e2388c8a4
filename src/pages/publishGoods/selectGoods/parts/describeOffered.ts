import { withOffer } from '@/components/card/cardRules'
import { cabinetApi, type CabinetCard, type CabinetCardUpdate } from '@/serve/cabinet'
import type { Current } from '@/serve/operation'
import { AccessSearch, CardAccess, CardStatus, freeCards } from '@/serve/records/cabinet'
import { joinChange } from '@/services/joinChange'
import { tellOutcome } from '@/services/outcome'
import { currentUserId } from '@/utils/account'

interface Offered {
  changes: Current<CabinetCardUpdate>[]
  /** Cards that can't change: sold, deleted, in a trade or listed for offers. They would block the changes to the others. */
  left: CabinetCard[]
}

/** The changes that offer cards or withdraw them, by `bit` of their `switchSt`. Undefined when the current state can't be loaded. */
export async function describeOffered(
  cards: readonly CabinetCard[],
  bit: 1 | 2,
  isOffered: (card: CabinetCard) => boolean,
): Promise<Offered | undefined> {
  const offered: Offered = { changes: [], left: [] }
  if (!cards.length) return offered
  const reading = cabinetApi.getGroupDetail({
    pageNumber: 1,
    pageSize: Math.max(10, cards.length),
    userID: currentUserId(),
    ...freeCards,
    switchSt: `${CardAccess.hidden},${AccessSearch.shown}`,
    topCabinetIds: cards.map(({ cabinetId }) => cabinetId).join(),
  })
  if (!(await tellOutcome(reading))) return undefined
  const free = (await reading)?.data?.cardCabinet ?? []
  for (const card of cards) {
    const { cabinetId, switchSt } = card
    const data = free.find((other) => other.cabinetId === cabinetId)
    const change =
      data &&
      (await joinChange({
        before: card,
        read: () => Promise.resolve({ resultCode: 200, message: '', data }),
        fill: (stored) => ({ isOn: (stored.switchSt & bit) > 0, switchSt: stored.switchSt }),
        form: { isOn: isOffered(card), switchSt },
        body: (fields) => ({ cabinetId, switchSt: withOffer(fields.switchSt, fields.isOn, bit), status: CardStatus.listed }),
      }))
    if (change) offered.changes.push(change)
    else offered.left.push(card)
  }
  return offered
}
