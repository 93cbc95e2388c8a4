/*
 * Checks the return path for each way of leaving the paying page. The first added parameter needs
 * "?" if `backUrl` has no query, and a `payOrderNo` already in `backUrl` wins over `orderNo`, as 3
 * does over 7.
 */
import { expect, test } from 'vitest'
import { returnPath } from './returnPath'

test.each([
  [{ backUrl: '/pages/order/creatOrder/index?orderNo=12', orderNo: 12, isWareHouseQuote: '1' }, 'system', '/pages/order/creatOrder/index?orderNo=12&payOrderNo=12&isWareHouseQuote=1&isBack=1'],
  [{ backUrl: '/pages/x/index', orderNo: 7 }, 'arrow', '/pages/x/index?payOrderNo=7&isBack=1'],
  [{ backUrl: '/pages/x/index?payOrderNo=3', orderNo: 7, isOrderList: 'true', isCardList: '1' }, 'code', '/pages/x/index?payOrderNo=3&isOrderList=1&isCardList=1'],
  [{ backUrl: '/pages/x/index?payOrderNo=3' }, 'code', '/pages/x/index?payOrderNo=3'],
  [{ orderNo: 7 }, 'arrow', undefined],
] as const)('%o left by %s leads to %s', (query, from, path) => {
  expect(returnPath(query, from)).toBe(path)
})
