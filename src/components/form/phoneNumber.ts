import { chooseAction } from '@/platform/dialogs'
import { toPlain } from './readAmount'

/** Calling codes that an account or an address can have. */
const areas = [
  ['86', '中国大陆'],
  ['1', '美国、加拿大'],
  ['61', '澳大利亚'],
  ['852', '中国香港'],
  ['853', '中国澳门'],
  ['886', '中国台湾'],
] as const

export const isAreaCode = (code: unknown) => areas.some(([known]) => known === String(code))

/** Nothing when the user went back. */
export async function chooseAreaCode(): Promise<string | undefined> {
  return areas[await chooseAction(areas.map(([code, name]) => `+${code}  ${name}`))]?.[0]
}

/** Pasted numbers bring blanks, dashes and the home area code. */
export const readDigits = (text: string, length = Number.POSITIVE_INFINITY): string =>
  toPlain(text)
    .replace(/^\s*\+86/, '')
    .replace(/\D/g, '')
    .slice(0, length)
