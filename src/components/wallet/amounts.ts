import { centsToYuan, formatThousands } from '@/utils/money'

/** Fen as people read yuan: "-1,234.50". */
export const shownYuan = (fen: number): string => (fen < 0 ? '-' : '') + formatThousands(centsToYuan(Math.abs(fen)))

/** A star for each sign, so that a glance over the shoulder learns nothing but the length. */
export const hideAmount = (fen: number): string => '*'.repeat(shownYuan(fen).replaceAll(',', '').length)

const group = (text: string) => text.replace(/(.{4})(?=.)/g, '$1 ')

/** "6228 4804 0256 4890 018" */
export const groupDigits = (cardNo: string): string => group(cardNo)

/** Only the last four digits can be read. */
export const hideDigits = (cardNo: string): string => `${group('*'.repeat(Math.max(cardNo.length - 4, 0)))} ${cardNo.slice(-4)}`.trim()
