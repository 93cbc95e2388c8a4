import { asNumber } from '@/platform/records'

// Query values keep their type when the app opens the page, but become text after a link or a reload.

export const readText = (value: unknown): string => (typeof value === 'object' ? '' : String(value ?? ''))
export const readNumber = asNumber
