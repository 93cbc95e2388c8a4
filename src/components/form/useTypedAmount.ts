import { ref, watch, type Ref } from 'vue'
import { dropSurplus, readAmount, unreadable, type AmountRules } from './readAmount'

/**
 * A field for money keeps its text as somebody types it, and hands on the amount that it says;
 * when it is left, it shows that amount. What says none stays, and hands on `unreadable`.
 */
export function useTypedAmount(amount: Ref<string>, rules: () => AmountRules) {
  const text = ref('')
  const read = () => readAmount(text.value, rules()) ?? unreadable
  // What was typed there before is gone.
  if (amount.value === unreadable) amount.value = ''
  watch(amount, (given) => given !== read() && (text.value = given), { immediate: true })

  return {
    get text() {
      return text.value
    },
    set text(typed) {
      text.value = dropSurplus(typed, rules())
      amount.value = read()
    },
    get isWrong() {
      return read() === unreadable
    },
    drop: (typed: string) => dropSurplus(typed, rules()),
    /** The field is left. */
    settle() {
      if (read() !== unreadable) text.value = amount.value = read()
    },
  }
}
