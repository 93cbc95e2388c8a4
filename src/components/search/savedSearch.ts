import type { AuctionSearchBody } from '@/serve/auction'
import type { Sport } from '@/serve/cabinet'
import type { SavedSearch } from '@/serve/user'
import { asNumber, asRecord, asText, readJson, type Read } from '@/platform/records'
import type { CardChoices } from './choices'
import { sportNames } from './searchFields'

/** A saved auction search. Leaves out paging, and the brokers that the user has hidden. */
export type StoredSearch = Omit<AuctionSearchBody, 'page' | 'pageSize' | 'timestamp' | 'blackAgentIds' | 'keyword'> & { keyword: string }

/** The fields that the app reads from a saved search. Each one is checked, because older releases may have saved other types. */
const asSearch = asRecord({
  keyword: asText,
  cardType: asText,
  rc: asNumber,
  sign: asNumber,
  isGrade: asNumber,
  priceMin: asNumber,
  priceMax: asNumber,
  aiPriceMin: asNumber,
  aiPriceMax: asNumber,
})
export type ReadSearch = Read<typeof asSearch>

/** Reads the JSON text of a saved search. Push notifications contain the same text. */
export const readStoredSearch = (text: unknown) => readJson(text, asSearch)

export interface KnownSearch extends SavedSearch {
  search: ReadSearch & { keyword: string }
  /** Describes the filter, such as "篮球 签字 当前价格100-500"; can be empty. */
  words: string
  /** Time of the next day's notification, such as "09:00"; empty for none. */
  time: string
}

export function storedSearch(
  { page: _page, pageSize: _size, timestamp: _time, blackAgentIds: _hidden, ...search }: Partial<AuctionSearchBody>,
  keyword: string,
): StoredSearch {
  return { ...search, keyword }
}

export const minutesOf = (time: string) => {
  const [hours = 0, minutes = 0] = time.split(':').map(Number)
  return hours * 60 + minutes
}

export const timeOf = (minutes: number) => [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':')

const kindNames = { rc: ['新秀', '非新秀'], sign: ['签字', '非签字'], isGrade: ['评级卡', '非评级卡'] } as const

function describeRange(name: string, lowest?: number, highest?: number): string {
  if (lowest && highest) return `${name}${lowest}-${highest}`
  return lowest ? `${name}>${lowest}` : highest ? `${name}<${highest}` : ''
}

function describe(search: ReadSearch): string {
  const kinds = (['rc', 'sign', 'isGrade'] as const).map((kind) => search[kind] && kindNames[kind][search[kind] === 1 ? 0 : 1])
  const ranges = [
    describeRange('AI估价', search.aiPriceMin, search.aiPriceMax),
    describeRange('当前价格', search.priceMin, search.priceMax),
  ]
  return [search.cardType, ...kinds, ...ranges].filter(Boolean).join(' ')
}

/** Returns undefined for a search without a keyword, and for unreadable ones. */
export function readSearch(saved: SavedSearch): KnownSearch | undefined {
  const { keyword, ...search } = readStoredSearch(saved.jsonData) ?? {}
  if (!keyword) return undefined
  const { noticeFlag, pushMinutes = 0 } = saved
  return {
    ...saved,
    search: { ...search, keyword },
    words: describe(search),
    time: pushMinutes > 0 || noticeFlag === 1 ? timeOf(pushMinutes) : '',
  }
}

/** Converts a saved search into filter options. Seller and sort stay unchanged. */
export function choicesOf(search: ReadSearch, all: readonly Sport[]): Partial<CardChoices> {
  const names = (search.cardType ?? '').split(',')
  const text = (amount?: number) => (amount ? String(amount) : '')
  return {
    sports: all.filter((sport) => names.includes(sportNames({ sports: [sport] }))),
    rookie: search.rc ? 1 : 0,
    signed: search.sign ? 1 : 0,
    graded: search.isGrade ? 1 : 0,
    lowest: text(search.priceMin),
    highest: text(search.priceMax),
    lowestEstimate: text(search.aiPriceMin),
    highestEstimate: text(search.aiPriceMax),
  }
}
