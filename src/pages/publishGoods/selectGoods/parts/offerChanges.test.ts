/*
 * Checks `createOfferChanges` with `bit` 2 against answered card queries. Both tests pass ticked
 * cards as the page last showed them and let the backend answer with a different selection, so the
 * results show which state the changes start from, which cards are skipped and when paging ends.
 */
import { expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { cabinetApi, type CabinetCard } from '@/serve/cabinet'
import { answer, noReply } from '@/test-answers'
import { createOfferChanges } from './offerChanges'

const card = (cabinetId: number, switchSt: number, more: Partial<CabinetCard> = {}): CabinetCard => ({
  cabinetId,
  switchSt,
  userId: 5,
  type: 0,
  status: 0,
  imgs: '',
  ...more,
})

test('changes start from the stored state, and leave out cards that are no longer free', async () => {
  setStorage('token', 'token')
  setStorage('userId', 5)
  // Card 2 is shown with 6 but stored with 7: withdrawing it must give 5, while the shown value
  // would give 4. Card 3 isn't in the answer and is skipped; card 9 is, but wasn't ticked, so it
  // gets no change.
  const shown = [card(1, 4), card(2, 6), card(3, 4)]
  const isOffered = ({ cabinetId }: CabinetCard) => cabinetId !== 2
  answer(cabinetApi.getGroupDetail, noReply)
  expect(await createOfferChanges(shown, 2, isOffered)).toBeUndefined()
  answer(cabinetApi.getGroupDetail, { cardCabinet: [card(1, 0), card(2, 7), card(9, 4)] })
  expect(await createOfferChanges(shown, 2, isOffered)).toEqual({
    changes: [
      { cabinetId: 1, switchSt: 6, status: 1 },
      { cabinetId: 2, switchSt: 5, status: 1 },
    ],
    skipped: [shown[2]],
  })
})

test('a backend that limits the page size is asked for further pages, and only while they can contain ticked cards', async () => {
  const shown = Array.from({ length: 25 }, (_, n) => card(n, 4))
  // Cards 23 and 24 are gone. Page 3 holds 20 to 22 followed by unticked cards, which ends the
  // paging after three of the seven pages.
  const stored = [...shown.slice(0, 23), card(98, 4), card(99, 4), ...Array.from({ length: 40 }, (_, n) => card(100 + n, 4))]
  const asked = answer(cabinetApi.getGroupDetail, ({ pageNumber = 1 }) => ({
    cardCabinet: stored.slice((pageNumber - 1) * 10, pageNumber * 10),
  }))
  const result = await createOfferChanges(shown, 2, () => true)
  expect([result?.changes.length, result?.skipped, asked.length]).toEqual([23, shown.slice(23), 3])
})
