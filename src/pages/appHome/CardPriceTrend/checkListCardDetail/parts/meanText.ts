import { addDecimal, divideByRate } from '@/utils/money'

/** The mean of a valuation's points. Missing values count as 0; without points it is "0". */
export function meanText(values: readonly (number | undefined)[]): string {
  if (values.length === 0) return '0'
  const total = values.reduce<number>((sum, value) => addDecimal(sum, value ?? 0), 0)
  return divideByRate(total, values.length).toFixed(2)
}
