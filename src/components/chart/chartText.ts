import { formatThousands } from '@/utils/money'

export type Currency = '￥' | '$'

/** Formats a value for the axis, where there is little room. */
export function axisValue(value: number, sign = ''): string {
  if (value >= 1e6) return `${sign}${formatThousands(value / 10_000, 0)}万`
  return sign + formatThousands(value, Number.isInteger(value) ? 0 : 2)
}

/** Formats dates for the axis: "12/30", or "2024/03" if they span more than a year. Other texts such as "6月" are kept. */
export function axisDates(dates: readonly string[]): string[] {
  const spansYears = Date.parse(dates.at(-1) ?? '') - Date.parse(dates[0] ?? '') > 366 * 24 * 3_600_000
  return dates.map((date) => date.replace(/^(\d{4})\D(\d\d)\D(\d\d).*$/, spansYears ? '$1/$2' : '$2/$3'))
}
