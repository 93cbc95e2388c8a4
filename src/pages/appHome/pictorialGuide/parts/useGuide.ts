/*
 * Runs a cascade of choices in which each level has its own record of counts, requested with the
 * choices above it. A level opens once all levels above have a value; choosing one clears those
 * below, which locks the deeper ones again. The computed levels join counts, choices and the sport
 * names from the user store into texts for display.
 */
import type { LoadOptions } from '@/serve/operation'
import { computed, reactive, ref } from 'vue'
import { useRecord } from '@/components/page/useRecord'
import { cardApi } from '@/serve/card'
import { loadSports } from '@/services/sports'
import { useUserStore } from '@/store/user'
import { filterAbove, levelNames, readLevel, type GuideChoices } from './guide'

/** Lets the user choose cards of the checklist level by level. */
export function useGuide() {
  const user = useUserStore()
  const choices = ref<GuideChoices>(levelNames.map(() => ''))
  // Nothing lies above level 0, and `every` is true for an empty array, so the first level is open
  // from the start.
  const isOpen = (level: number) => choices.value.slice(0, level).every(Boolean)

  async function load(level: number, loadOptions: LoadOptions) {
    // Waits for the sports too, because their names are checked in the store right after.
    const [reply] = await Promise.all([
      cardApi.getSportIllustrated(filterAbove(choices.value, level), loadOptions),
      level === 0 && loadSports(),
    ])
    // Sports can't be offered without their names: counts as a failure, which the user can retry.
    return level === 0 && user.sportArray.length === 0 ? undefined : reply
  }
  const records = levelNames.map((_, level) =>
    useRecord({
      load: (loadOptions) => load(level, loadOptions),
      read: (data) => data ?? [],
      // Holds only what the request depends on: a choice at level 2 changes the query of levels 3
      // and 4, but not its own.
      query: () => choices.value.slice(0, level),
      when: () => isOpen(level),
    }),
  )

  const levels = computed(() =>
    levelNames.map((label, level) => {
      const options = readLevel(level, records[level]?.data ?? [], user.sportArray)
      // An id for a sport, otherwise a name. It is shown with its count, or bare while the options
      // don't contain it.
      const chosen = choices.value[level] ?? ''
      return {
        label,
        options,
        state: records[level]?.state ?? 'first',
        value: options.find(([value]) => value === chosen)?.[1] ?? chosen,
        locked: !isOpen(level),
      }
    }),
  )

  return reactive({
    choices,
    levels,
    /** Choosing a value clears the levels below. */
    choose: (level: number, value: string) =>
      void (choices.value = choices.value.map((old, at) => (at < level ? old : at === level ? value : ''))),
    reload: (level: number) => records[level]?.reload(),
  })
}
