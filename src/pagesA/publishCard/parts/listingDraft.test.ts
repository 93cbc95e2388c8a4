/*
 * Checks the conversions between a stored exchange listing, the form's draft and the request body,
 * and the order in which missing entries are reported. One complete listing becomes a draft once,
 * and the cases work on shallow copies of it, so that a case differs from a valid draft only in
 * what it overrides.
 */
import { expect, test } from 'vitest'
import type { ExchangeListing } from '@/serve/cardListing'
import { findFault, isSame, toDraft, toListing } from './listingDraft'

const listing: ExchangeListing = {
  listingId: 7,
  userId: 1,
  sellCardInfo: [
    { cabinetId: 31, img: 'front' },
    { cabinetId: 32, img: 'other' },
  ],
  wantCardInfo: [{ id: 5 }, { id: 5 }],
  comment: '求换',
  margin: 0,
  diliveryType: 1,
  sportId: 2,
}
const draft = toDraft(listing)
/**
 * Merges into requestData, because a plain spread at the top level would replace the whole nested
 * object and lose its other fields.
 */
const withData = (change: object) => ({ ...draft, requestData: { ...draft.requestData, ...change } })

test('isSame is true only for a listing that was sent unchanged', () => {
  const sent = toListing(draft)
  expect(sent).toEqual({
    sportId: 2,
    sellCardIds: '31,32',
    wantCardIds: '5,5',
    comment: '求换',
    margin: 0,
    shippingMethods: '自提',
    diliveryType: 1,
    img: 'front',
  })
  // Without the second 5 the wanted ids join to '5' instead of '5,5', so even a lost duplicate
  // counts as a difference.
  expect([isSame(listing, sent), isSame({ ...listing, margin: 5 }, sent), isSame({ ...listing, wantCardInfo: [{ id: 5 }] }, sent)]).toEqual(
    [true, false, false],
  )
})

// The unchanged draft has a deposit of '0' and expects no fault, so 0 is accepted while -1 is not.
test.each([
  ['nothing', draft, undefined],
  ['a description, which is checked first', { ...withData({ comment: ' ', margin: '', sportId: 0 }), cardList: [] }, '请输入宝贝描述'],
  ['a deposit', withData({ margin: '' }), '请填写保证金'],
  ['a deposit that is a number', withData({ margin: '.' }), '请填写保证金'],
  ['a deposit above 0', withData({ margin: -1 }), '请填写保证金'],
  ['a delivery', { ...draft, checkboxData: { checkedOne: false, checkedTwo: false } }, '请选择物流方式'],
  ['an offered card', { ...draft, cardList: [] }, '请添加想要拿去交易的卡片'],
  ['a wanted card', { ...draft, wantCardList: [] }, '请添加想要得到的卡片'],
  ['a sport', withData({ sportId: 0 }), '请选择分类'],
  [
    'each offered card once',
    { ...draft, cardList: [{ cabinetId: 31 }, { cabinetId: 31 }] },
    '我拿去交换的卡中有重复的卡，请移除重复的卡，一张卡只能添加一次！',
  ],
])('findFault for a listing that lacks %s', (_, entered, text) => {
  expect(findFault(entered)?.text).toBe(text)
})
