import { asNumber } from '@/platform/records'

// Query values arrive as they were passed, but as text after a link or a reload.

export const readText = (value: unknown): string => (typeof value === 'object' ? '' : String(value ?? ''))
export const readNumber = asNumber
