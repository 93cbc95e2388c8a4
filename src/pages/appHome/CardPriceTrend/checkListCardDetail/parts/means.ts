import { addDecimal, divideByRate } from '@/utils/money'

/** Of a valuation's points; missing values count as 0, and without points there is nothing to say but "0". */
export function meanText(values: readonly (number | undefined)[]): string {
  if (values.length === 0) return '0'
  const total = values.reduce<number>((sum, value) => addDecimal(sum, value ?? 0), 0)
  return divideByRate(total, values.length).toFixed(2)
}
