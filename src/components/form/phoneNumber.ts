import { chooseAction } from '@/platform/dialogs'
import { toPlain } from './readAmount'

/** Supported country codes. */
const areas = [
  ['86', '中国大陆'],
  ['1', '美国、加拿大'],
  ['61', '澳大利亚'],
  ['852', '中国香港'],
  ['853', '中国澳门'],
  ['886', '中国台湾'],
] as const

export const isAreaCode = (code: unknown) => areas.some(([known]) => known === String(code))

/** Returns undefined when the user cancelled. */
export async function chooseAreaCode(): Promise<string | undefined> {
  return areas[await chooseAction(areas.map(([code, name]) => `+${code}  ${name}`))]?.[0]
}

/** Extracts the digits. Pasted numbers may contain spaces, dashes and "+86". */
export const readDigits = (text: string, length = Number.POSITIVE_INFINITY): string =>
  toPlain(text)
    .replace(/^\s*\+86/, '')
    .replace(/\D/g, '')
    .slice(0, length)
