// @vitest-environment node
import sharp from 'sharp'
import { beforeEach, expect, test, vi } from 'vitest'
import { collector } from '../accounts'
import { reset } from '../answer'
import { createTestBackend } from '../testBackend'
import { cards, cardsOf } from '../cabinets'
import { cardOf } from '../cards'
import { cardPicture, createPictures, findPicture, signUpload } from '../pictures'
import './cabinets'
import './catalogue'

// Vitest moves this call above the imports, so the modules loaded there already get the
// replacement.
vi.mock('@/serve/request', () => import('../noRequests'))

/**
 * Without a phone number the requests come from the collector, whose cards the tests read
 * directly.
 */
const ask = createTestBackend()
const other = '13800000002'

// Each test starts from fresh data, so cards added by one can't affect another.
beforeEach(reset)

/**
 * Has no title on purpose: the first test expects one composed of these fields, with 新秀 at its end
 * for `rc: 1`.
 */
const entry = {
  imgs: 'a,b',
  rmbPrice: 120,
  sportId: 1,
  year: '2024',
  brand: 'Kestrel',
  setName: 'Split Second',
  player: '阿玛拉·奥科耶/Amara Okoye',
  rc: 1,
}

test('only its owner can change, pin and delete a card, and see it while it is hidden', async () => {
  expect((await ask('POST', '/api/v2/cabinet/card', { cards: [{ ...entry, switchSt: 0 }] })).resultCode).toBe(200)
  // The new card is expected at the head of its owner's list.
  const { cabinetId, title } = cardsOf(collector)[0] ?? {}
  expect(title).toBe('2024 Kestrel Split Second 阿玛拉·奥科耶 Amara Okoye 新秀')
  const look = (phone?: string) => ask('GET', '/api/v2/cabinet/detail', { cabinetId }, phone)
  const change = (fields: object, phone?: string) =>
    ask('PUT', '/api/v2/cabinet/card', { cardsUpdateDetail: [{ cabinetId, ...fields }] }, phone)
  // With switchSt 0 the owner reads the price and the other user gets an error.
  expect([(await look()).data.rmbPrice, (await look(other)).resultCode]).toEqual([120, 500])

  await change({ switchSt: 6, onLineDay: 15 })
  // The same request by the other user now succeeds, and the 15 days have become an end date.
  expect((await look(other)).data).toMatchObject({ switchSt: 6, title, onSaleExpireTs: expect.stringMatching(/^20/) })
  expect((await change({ rmbPrice: 1 }, other)).resultCode).toBe(500)
  await ask('POST', '/api/v2/cabinet/topCard', { cabinetId, IsTop: true })
  // Proves two things at once: the page holds a single card, so the pinned one must come first,
  // and its price is still 120 after the refused change.
  expect((await ask('POST', '/search/cabinetItem', { userID: collector, pageSize: 1 })).data.cardCabinet).toMatchObject([
    { cabinetId, rmbPrice: 120 },
  ])

  // An empty list must delete nothing, rather than count as no filter.
  await ask('DELETE', '/api/v2/cabinet/deleteItems', { cabinetIds: [] })
  expect(cards.has(Number(cabinetId))).toBe(true)
  await ask('DELETE', '/api/v2/cabinet/deleteItems', { cabinetIds: [cabinetId] })
  expect(cards.has(Number(cabinetId))).toBe(false)
})

test('a card for offers is listed, and becomes an ordinary card again', async () => {
  const [cabinetId] = (await ask('POST', '/api/v3/bidorder/card', { ...entry, title: '一张卡', offerType: 2, onLineDay: 30 })).data
  expect(cards.get(cabinetId)).toMatchObject({ type: 7, status: 0, switchSt: 0, title: '一张卡' })
  // The price is sent in fen, so 15050 has to be stored as 150.5.
  await ask('POST', '/api/v3/bidorder/chgOnListing', { cabinetId, offerType: 2, onLineDay: 30, onLineToEbayShop: 1, rmbPriceFen: 15050 })
  expect(cards.get(cabinetId)).toMatchObject({ status: 1, rmbPrice: 150.5, offerId: expect.any(Number) })
  await ask('POST', '/api/v3/bidorder/card/toNormal', { ...entry, cabinetId, switchSt: 4 })
  expect(cards.get(cabinetId)).toMatchObject({ type: 0, status: 0, switchSt: 4, offerId: undefined })
})

test('a photo of a known card is recognised after it was cropped, marked and compressed', async () => {
  const card = 21
  const original = sharp((await findPicture(cardPicture(card)))?.bytes)
  const mark = Buffer.from(
    '<svg width="900" height="1300"><text x="560" y="1270" font-size="40" fill="#424242">晨光卡社的卡片</text></svg>',
  )
  // The crop cuts off the edges. sharp fills the new size by default without stretching: 728 by
  // 1020 grows to about 928 by 1300, and the width is then trimmed to 900. The mark is laid on
  // after that and compressed along with the photo.
  const photo = await original
    .extract({ left: 12, top: 16, width: 728, height: 1020 })
    .resize(900, 1300)
    .composite([{ input: mark }])
    .jpeg({ quality: 40 })
    .toBuffer()
  const address = signUpload('http://localhost')
  await createPictures().request(address, { method: 'PUT', body: new Uint8Array(photo) })
  const { setName, player } = cardOf(card)
  // The query of the upload address is replaced by one for a smaller picture, so the upload must
  // be found by its path alone.
  const url = `${address.split('?')[0]}?x-oss-process=image/resize%2Cw_350%2Cm_lfit/format%2Cjpg`
  expect((await ask('POST', '/search/getCardInfoByImg', { url })).data).toMatchObject({ setName, player: player?.name })
}, 60_000)
