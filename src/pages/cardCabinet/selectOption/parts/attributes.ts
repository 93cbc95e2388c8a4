import type { AttributeOption, CardFilter } from '@/serve/card'

// Attributes of a card that the user can choose, by the numbers that other pages pass as `type`.

/** Chosen from a fixed list. */
interface ListedAttribute {
  title: string
  kind: 'listed'
  field: 'year' | 'brand' | 'rc' | 'auto' | 'psa' | 'patch'
  options: () => AttributeOption[]
}

interface SportAttribute {
  title: string
  kind: 'sport'
  several: boolean
}

/** Found by a search, or typed. */
interface NamedAttribute {
  title: string
  kind: 'name'
  field: 'setName' | 'cardSet'
}

interface PlayerAttribute {
  title: string
  kind: 'player'
}

export type Attribute = ListedAttribute | SportAttribute | NamedAttribute | PlayerAttribute

const firstYear = 1980

function listYears(): AttributeOption[] {
  const year = new Date().getFullYear()
  return Array.from({ length: year - firstYear + 1 }, (_, ago) => ({ id: year - ago, name: String(year - ago) }))
}

const makers = ['PANINI', 'UD', 'TOPPS', 'FUTERA', 'FLEER', 'SKYBOX', 'ONYX', 'LEAF'].map((name, i) => ({ id: i + 1, name }))

/** Options for all cards, only those with a feature, and only those without. `first`: the ids are counted from here. */
const yesNoOptions = (first: number, yes: string, no: string) => () => [
  { id: first + 3, name: '全部' },
  { id: first + 1, name: yes },
  { id: first + 2, name: no },
]

export const attributes: Partial<Record<number, Attribute>> = {
  1: { title: '卡片类型', kind: 'sport', several: false },
  2: { title: '年代', kind: 'listed', field: 'year', options: listYears },
  3: { title: '厂商', kind: 'listed', field: 'brand', options: () => makers },
  4: { title: '系列', kind: 'name', field: 'setName' },
  5: { title: '卡种', kind: 'name', field: 'cardSet' },
  6: { title: '球员', kind: 'player' },
  7: { title: '新秀', kind: 'listed', field: 'rc', options: yesNoOptions(10_000, '仅新秀', '非新秀') },
  8: { title: '签字', kind: 'listed', field: 'auto', options: yesNoOptions(20_000, '签字', '非签字') },
  9: { title: '评级', kind: 'listed', field: 'psa', options: yesNoOptions(30_000, '评级卡', '非评级卡') },
  10: { title: '球衣', kind: 'listed', field: 'patch', options: yesNoOptions(50_000, '仅球衣', '非球衣') },
  11: { title: '卡片类型', kind: 'sport', several: true },
}

/** Name of the option that is currently chosen. */
export const chosenName = (card: CardFilter, field: ListedAttribute['field']) =>
  field === 'year' || field === 'brand' ? card[field] : card[field].name

/** Years and makers are stored by name, all other options as records. */
export const valueOf = (field: ListedAttribute['field'], option: AttributeOption) =>
  field === 'year' || field === 'brand' ? option.name : { ...option, checked: true }
