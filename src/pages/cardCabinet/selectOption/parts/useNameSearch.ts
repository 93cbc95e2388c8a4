import type { LoadOptions } from '@/serve/operation'
import { ref } from 'vue'
import { usePagedList, type PagedListOptions } from '@/components/list/usePagedList'
import type { AttributeQuery } from '@/serve/cabinet'
import { useCardStore } from '@/store/card'

type Options<Data, Row> = Pick<PagedListOptions<Data, Row>, 'rows' | 'keyOf'> & {
  /** The first search, which runs when the page opens. */
  text?: string
  load: (query: AttributeQuery, loadOptions: LoadOptions) => ReturnType<PagedListOptions<Data, Row>['load']>
}

/** Searches for names of sets or players in the chosen sports. */
export function useNameSearch<Data, Row extends object>({ text = '', load, ...options }: Options<Data, Row>) {
  /** The text in the search box. */
  const typed = ref(text)
  const keywords = ref(text)
  const searchCount = ref(0)
  const isShown = ref(text !== '')
  const sportId = useCardStore()
    .sportList.map(({ id }) => id)
    .join(',')

  const list = usePagedList({
    ...options,
    load: (page, pageSize, loadOptions) => load({ keywords: keywords.value, sportId, pageSize, page }, loadOptions),
    query: () => searchCount.value,
    when: () => isShown.value,
  })

  return {
    list,
    get typed() {
      return typed.value
    },
    set typed(value) {
      typed.value = value
    },
    /** True while results are shown or loading. */
    get isShown() {
      return isShown.value
    },
    /** An empty text repeats the last search. */
    search(wanted: string) {
      keywords.value = wanted || keywords.value
      searchCount.value++
      isShown.value = true
    },
    clear() {
      isShown.value = false
      list.clear()
    },
    /** The name saved by "done": the text in the box, or else the last search. */
    get text() {
      return typed.value.trim() || keywords.value
    },
  }
}
