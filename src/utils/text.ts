/** Mode 1: a person's name. Other modes: a phone number or an e-mail address. */
export function maskPrivacy<Value>(value: Value, mode?: number): Value | string {
  if (typeof value !== 'string' || !value.trim()) return value
  if (mode === 1) return value.length < 2 ? value : `${value[0]}*${value.slice(2)}`
  if (/^\d{11}$/.test(value)) return `${value.slice(0, 3)}****${value.slice(-4)}`
  const [, name = '', domain] = /^([\w.-]+)@([\w.-]+\.[a-z]{2,})$/i.exec(value) ?? []
  return name.length > 4 ? `${name.slice(0, 2)}****${name.slice(-2)}@${domain}` : value
}

/** Returns empty text for anything that isn't a phone number: some sign-in names aren't. */
export function maskPhone(value: number | string | null | undefined): string {
  const phone = String(value ?? '')
  if (!/^\+?\d+$/.test(phone)) return ''
  if (phone.length <= 6) return phone
  const kept = Math.floor((phone.length - 4) / 2)
  return `${phone.slice(0, kept)}****${phone.slice(kept + 4)}`
}

/** Joins a name in two languages, "篮球/Basketball". Either may be missing. */
export const joinNames = (...names: (string | undefined)[]) => names.filter(Boolean).join('/')

/** The Chinese part of a name made by `joinNames`. */
export const firstName = (names: string) => names.split('/')[0] ?? names

/** "广东电信" becomes "广东". */
export const stripCarrierName = (region: string | null | undefined) => (region ?? '').replace(/中国|电信|联通|移动/g, '')

/** Sport ids of the catalogue and the exchange market. */
export const exchangeSports = [
  [1, '篮球'],
  [2, '足球'],
  [3, 'TGA'],
  [4, '橄榄球'],
  [5, '棒球'],
] as const

export const getSportName = (sportId: number | string) => exchangeSports.find(([id]) => id === Number(sportId))?.[1] ?? ''
