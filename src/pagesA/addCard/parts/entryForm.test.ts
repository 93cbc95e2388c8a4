/*
 * Checks how the entry form finds missing fields, builds request bodies and reads a stored card
 * back. The tests vary one complete entry, so a result depends on the changed fields alone.
 */
import { expect, test } from 'vitest'
import { createEntry, entryOf, findMissing, toCatalogueEntry, toManualEntry } from './entryForm'

const entry = {
  ...createEntry(),
  sportId: 2,
  year: 2020,
  brand: 'Deck',
  setName: ' Prime ',
  cardSet: '银折',
  player: 'Lin',
  team: 'Pilots',
  cardNum: '7',
  printNum: '99',
  title: '一张卡',
}

// Some rows lack several fields, to show that the message follows the order of the form. A year of
// 0 and a player of two spaces both count as missing.
test.each([
  [{}, undefined],
  [{ sportId: 0, year: 0 }, '请选择体育类型'],
  [{ year: 0, brand: '' }, '请选择年代'],
  [{ player: '  ', title: '' }, '请选择球员'],
  [{ title: '' }, '请输入标题'],
])('findMissing for a card entered by hand with %o: %s', (change, text) => {
  expect(findMissing({ ...entry, ...change })).toBe(text)
})

test('a grade is sent only together with its company, in the format of the backend', () => {
  const card = { id: 5, title: '目录卡' }
  expect(toCatalogueEntry(card, { ...entry, psa: 'BGS' }, 'key')).toEqual({ cardsetItemId: 5, title: '目录卡', img: 'key', comment: '' })
  expect(toCatalogueEntry(card, { ...entry, psa: 'BGS', psaCompany: ' 9.5' }, 'key')).toMatchObject({ psa: 'BGS', psaCompany: ' 9.5' })
  const sent = toManualEntry({ ...entry, psa: 'BGS', psaCompany: ' 9.5' }, 'key')
  // ' 9.5' has index 17 in `grades`, and its leading space must survive although the other texts
  // are trimmed: ' Prime ' becomes 'Prime'.
  expect(sent).toMatchObject({ setName: 'Prime', sportType: '足球', psa: 'BGS', pasIndex: 1, psaCompanyIndex: 17, id: null })
  expect(toManualEntry({ ...entry, psaCompany: '9' }, 'key')).not.toHaveProperty('psaCompany')
})

test('entryOf reads the grade of a cabinet card from any of its fields', () => {
  const held = { cabinetId: 1, userId: 1, type: 0, status: 0, switchSt: 4, imgs: '' }
  // The stored '9.5' has no space. `entryOf` compares trimmed grades and returns the entry of
  // `grades`, so that the form can select it.
  expect(entryOf({ ...held, psa: 'PSA', PsaCompany: '9.5', comment: '好卡' })).toEqual({ comment: '好卡', psa: 'PSA', psaCompany: ' 9.5' })
  expect(entryOf({ ...held, grade: 'SGC 10' })).toEqual({ comment: '', psa: 'SGC', psaCompany: '10' })
  expect(entryOf(held)).toEqual({ comment: '', psa: '', psaCompany: '' })
})
