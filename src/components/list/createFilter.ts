import { computed, reactive, shallowRef, type ShallowRef } from 'vue'

/**
 * What a list is filtered by. `draft` is what a `FilterSheet` shows and changes; lists ask by `applied`.
 * Choices left without "confirm" change no list, and stand there when the sheet opens again.
 */
export function createFilter<Choices extends object>(start: () => Choices) {
  const draft = reactive(start()) as Choices
  const applied = shallowRef(start()) as ShallowRef<Choices>
  const isActive = computed(() => JSON.stringify(applied.value) !== JSON.stringify(start()))
  const apply = () => void (applied.value = { ...draft })

  return {
    draft,
    /** Another record each time that something is applied, also when it says the same. */
    get applied() {
      return applied.value
    },
    /** Something is filtered. */
    get isActive() {
      return isActive.value
    },
    apply,
    reset() {
      Object.assign(draft, start())
      apply()
    },
  }
}

/** What a `FilterSheet` does with it. */
export interface Filter {
  /** False: what was chosen can't be applied, and the user knows why; the sheet stays. */
  apply: () => unknown
  reset: () => unknown
}
