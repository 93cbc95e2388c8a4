import type { LoadOptions } from '@/serve/operation'
import { ref } from 'vue'
import { usePagedList, type PagedListOptions } from '@/components/list/usePagedList'
import type { AttributeQuery } from '@/serve/cabinet'
import { useCardStore } from '@/store/card'

type Options<Data, Row> = Pick<PagedListOptions<Data, Row>, 'rows' | 'keyOf'> & {
  /** Searched at once. */
  text?: string
  load: (query: AttributeQuery, loadOptions: LoadOptions) => ReturnType<PagedListOptions<Data, Row>['load']>
}

/** Searches names of sets and players, in the sports that are chosen. */
export function useNameSearch<Data, Row extends object>({ text = '', load, ...options }: Options<Data, Row>) {
  /** As it stands in the box. */
  const typed = ref(text)
  const keywords = ref(text)
  const searches = ref(0)
  const isShown = ref(text !== '')
  const sportId = useCardStore()
    .sportList.map(({ id }) => id)
    .join(',')

  const list = usePagedList({
    ...options,
    load: (page, pageSize, loadOptions) => load({ keywords: keywords.value, sportId, pageSize, page }, loadOptions),
    query: () => searches.value,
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
    /** There are results to show, or on their way. */
    get isShown() {
      return isShown.value
    },
    /** An empty text asks for the last one again. */
    search(wanted: string) {
      keywords.value = wanted || keywords.value
      searches.value++
      isShown.value = true
    },
    clear() {
      isShown.value = false
      list.clear()
    },
    /** What "done" takes: the text in the box, or else what was searched last. */
    get text() {
      return typed.value.trim() || keywords.value
    },
  }
}
