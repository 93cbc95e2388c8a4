import type { Option } from '@/components/form/OptionSheet.vue'
import type { IllustratedCount, IllustratedFilter } from '@/serve/card'
import type { Sport } from '@/serve/cabinet'

/** The levels of the checklist, from the sport down. The options of a level depend on the choices above it. */
export const levelNames = ['类型', '年份', '厂商', '系列', '卡种'] as const

/** One value for each level; empty where nothing is chosen. */
export type GuideChoices = readonly string[]

/** The choices above a level, as a filter for its request. */
export function filterAbove([sportId, year, brand, setName]: GuideChoices, level: number): IllustratedFilter {
  return {
    ...(level > 0 && { sportId: Number(sportId) }),
    ...(level > 1 && { year: Number(year) }),
    ...(level > 2 && { brand }),
    ...(level > 3 && { setName }),
  }
}

const newestFirst = (a: Option, b: Option) => Number(b[0]) - Number(a[0])
const countText = (count: number) => ` (${count}条)`

/** The options of a level. Sports are identified by id, all others by name; years begin with the newest. */
export function readLevel(level: number, counts: readonly IllustratedCount[], sports: readonly Sport[]): readonly Option[] {
  if (level === 0) {
    return sports.flatMap(({ id, name }): Option[] => {
      const count = counts.reduce((sum, one) => sum + (one.sportId === id ? one.value : 0), 0)
      return count > 0 ? [[String(id), name + countText(count)]] : []
    })
  }
  // Cards without a name on this level can't be searched for by it.
  const options = counts.flatMap(({ label, value }): Option[] => (label ? [[label, label + countText(value)]] : []))
  return level === 1 ? options.sort(newestFirst) : options
}

/** The search for the chosen cards; undefined until sport and year are chosen. */
export function guideSearch([sportId, year, ...others]: GuideChoices) {
  return sportId && year ? { sportId: Number(sportId), searchValue: [year, ...others].filter(Boolean).join(' ') } : undefined
}
