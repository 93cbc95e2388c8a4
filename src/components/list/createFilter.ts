import { computed, reactive, shallowRef, type ShallowRef } from 'vue'

/**
 * Filter of a list. `draft` holds the choices in the `FilterSheet`, `applied` the confirmed ones, which requests use. Choices that were not
 * confirmed stay in the sheet.
 */
export function createFilter<Choices extends object>(start: () => Choices) {
  const draft = reactive(start()) as Choices
  const applied = shallowRef(start()) as ShallowRef<Choices>
  const isActive = computed(() => JSON.stringify(applied.value) !== JSON.stringify(start()))
  const apply = () => void (applied.value = { ...draft })

  return {
    draft,
    /** A new object after each confirmation, even with the same choices. */
    get applied() {
      return applied.value
    },
    /** True when the applied choices differ from the initial ones. */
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

/** Functions that a `FilterSheet` calls. */
export interface Filter {
  /** Returns false for invalid choices, after telling the user. The sheet then stays open. */
  apply: () => unknown
  reset: () => unknown
}
