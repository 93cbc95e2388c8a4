import { withOffer } from '@/components/card/cardRules'
import { cabinetApi, type CabinetCard, type CabinetCardUpdate } from '@/serve/cabinet'
import type { Current } from '@/serve/operation'
import { AccessSearch, CardAccess, CardStatus, freeCards } from '@/serve/records/cabinet'
import { prepareUpdate } from '@/services/prepareUpdate'
import { tellOutcome } from '@/services/outcome'
import { currentUserId } from '@/utils/account'

interface OfferChanges {
  changes: Current<CabinetCardUpdate>[]
  /** Cards that can't change: sold, deleted, in a trade or listed for offers. They would block the changes to the others. */
  skipped: CabinetCard[]
}

/** The changes that offer cards or withdraw them, by `bit` of their `switchSt`. Undefined when the current state can't be loaded. */
export async function createOfferChanges(
  cards: readonly CabinetCard[],
  bit: 1 | 2,
  isOffered: (card: CabinetCard) => boolean,
): Promise<OfferChanges | undefined> {
  const result: OfferChanges = { changes: [], skipped: [] }
  if (!cards.length) return result
  const free = new Map<number, CabinetCard>()
  const isNew = ({ cabinetId }: CabinetCard) => !free.has(cabinetId) && cards.some((card) => card.cabinetId === cabinetId)
  // The backend returns `topCabinetIds` first, but may limit the page size: a page with only such cards can have a next one.
  for (let pageNumber = 1, hasMore = true; hasMore; pageNumber++) {
    const reading = cabinetApi.getGroupDetail({
      pageNumber,
      pageSize: Math.max(10, cards.length),
      userID: currentUserId(),
      ...freeCards,
      switchSt: `${CardAccess.hidden},${AccessSearch.shown}`,
      topCabinetIds: cards.map(({ cabinetId }) => cabinetId).join(),
    })
    if (!(await tellOutcome(reading))) return undefined
    const found = (await reading)?.data?.cardCabinet ?? []
    hasMore = found.length > 0 && found.every(isNew)
    for (const card of found) free.set(card.cabinetId, card)
    hasMore &&= free.size < cards.length
  }
  for (const card of cards) {
    const { cabinetId, switchSt } = card
    const data = free.get(cabinetId)
    const change =
      data &&
      (await prepareUpdate({
        before: card,
        read: () => Promise.resolve({ resultCode: 200, message: '', data }),
        toFields: (stored) => ({ isOn: (stored.switchSt & bit) > 0, switchSt: stored.switchSt }),
        editedFields: { isOn: isOffered(card), switchSt },
        toBody: (fields) => ({ cabinetId, switchSt: withOffer(fields.switchSt, fields.isOn, bit), status: CardStatus.listed }),
      }))
    if (change) result.changes.push(change)
    else result.skipped.push(card)
  }
  return result
}
