import { centsToYuan, formatThousands } from '@/utils/money'

/** Formats fen as yuan, such as "-1,234.50". */
export const shownYuan = (fen: number): string => (fen < 0 ? '-' : '') + formatThousands(centsToYuan(Math.abs(fen)))

/** One star for each digit, sign and point. */
export const hideAmount = (fen: number): string => '*'.repeat(shownYuan(fen).replaceAll(',', '').length)

const group = (text: string) => text.replace(/(.{4})(?=.)/g, '$1 ')

/** Groups digits: "6228 4804 0256 4890 018". */
export const groupDigits = (cardNo: string): string => group(cardNo)

/** Hides all but the last four digits. */
export const hideDigits = (cardNo: string): string => `${group('*'.repeat(Math.max(cardNo.length - 4, 0)))} ${cardNo.slice(-4)}`.trim()
