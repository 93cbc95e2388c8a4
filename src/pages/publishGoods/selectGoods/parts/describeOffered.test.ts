/*
 * Checks that changes to offered cards are worked out from the backend's reply, not from the cards
 * shown, and that no reply gives undefined.
 */
import { expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { cabinetApi, type CabinetCard } from '@/serve/cabinet'
import { answer, noReply } from '@/test-answers'
import { describeOffered } from './describeOffered'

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
  const shown = [card(1, 4), card(2, 6), card(3, 4)]
  const isOffered = ({ cabinetId }: CabinetCard) => cabinetId !== 2
  answer(cabinetApi.getGroupDetail, noReply)
  expect(await describeOffered(shown, 2, isOffered)).toBeUndefined()
  // Card 1 goes from the stored 0 to 6, which sets the bit 2, and card 2 from 7 to 5, which clears
  // it. Card 3 is absent from the reply and ends up in `left`; card 9 was not shown and is
  // ignored.
  answer(cabinetApi.getGroupDetail, { cardCabinet: [card(1, 0), card(2, 7), card(9, 4)] })
  expect(await describeOffered(shown, 2, isOffered)).toEqual({
    changes: [
      { cabinetId: 1, switchSt: 6, status: 1 },
      { cabinetId: 2, switchSt: 5, status: 1 },
    ],
    left: [shown[2]],
  })
})
