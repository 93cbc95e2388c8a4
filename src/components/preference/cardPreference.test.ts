/*
 * Checks the trip of collecting preferences from stored labels to display lines and back to the
 * fields that are saved. One label list feeds the main test, so its rows cover normal, incomplete
 * and unknown labels together.
 */
import { expect, test } from 'vitest'
import type { UserLabel } from '@/serve/user'
import { everyCard, labelsOf, preferenceLines, readLabels } from './cardPreference'

/**
 * The last two rows take fallbacks: 30_007 gives name index 6, which doesn't exist, so the kind
 * becomes 30_003 "全部", and an unknown prefix is skipped.
 */
const labels: UserLabel[] = [
  { id: 1, name: '运动类型:篮球/Basketball', code: '1' },
  { id: 1001, name: '球员:姚明/Yao Ming', code: 1001 },
  { id: 1002, name: '球员:/Jayson Hill', code: '1002' },
  { id: 10_001, name: '新秀:仅新秀' },
  { id: 20_003, name: '签字:全部' },
  { id: 30_007, name: '评级:金标' },
  { id: 9, name: '城市:上海' },
]

test('reads, shows and saves labels unchanged', () => {
  const { comment, cardData, ...lists } = readLabels({ userLabels: labels })
  const preference = { ...lists, cardData: { ...everyCard, ...cardData } }
  expect(preferenceLines(preference).map(({ text }) => text)).toEqual([
    '篮球/Basketball',
    '姚明/Yao Ming、Jayson Hill',
    '仅新秀',
    '全部',
    '全部',
    '全部',
  ])
  expect(labelsOf({ ...preference, playerList: [...preference.playerList, { cname: '手写球员' }] }, comment)).toEqual({
    sportLabels: ['1'],
    playerLabels: ['1001', '1002'],
    rookie: 10_001,
    auto: 20_003,
    garded: 30_003,
    memorabilia: 50_003,
    comment: '',
  })
})

test('without labels, no kind of card is set', () => {
  expect(readLabels({})).toEqual({ sportList: [], playerList: [], cardData: {}, comment: '' })
})
