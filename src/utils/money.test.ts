/*
 * Checks the money helpers with values where binary fractions, rounding direction or tier limits
 * would show a mistake.
 */
import { expect, test } from 'vitest'
import * as money from './money'

/**
 * A tier includes its lower limit but not its upper one, so 50 belongs to the second tier. The
 * last has no upper limit.
 */
const tiers: money.FeeTier[] = [
  { '0-50 USD': '18% + 3 元' },
  { '50-250 USD': '18%' },
  { '250–3000 USD': '17%' },
  { '3000–8000 USD': '12%' },
  { '8000 USD': '10%' },
]

// 1.005 yuan are exactly 100.5 fen and round to 101; binary arithmetic would give 100. The product
// 1.1385 is cut to 1.13, while -1.1385 becomes -1.14, away from zero.
test.each([
  [money.centsToYuan(1250), '12.50'],
  [money.centsToYuan('1200'), '12'],
  [money.centsToYuan(1), '0.01'],
  [money.toFen(19.99), 1999],
  [money.toFen('1.005'), 101],
  [money.toFen(''), Number.NaN],
  [money.dollarsToYuan(1.15, 7.1), 8.17],
  [money.dollarsToYuan('999.5', 7.2), 7196.4],
  [money.addDecimal('0.1', 0.2), 0.3],
  [money.multiplyRoundDown(1.15, 0.99), '1.13'],
  [money.multiplyRoundDown(-1.15, 0.99), '-1.14'],
  [money.divideByRate(1, 8), 0.13],
  [money.truncateDecimals('12.3456'), '12.34'],
  [money.truncateDecimals('12.'), '12.'],
  [money.truncateDecimals('.5'), '.5'],
  [money.formatThousands(1234567.891), '1,234,567.89'],
  [money.formatThousands('-1234.6'), '-1,235'],
  [money.formatThousands(-3.6), '-4'],
  [money.formatThousands(0), '0.00'],
  [money.formatThousands('abc'), ''],
  [money.formatHiddenPrice(50000), '50,000.00+'],
  [money.formatHiddenPrice(49999), undefined],
  [money.findFeeTier(50, tiers), '18%'],
  [money.findFeeTier(7999.99, tiers), '12%'],
  [money.findFeeTier(8000, tiers), '10%'],
  [money.findFeeTier(-1, tiers), ''],
  [money.getFeeRate('18% + 3 元'), 18],
  [money.getFeeRate(300, tiers), 17],
  [money.getFeeRate(300, undefined), 0],
  [money.computeFee(40, tiers), 10.2],
  [money.computeFee('', tiers), 0],
  [money.getUsdPrice({ usdPrice: 12, price: 725 }), 12],
  [money.getUsdPrice({ price: 725 }), 100],
  [money.getUsdPrice({ rmbPrice: 80, usdRate: 8 }, 'eBayRmbPrice', 'rmbPrice'), 10],
  [money.getUsdPrice({}), 0],
  [money.toDollars('1450', 7.25), '200.00'],
  [money.toYuan(200, '7.255'), '1,451.00'],
  [money.toDollars(1450, 0), '--'],
  [money.toYuan('面议'), ''],
])('%#: %s', (found, expected) => {
  // `toBe` treats NaN as equal to NaN, which the empty `toFen` case needs.
  expect(found).toBe(expected)
})

test('the fixed part of a fee is converted, and a rate of 0 is not divided by', () => {
  // 18% of 40 is 7.2, plus 3 yuan in dollars. The expected sum is a binary one, hence the
  // tolerance.
  expect(money.computeFee(40, tiers, 7.25)).toBeCloseTo(7.2 + 3 / 7.25, 12)
  // A divisor of 0 is replaced by 1: 7.2 + 3.
  expect(money.computeFee(40, tiers, 0)).toBe(10.2)
  expect(() => money.divideByRate(1, 0)).toThrow('汇率不能为零')
})
