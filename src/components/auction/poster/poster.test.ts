/*
 * Checks decoding, template choice and drawing of shared posters, on data built by `cards` and
 * `poster`. The card counts lie on both sides of the limit of four, above which a poster becomes a
 * grid.
 */
import { expect, test } from 'vitest'
import { drawPoster } from './drawPoster'
import { gridLook, readPoster, templatesOf, type PosterShareData } from './poster'

const cards = (count: number) =>
  Array.from({ length: count }, (_, i) => ({
    auctionItemId: i + 1,
    img: `https://pictures.example/${i}.jpg`,
    title: `<b>${i}</b> & #1`,
    price: 9.5,
  }))
const poster = (count: number, looks: Partial<PosterShareData> = {}): PosterShareData => ({
  posterBacs: [],
  posterMultiBacsInfo: [],
  shareItems: cards(count),
  ...looks,
})

/** Encodes a value as the app's upload does: twice as JSON, in UTF-16. */
function store(value: unknown) {
  const text = JSON.stringify(JSON.stringify(value))
  // `readPoster` decodes little-endian UTF-16, which is the byte order of a `Uint16Array` on
  // common processors.
  return new Uint16Array(Array.from(text, (letter) => letter.charCodeAt(0))).buffer
}

test('a stored poster is read back, however often it was encoded as JSON', () => {
  const data = poster(2, { posterMultiBacsInfo: [{ backImg: 'a' }] })
  // Prices come back as text, since `readPoster` turns numbers into strings.
  const asText = { ...data, shareItems: data.shareItems.map((card) => ({ ...card, price: '9.5' })) }
  expect([readPoster(store(data)), readPoster(store(JSON.stringify(data)))]).toEqual([asText, asText])
  // A list is valid JSON but not a record, and three bytes give text that `JSON.parse` rejects.
  // Both yield undefined instead of an exception.
  expect([readPoster(store([])), readPoster(new ArrayBuffer(3))]).toEqual([undefined, undefined])
})

test('five cards get the grid templates; templates of the backend replace the built-in ones', () => {
  expect([4, 5].map((count) => templatesOf(poster(count))[0])).toEqual(['/static/image/posterBac.png', '/static/image/posterMultiBac.png'])
  const given = { posterMultiBacsInfo: [{ backImg: 'a', titleColor: '#123' }, { backImg: 'b' }] }
  expect(templatesOf(poster(5, given))).toEqual(['a', 'b'])
  // Index 2 wraps to the first of two given looks (2 % 2 = 0). Index 1 has no title colour and
  // gets the default. Without given looks, index 5 picks the second built-in one (5 % 4 = 1).
  expect([gridLook(given, 2).titleColor, gridLook(given, 1).titleColor, gridLook(poster(5), 5).titleColor]).toEqual([
    '#123',
    '#31D8D9',
    '#90F979',
  ])
})

test.each([1, 5])('a poster of %i cards shows HTML in titles as text', (count) => {
  const area = document.createElement('div')
  drawPoster(area, poster(count), { title: '<i>A&B</i>' })
  expect([
    area.querySelectorAll('b > *, i').length,
    area.textContent?.includes('<i>A&B</i>'),
    area.textContent?.includes('<b>0</b> & #1'),
  ]).toEqual([0, true, true])
  expect([...area.querySelectorAll('article')].map((card) => card.textContent?.includes('￥9.5'))).toEqual(
    Array.from({ length: count }, () => true),
  )
})
