/*
 * Turns the first reply for a sport into one group of players per letter, then extends single
 * groups page by page. New data in the record rebuilds all groups from their first page, and
 * `loading` prevents two simultaneous requests for the same letter.
 */
import { reactive, ref, shallowReactive, watch } from 'vue'
import { useRecord } from '@/components/page/useRecord'
import { cabinetApi } from '@/serve/cabinet'
import type { Player } from '@/serve/card'
import { tellOutcome } from '@/services/outcome'

/**
 * Also decides whether a group may have more: 20 players received allow another request, 19 end
 * the group.
 */
const pageSize = 20

interface LetterGroup {
  letter: string
  players: Player[]
  nextPage: number
  hasMore: boolean
}

/** The players of a sport, grouped by initial letter. Each group loads more players on its own. */
export function useLetters(sportId: () => number | undefined) {
  const groups = ref<LetterGroup[]>([])
  const loading = shallowReactive(new Set<string>())
  const record = useRecord({
    load: (loadOptions) => cabinetApi.getInitPlayers({ sportId: sportId() ?? 0 }, loadOptions),
    when: () => sportId() !== undefined,
    read: (data) => (data?.length ? data : undefined),
  })
  watch(
    () => record.data,
    (data) =>
      (groups.value = (data ?? []).map(({ letter, players }) => ({
        letter,
        players: players ?? [],
        nextPage: 2,
        hasMore: (players?.length ?? 0) >= pageSize,
      }))),
  )

  async function loadMore(letter: string) {
    const group = groups.value.find((one) => one.letter === letter)
    if (!group || loading.has(letter)) return
    loading.add(letter)
    const request = cabinetApi.getMorePlayers(
      { sportId: sportId() ?? 0, initialLetter: letter, page: group.nextPage, pageSize },
      { hideLoading: true },
    )
    // Without success `nextPage` stays as it is, so the next call asks for the same page again.
    if (await tellOutcome(request)) {
      const players = (await request)?.data ?? []
      // Players already in the group are skipped, but `hasMore` counts the whole reply: 20
      // received with 3 known adds 17 and still allows more.
      const known = new Set(group.players.map(({ id }) => id))
      group.players.push(...players.filter(({ id }) => !known.has(id)))
      group.hasMore = players.length >= pageSize
      group.nextPage += 1
    }
    loading.delete(letter)
  }

  return reactive({ groups, record, loadMore, isLoading: (letter: string) => loading.has(letter) })
}
