/*
 * Runs the title reader over sample titles and compares the whole result, so a wrong value in one
 * field fails the row.
 */
import { expect, test } from 'vitest'
import { readSaleTitle } from './saleTitle'

// `toEqual` treats an absent key like an undefined one, so rows leave out `grading` and `printRun`
// where nothing is found.
test.each([
  [
    '2020 <em>Card</em> PSA 10 Auto 12/25编',
    { text: '2020 Card PSA 10 Auto 12/25编', signed: true, rookie: false, grading: 'PSA10', printRun: '12/25编' },
  ],
  ['bgs 9.5 Rookie', { text: 'bgs 9.5 Rookie', signed: false, rookie: true, grading: 'bgs9.5' }],
  ['Okoye BGS 10 BLACK LABEL', { text: 'Okoye BGS 10 BLACK LABEL', signed: false, rookie: false, grading: 'BGS10 BLACK LABEL' }],
  ['2020RC Marcus Hale', { text: '2020RC Marcus Hale', signed: false, rookie: true }],
  ['Marcus Hale', { text: 'Marcus Hale', signed: false, rookie: false }],
  ['PSA 85 & more', { text: 'PSA 85 & more', signed: false, rookie: false, grading: 'PSA' }],
  [undefined, { text: '', signed: false, rookie: false }],
])('reads %s', (title, expected) => expect(readSaleTitle(title)).toEqual(expected))
