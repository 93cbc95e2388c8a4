/*
 * Checks where `findSaved` stops paging, and that a failed load gives undefined, not null.
 */
import { expect, test } from 'vitest'
import { cabinetApi } from '@/serve/cabinet'
import { answer, noReply } from '@/test-answers'
import { findSaved } from './useCardSave'

test('a new card is found behind all pinned cards, without loading the whole cabinet', async () => {
  const cabinet = Array.from({ length: 400 }, (_, n) => ({ cabinetId: n, imgs: `${n}`, sortId: n < 120 ? 900 - n : '0' }))
  const asked = answer(
    cabinetApi.getCardLibraryList,
    ({ page = 1, pageSize }) => ({ cardCabinet: cabinet.slice((page - 1) * pageSize, page * pageSize) }) as object,
  )
  // With 50 cards a page, card 120 is on page 3.
  expect([(await findSaved('120'))?.cabinetId, asked.length]).toEqual([120, 3])
  // Page 3 starts with pinned card 100, page 4 with unpinned card 150: the search stops there,
  // after 3 + 4 requests.
  expect([await findSaved('399'), asked.length]).toEqual([null, 7])
  answer(cabinetApi.getCardLibraryList, noReply)
  expect(await findSaved('120')).toBeUndefined()
})
