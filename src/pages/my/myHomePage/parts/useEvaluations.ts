/*
 * Loads the reviews of one user page by page, limited to the selected kind, and builds the filter
 * labels with their counts. The replies supply both the rows and the counts.
 */
import { reactive, ref } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'
import { userApi, type UserEvaluation } from '@/serve/user'

export type EvaluationRow = { listed: 'evaluation'; place: number } & UserEvaluation

const names = [
  [0, '全部'],
  [1, '好评'],
  [2, '差评'],
] as const

/** Reviews of a user by trading partners. `kind`: 0 all, 1 good, 2 bad. */
export function useEvaluations(userID: number, isShown: () => boolean) {
  const kind = ref<0 | 1 | 2>(0)
  const counts = ref<number[]>([])

  const list = usePagedList({
    query: () => kind.value,
    when: isShown,
    // Kind 0 is falsy, so `isFiveStar` is left out and all reviews match. Kind 1 sends 1 and kind
    // 2 sends 0.
    load: (pageNumber, pageSize, loadOptions) =>
      userApi.userevaluate({ pageNumber, pageSize, userID, ...(kind.value && { isFiveStar: kind.value === 1 ? 1 : 0 }) }, loadOptions),
    rows({ total, goodEvaluateCount, badEvaluateCount, orderVoteEvaluateInfoList }, requestedRows) {
      // Only replies for all reviews update the counts, so a filtered total can't replace the
      // overall one.
      if (!kind.value) counts.value = [total, goodEvaluateCount, badEvaluateCount]
      const found = orderVoteEvaluateInfoList ?? []
      // Reviews have no ids: their position in the list is the key.
      return {
        rows: found.map((evaluation, index): EvaluationRow => ({ ...evaluation, listed: 'evaluation', place: requestedRows + index })),
        more: found.length > 0 && requestedRows < total,
      }
    },
    keyOf: ({ place }) => place,
  })

  return reactive({
    kind,
    list,
    // Before the counts arrive, a label is the bare name. A count of 0 is kept, as in "差评 0".
    options: () =>
      names.map(([value, name]) => [value, [name, counts.value[value]].filter((part) => part !== undefined).join(' ')] as const),
  })
}
