/*
 * Checks the pure conversions between records, the card form and request bodies. Records are first
 * read into a form; the form and its described attributes then become a cabinet entry or a
 * listing, and `findMissing` is checked on the same fixtures. Where `toMatchObject` is used,
 * fields that aren't named can differ unnoticed, so absent fields are checked with
 * `not.toHaveProperty`.
 */
import { expect, test } from 'vitest'
import type { OfferListing } from '@/serve/order'
import {
  createForm,
  findMissing,
  findSport,
  readCard,
  readPlayers,
  readTerms,
  toCabinetEntry,
  toListing,
  type CardForm,
  type CardRecord,
  type Described,
} from './cardForm'

const card = { year: '2024', brand: 'Kestrel', setName: 'Split Second', cardSet: '' } as Described['card']
const sport = { id: 1, name: '篮球', ename: 'Basketball' }
const described: Described = { card, sport, players: [], photos: { imgs: 'a,b', extImgs: 'c' } }
/**
 * The price is preset because `findMissing` reports the empty one from `createForm`, while '0'
 * counts as filled in.
 */
const form = (change: Partial<CardForm> = {}): CardForm => ({ ...createForm(), rmbPrice: '0', ...change })

// 7 is folded into 6, as the form has no such choice. 0 must survive: the default applies only to
// undefined.
test.each([
  [{ switchSt: 7 }, 6],
  [{ switchSt: 5 }, 5],
  [{ switchSt: 0 }, 0],
  [{}, 6],
])('the form for %j starts with switchSt %i', (record, switchSt) => expect(readCard(record).switchSt).toBe(switchSt))

// '123' is the looked-up number, used only if the record gives none. For a lookup the mere
// presence of `psaBarcode` means authenticated, even if empty; a saved card needs a non-empty
// `authenticNumber`.
test.each<[string, CardRecord, Partial<CardForm>]>([
  ['a looked-up number is the grading number', { grade: 'PSA 10' }, { number: '123', isAuthenticated: false, gradingNumber: '' }],
  [
    'together with a grading number it is the authentication number',
    { grade: 'KVT 9', psaBarcode: '77' },
    { number: '123', isAuthenticated: true, gradingNumber: '77' },
  ],
  ['also if the grading number is empty', { psaBarcode: '' }, { number: '123', isAuthenticated: true, gradingNumber: '' }],
  ['a saved card has its own number', { cabinetId: 5, barcodeId: '9' }, { number: '9', isAuthenticated: false }],
  [
    'a saved authenticated card has both numbers',
    { cabinetId: 5, barcodeId: '9', authenticNumber: '8' },
    { number: '8', isAuthenticated: true, gradingNumber: '9' },
  ],
])('%s', (_, record, expected) => expect(readCard(record, '123')).toMatchObject(expected))

// Type 7 fills `onLineDay`, other types `exchangeDays`. A period of 0 is neither 15 nor 30, so
// both defaults stay.
test.each([
  [{ type: 0, onLineDay: 30 }, { exchangeDays: 30 }],
  [{ type: 7, onLineDay: 15 }, { onLineDay: 15 }],
  [
    { type: 7, onLineDay: 0 },
    { exchangeDays: 15, onLineDay: 30 },
  ],
])('%j keeps its listing period', (record, days) => expect(readCard(record)).toMatchObject(days))

// A given id wins over the name. The sport with an empty `ename` must be skipped, since every name
// includes the empty string.
test.each([
  [{ name: 'SOCCER CARDS' }, 2],
  [{ sportId: 1, name: 'SOCCER CARDS' }, 1],
  [{ name: 'TCG CARDS' }, undefined],
  [{}, undefined],
])('%j is sport %s', (given, id) =>
  expect(findSport([sport, { id: 2, name: '足球/Soccer', ename: 'Soccer' }, { id: 9, name: '其他', ename: '' }], given)?.id).toBe(id),
)

test('the end of the listing is shown only if it is in the future and the card is for exchange only', () => {
  // Passed to `readCard` in place of the server's time, so that the result is the same on any day.
  const now = new Date('2026-01-01 12:00:00').getTime()
  const endOf = (switchSt: number, onSaleExpireTs: string) => readCard({ switchSt, onSaleExpireTs }, '', now).exchangeEnd
  expect(endOf(6, '2026-01-02 12:00:00')).toBe('2026-01-02 12:00:00')
  expect([endOf(7, '2026-01-02 12:00:00'), endOf(6, '2025-12-31 12:00:00'), endOf(6, '0001-01-01 00:00:00')]).toEqual(['', '', ''])
})

