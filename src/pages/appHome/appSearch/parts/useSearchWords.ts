/*
 * Loads the search words of a signed-in user while they are seen, and deletes one or all of them.
 * Deleting one updates the loaded list in place, while deleting all reloads it.
 */
import { useRecord } from '@/components/page/useRecord'
import { confirm } from '@/platform/dialogs'
import { cardApi } from '@/serve/card'
import { tellOutcome } from '@/services/outcome'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'

/** What the user has searched for; the backend remembers it by itself. `when`: they are seen. */
export function useSearchWords(when: () => boolean) {
  const record = useRecord({
    load: () => cardApi.getSearchHistoryTag(),
    read: (data) => data?.userSearchTag ?? [],
    when: () => when() && isSignedIn(),
    reloadsOnReturn: true,
  })

  return {
    record,
    // A getter, so that each read gives the current words; a destructured copy would not follow
    // later changes.
    get all() {
      return record.data ?? []
    },
    remove: createSingleFlight(async (tagId: number) => {
      if (await tellOutcome(cardApi.delSearchHistoryTag({ tagId }))) record.update((words) => words.filter(({ id }) => id !== tagId))
    }),
    clear: createSingleFlight(async () => {
      // Declining ends here, before any request; the id 0 below stands for all words.
      if (!(await confirm({ content: '是否删除所有搜索标签？' }))) return
      if (await tellOutcome(cardApi.delSearchHistoryTag({ tagId: 0 }), '已删除全部历史记录')) void record.reload()
    }),
  }
}

export type SearchWords = ReturnType<typeof useSearchWords>
