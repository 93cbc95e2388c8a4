import { reactive, ref, watch, type Ref } from 'vue'

/** One search box over several tabs. What is typed counts once it is searched for, or another tab is opened. */
export function useTabSearch(tab: Ref<number>) {
  const text = ref('')
  const searched = ref('')
  /** Counts the searches: a list whose `query` holds it asks anew, also for the same. */
  const asked = ref(0)
  const take = () => void (searched.value = text.value.trim())
  watch(tab, take)

  function search() {
    take()
    asked.value++
  }

  return reactive({ text, searched, asked, search })
}
