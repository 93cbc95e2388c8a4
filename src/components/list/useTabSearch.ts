import { reactive, ref, watch, type Ref } from 'vue'

interface SearchPlace {
  /** The tabs that the box searches. */
  tab?: Ref<unknown>
  /** What a filter beside the box has `applied`. */
  filter?: { readonly applied: object }
}

/**
 * A search box over a list, or over several tabs. What is typed counts once it is searched for, a filter is applied, or another tab is opened;
 * until then no list asks by it, nor does its next page.
 */
export function useTabSearch({ tab, filter }: SearchPlace = {}) {
  const text = ref('')
  const searched = ref('')
  /** Counts the searches. A list whose `query` holds it asks anew with each, also for the same. */
  const asked = ref(0)

  function search() {
    searched.value = text.value.trim()
    asked.value++
  }

  // At once, so that lists see words and filter change together.
  if (tab) watch(tab, () => text.value.trim() !== searched.value && search(), { flush: 'sync' })
  if (filter) watch(() => filter.applied, search, { flush: 'sync' })

  return reactive({ text, searched, asked, search })
}

/** For the lists that it searches. */
export type TabSearch = Readonly<Pick<ReturnType<typeof useTabSearch>, 'searched' | 'asked'>>
