/*
 * Checks the order and kinds of the chips for brokers and for other users, with the groups after
 * the fixed chips.
 */
import { expect, test } from 'vitest'
import { listChips } from './chips'

/**
 * This name equals that of the fixed offers chip, so only `kind` tells them apart.
 */
const groups = [{ cabinetGroupID: 8, userCabinetGroupName: '接报价' }]

test('a group lists cards, even if its name is that of another chip', () => {
  const kinds = (isBroker: boolean) => listChips(isBroker, groups).map(({ name, kind }) => `${name} ${kind}`)
  expect(kinds(true)).toEqual(['竞价中 running', '竞价结束 ended', '接报价 offers', '可交换 cards', '仅展示 cards', '接报价 cards'])
  expect(kinds(false)).toEqual(['全部 cards', '接报价 offers', '可交换 cards', '仅展示 cards', '接报价 cards'])
})
