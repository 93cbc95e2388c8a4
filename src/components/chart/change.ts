export type Trend = 'rise' | 'fall' | 'flat'

/** The change from `first` to `value` in per cent of `value`, not of `first`. 0 if `value` is 0. */
export const changeSince = (first: number, value: number) => (value === 0 ? 0 : ((value - first) / value) * 100)

export interface Change {
  trend: Trend
  /** "12.46%", without a sign. */
  text: string
}

export function describeChange(percent: number): Change {
  const size = Number.isFinite(percent) ? percent : 0
  return { trend: size > 0 ? 'rise' : size < 0 ? 'fall' : 'flat', text: `${Math.abs(size).toFixed(2)}%` }
}
