import { ref, watch, type Ref } from 'vue'
import { dropExtraDecimals, readAmount, invalidAmount, type AmountRules } from './readAmount'

/**
 * Connects the text of a money field with its amount. The text stays as typed until the field loses focus, and then
 * shows the amount. For invalid text, the amount is `invalidAmount`.
 */
export function useTypedAmount(amount: Ref<string>, rules: () => AmountRules) {
  const text = ref('')
  const read = () => readAmount(text.value, rules()) ?? invalidAmount
  // The invalid text that caused this value is no longer known.
  if (amount.value === invalidAmount) amount.value = ''
  watch(amount, (given) => given !== read() && (text.value = given), { immediate: true })

  return {
    get text() {
      return text.value
    },
    set text(typed) {
      text.value = dropExtraDecimals(typed, rules())
      amount.value = read()
    },
    get isWrong() {
      return read() === invalidAmount
    },
    drop: (typed: string) => dropExtraDecimals(typed, rules()),
    /** Call it on blur. */
    settle() {
      if (read() !== invalidAmount) text.value = amount.value = read()
    },
  }
}