test('the grade is sent only for new cards, the quality of an ungraded card every time', () => {
  expect(toCabinetEntry(form(), described)).toMatchObject({
    switchSt: 6,
    onLineDay: 15,
    quality: 1,
    extImgs: 'c',
    imgs: 'a,b',
    sportId: 1,
    rmbPrice: 0,
  })
  // Set directly in the form, 7 isn't folded into 6 as it is by `readCard`, so the entry has no
  // period.
  expect(toCabinetEntry(form({ switchSt: 7 }), described)).not.toHaveProperty('onLineDay')
  const graded = form({ number: '9', grade: 'PSA 10' })
  expect(toCabinetEntry(graded, described)).toMatchObject({ barcodeId: '9', grade: 'PSA 10' })
  // A `cabinetId` marks the card as saved: `describeGrade` then returns nothing for a graded card.
  const changed = toCabinetEntry({ ...graded, cabinetId: 5 }, described)
  for (const field of ['barcodeId', 'grade', 'quality', 'extImgs']) expect(changed).not.toHaveProperty(field)
  expect(toCabinetEntry(form({ number: '8', isAuthenticated: true, gradingNumber: '9', grade: 'KVT 9' }), described)).toMatchObject({
    authenticNumber: '8',
    barcodeId: '9',
  })
})

test('new photos remove the 3D view', () => {
  // The form remembers 'a,b' as the photos of the model; the URL is kept only while the described
  // photos equal that string.
  const saved = readCard({ cabinetId: 5, imgs: 'a,b', jsonData: { modelUrl: 'model' } })
  expect(toCabinetEntry(saved, described).jsonData).toBe('{"modelUrl":"model"}')
  // Without the field, the backend would keep the old one.
  expect(toCabinetEntry(saved, { ...described, photos: { imgs: 'a,c', extImgs: '' } }).jsonData).toBe('{"modelUrl":""}')
})

test('player ids are matched only if their number fits; otherwise they are kept until the players change', () => {
  // One id for two names: it can't be told whose it is, so neither player gets one.
  const saved = { cabinetId: 5, player: '甲/A,乙/B', playerIds: '7' }
  const players = readPlayers(saved)
  expect(players).toEqual([
    { cname: '甲', name: 'A' },
    { cname: '乙', name: 'B' },
  ])
  // The names still join to the loaded string, so the loaded pair is returned, including the
  // unmatched id 7.
  expect(toCabinetEntry(readCard(saved), { ...described, players })).toMatchObject({ player: '甲/A,乙/B', playerIds: '7' })
  // Now the names differ and the ids are rebuilt: 乙 has none, so only 9 is sent.
  const changed = [...players.slice(1), { cname: '丙', id: 9 }]
  expect(toCabinetEntry(readCard(saved), { ...described, players: changed })).toMatchObject({ player: '乙/B,丙', playerIds: '9' })
  expect(readPlayers({ player: '甲/A,乙', playerIds: '7,8' })).toMatchObject([{ id: 7 }, { cname: '乙', id: 8 }])
})

// Rows with several faults fix the order: photos, title, sport, price. 'a' lacks the back photo,
// and a title is required only for a listing.
test.each<[Partial<CardForm>, Partial<Described>, string | undefined]>([
  [{ rmbPrice: '' }, { photos: { imgs: 'a', extImgs: '' }, sport: undefined }, '请上传卡片正反面图片'],
  [{ isQuote: true, rmbPrice: '' }, { sport: undefined }, '请输入卡片标题'],
  [{ rmbPrice: '' }, { sport: undefined }, '请选择卡片类型'],
  [{ rmbPrice: '-5' }, {}, '请填写卡片价值'],
  [{ rmbPrice: '5元' }, {}, '请填写卡片价值'],
  [{ rmbPrice: '0' }, {}, undefined],
])('the first fault of %j with %j: %s', (change, rest, text) =>
  expect(findMissing(form(change), { ...described, ...rest })?.text).toBe(text),
)

// The last row has no `offerType`: its limit of 8050 fen, above 0, is what makes it 0.
test.each<[OfferListing, Partial<CardForm>]>([
  [
    { offerId: 1, offerType: 2 },
    { offerType: 2, refuseRmbPrice: '' },
  ],
  [
    { offerId: 1, offerType: 0 },
    { offerType: 0, refuseRmbPrice: '' },
  ],
  [
    { offerId: 1, refuseRmbPriceFen: 8050 },
    { offerType: 0, refuseRmbPrice: '80.50', instantRmbPrice: '' },
  ],
])('%j has the terms %j', (listing, terms) => expect(readTerms(listing)).toMatchObject(terms))

test('a listing sends whole fen, and limits only if they apply', () => {
  const offers = form({ rmbPrice: '19.99', offerType: 0, refuseRmbPrice: '10', instantRmbPrice: '' })
  // In floating point 19.99 * 100 is 1998.9999999999998, so cutting off the decimals would send
  // 1998. The empty instant limit is left out.
  expect(toListing(offers, 5)).toEqual({
    cabinetId: 5,
    offerType: 0,
    onLineDay: 30,
    onLineToEbayShop: 1,
    rmbPriceFen: 1999,
    refuseRmbPriceFen: 1000,
  })
  // A limit of 0 would accept the first offer, however low.
  expect(toListing({ ...offers, instantRmbPrice: '0' }, 5)).not.toHaveProperty('instantRmbPriceFen')
  // The form still holds the refusal limit '10', but it isn't sent with this offer type.
  expect(toListing({ ...offers, offerType: 2 }, 5)).not.toHaveProperty('refuseRmbPriceFen')
})
