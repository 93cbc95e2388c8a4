/** Of a valuation's points; missing values count as 0, and without points there is nothing to say but "0". */
export function meanText(values: readonly (number | undefined)[]): string {
  if (values.length === 0) return '0'
  return (values.reduce<number>((sum, value) => sum + (value ?? 0), 0) / values.length).toFixed(2)
}
