import { reactive, ref, watch, type Ref } from 'vue'

interface SearchPlace {
  /** The current tab of the searched lists. */
  tab?: Ref<unknown>
  /** The filter beside the search field. */
  filter?: { readonly applied: object }
}

/** Search field above one or more lists. Requests use the typed text only after a search, a filter or a change of tab. */
export function useTabSearch({ tab, filter }: SearchPlace = {}) {
  const text = ref('')
  const searched = ref('')
  /** Number of searches. A list with this in its `query` reloads after each search, even for the same text. */
  const searchCount = ref(0)

  function search() {
    searched.value = text.value.trim()
    searchCount.value++
  }

  // Synchronous, so that lists see the text and the filter change together.
  if (tab) watch(tab, () => text.value.trim() !== searched.value && search(), { flush: 'sync' })
  if (filter) watch(() => filter.applied, search, { flush: 'sync' })

  return reactive({ text, searched, searchCount, search })
}

/** The part that the searched lists need. */
export type TabSearch = Readonly<Pick<ReturnType<typeof useTabSearch>, 'searched' | 'searchCount'>>
