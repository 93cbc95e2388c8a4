import type { Sport } from '@/serve/cabinet'
import type { AttributeOption, CardFilter, ChosenPlayer } from '@/serve/card'
import type { UserLabels, UserLabelsUpdate } from '@/serve/user'
import { joinNames } from '@/utils/text'

/** The cards that a person or group collects. Stored in the `card` store during the selection. */
export interface CardPreference {
  sportList: readonly Sport[]
  playerList: readonly ChosenPlayer[]
  cardData: Pick<CardFilter, 'rc' | 'auto' | 'psa' | 'patch'>
}

type Kind = keyof CardPreference['cardData']

/** The filter field and names of each kind. Codes count up from `codes`: 1 yes, 2 no, 3 "全部". */
const kinds: Record<string, { field: Kind; codes: number; names: [yes: string, no: string] }> = {
  新秀: { field: 'rc', codes: 10_000, names: ['仅新秀', '非新秀'] },
  签字: { field: 'auto', codes: 20_000, names: ['签字', '非签字'] },
  评级: { field: 'psa', codes: 30_000, names: ['评级卡', '非评级卡'] },
  球衣: { field: 'patch', codes: 50_000, names: ['仅球衣', '非球衣'] },
}

const all = (id: number): AttributeOption => ({ id, name: '全部' })
export const everyCard: CardPreference['cardData'] = { rc: all(10_003), auto: all(20_003), psa: all(30_003), patch: all(50_003) }

/** Converts a person's labels. `cardData` lacks kinds without a label. */
export function readLabels({ userLabels = [], comment = '' }: UserLabels) {
  const sportList: Sport[] = []
  const playerList: ChosenPlayer[] = []
  const cardData: Partial<CardPreference['cardData']> = {}
  for (const { id, name = '', code } of userLabels ?? []) {
    const [kind = '', value = ''] = name.split(':')
    const [first = '', second = ''] = value.split('/')
    const known = kinds[kind]
    if (known) {
      const chosen = known.names[id - known.codes - 1]
      cardData[known.field] = chosen ? { id, name: chosen } : all(known.codes + 3)
    } else if (kind === '球员') playerList.push({ id: Number(code), cname: first, name: second })
    else if (kind === '运动类型') sportList.push({ id: Number(code), name: first, ename: second })
  }
  return { sportList, playerList, cardData, comment: comment ?? '' }
}

/** Converts a preference into labels. Leaves out typed players without an id: the backend doesn't know them. */
export function labelsOf({ sportList, playerList, cardData }: CardPreference, comment: string): UserLabelsUpdate {
  return {
    sportLabels: sportList.map(({ id }) => String(id)),
    playerLabels: playerList.flatMap(({ id }) => (id ? String(id) : [])),
    rookie: cardData.rc.id,
    garded: cardData.psa.id,
    auto: cardData.auto.id,
    memorabilia: cardData.patch.id,
    comment,
  }
}

interface PreferenceLine {
  label: string
  /** The selection page's `type` for this line. */
  type: number
  text: string
}

export const preferenceLines = ({ sportList, playerList, cardData }: CardPreference): PreferenceLine[] => [
  { label: '卡片类型', type: 11, text: sportList.map(({ name, ename }) => joinNames(name, ename)).join('、') },
  { label: '球员', type: 6, text: playerList.map(({ cname, name }) => joinNames(cname, name)).join('、') },
  { label: '新秀', type: 7, text: cardData.rc.name },
  { label: '签字', type: 8, text: cardData.auto.name },
  { label: '评级', type: 9, text: cardData.psa.name },
  { label: '球衣', type: 10, text: cardData.patch.name },
]
