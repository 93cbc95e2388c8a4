import { expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { cabinetApi, type CabinetCard } from '@/serve/cabinet'
import { answer, fail, noReply, type Answer } from '@/test-answers'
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

test('cards go on offer, or off it, as they stand now; what the other phone has sold, listed or deleted is left out', async () => {
  setStorage('token', 'token')
  setStorage('userId', 5)
  const now: Record<string, Answer<CabinetCard>> = {
    1: card(1, 0),
    2: card(2, 7),
    3: card(3, 4, { userId: 6 }),
    4: card(4, 4, { type: 7 }),
    5: card(5, 4, { status: 2 }),
    6: fail(500, '卡片不存在'),
  }
  answer(cabinetApi.getCardLibraryDetail, ({ cabinetId }) => now[cabinetId])
  const shown = [card(1, 4), card(2, 6), card(3, 4), card(4, 4), card(5, 4), card(6, 4)]
  const isOffered = ({ cabinetId }: CabinetCard) => cabinetId !== 2
  expect(await describeOffered(shown, 2, isOffered)).toEqual([
    { cabinetId: 1, switchSt: 6, status: 1 },
    { cabinetId: 2, switchSt: 5, status: 1 },
  ])
  now[2] = noReply
  expect(await describeOffered(shown, 2, isOffered)).toBeUndefined()
})
