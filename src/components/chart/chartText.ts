import { formatThousands } from '@/utils/money'

export type Currency = '￥' | '$'

/** A value beside a grid line: there is little room. */
export function axisValue(value: number, sign = ''): string {
  if (value >= 1e6) return `${sign}${formatThousands(value / 10_000, 0)}万`
  return sign + formatThousands(value, Number.isInteger(value) ? 0 : 2)
}

/** Dates as the axis names them: by year and month where they lie more than a year apart. Other words stay, such as "6月". */
export function axisDates(dates: readonly string[]): string[] {
  const spansYears = Date.parse(dates.at(-1) ?? '') - Date.parse(dates[0] ?? '') > 366 * 24 * 3_600_000
  return dates.map((date) => date.replace(/^(\d{4})\D(\d\d)\D(\d\d).*$/, spansYears ? '$1/$2' : '$2/$3'))
}
