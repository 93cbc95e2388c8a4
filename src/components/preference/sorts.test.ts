/*
 * Checks that choosing a sort moves it without duplicating it.
 */
import { expect, test } from 'vitest'
import { listSorts } from './sorts'

test('the chosen sort comes first, the others keep their order', () => {
  expect(listSorts('价格低到高')).toEqual(['价格低到高', '最新上架', '最快结束', '价格高到低', '出价最多'])
})
