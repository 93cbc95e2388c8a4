/*
 * Loads recent and popular searches as one record and lets the user delete the recent ones. After
 * one is deleted, the loaded list is filtered locally; after all are deleted, the record is loaded
 * again.
 */
import { useRecord } from '@/components/page/useRecord'
import { confirm } from '@/platform/dialogs'
import { cardApi } from '@/serve/card'
import { tellOutcome } from '@/services/outcome'
import { createSingleFlight } from '@/utils/timing'

interface Options {
  /** Whether the searches are visible. */
  when?: () => boolean
  /** Texts for deleting all searches: the question, and the toast afterwards. */
  texts?: { question: string; done: string }
}

const usualTexts = { question: '是否删除所有搜索标签？', done: '已删除全部历史记录' }

/** The user's recent searches and popular ones. The backend records both. */
export function useSearchWords({ when, texts = usualTexts }: Options = {}) {
  const record = useRecord({
    load: (loadOptions) => cardApi.getSearchHistoryTag(undefined, loadOptions),
    // Spreading a missing reply gives an empty object, so both lists fall back to empty arrays.
    read: (data) => ({ ...data }),
    when,
  })
  const own = () => record.data?.userSearchTag ?? []

  return {
    record,
    // A getter reads the current record on each access; destructuring it would keep an old list.
    get all() {
      return own()
    },
    get popular() {
      return record.data?.hotTags ?? []
    },
    remove: createSingleFlight(async (tagId: number) => {
      if (await tellOutcome(cardApi.delSearchHistoryTag({ tagId })))
        record.update({ userSearchTag: own().filter(({ id }) => id !== tagId) })
    }),
    clear: createSingleFlight(async () => {
      if (!(await confirm({ content: texts.question }))) return
      // Tag id 0 means all searches here. The reload isn't awaited, so `clear` ends before it
      // does.
      if (await tellOutcome(cardApi.delSearchHistoryTag({ tagId: 0 }), texts.done)) void record.reload()
    }),
  }
}

export type SearchWords = ReturnType<typeof useSearchWords>
