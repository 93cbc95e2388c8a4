import { expect, test } from 'vitest'
import { orderRange } from './priceRange'

test.each([
  [['300', '100'], ['100', '300']],
  [['99.9', ''], ['99', '']],
  [['', '800'], ['', '800']],
  [['9', '10'], ['9', '10']],
  [['10.5', '10.2'], ['10', '10']],
  [['x', ' 5 '], ['', '5']],
])('%j becomes %j', ([lowest = '', highest = ''], expected) => {
  expect(orderRange(lowest, highest)).toEqual(expected)
})
