/*
 * Runs the same steps against both money fields, which must treat text alike. One mounted field
 * lives through all of them, so each step starts from the text and amount that the previous one
 * left.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import MoneyField from './MoneyField.vue'
import MoneyInput from './MoneyInput.vue'
import { amountFault } from './readAmount'

test.each([MoneyField, MoneyInput])(
  'a field emits the amount that its text means, and shows it on blur; invalid text stays',
  async (field) => {
    const amount = ref('')
    const place = document.createElement('div')
    const app = createApp(() =>
      h(field, { modelValue: amount.value, 'onUpdate:modelValue': (value?: string) => (amount.value = value ?? '') }),
    )
    app.mount(place)
    const input = place.querySelector('input') as HTMLInputElement
    async function type(text: string, leaves = true) {
      input.value = text
      input.dispatchEvent(new InputEvent('input', { bubbles: true }))
      if (leaves) input.dispatchEvent(new FocusEvent('blur'))
      // The parent passes the new amount down only when it renders again, so the input is read
      // after a tick.
      await nextTick()
      return [input.value, amount.value]
    }
    // Digit by digit: only the end shows whether a comma separates thousands.
    for (const text of ['1', '1,', '1,2', '1,25']) await type(text, false)
    expect(await type('1,250', false)).toEqual(['1,250', '1250'])
    expect(await type('12,50')).toEqual(['12.50', '12.50'])
    // There is no blur here: the third decimal is already dropped while typing.
    expect(await type('12.505', false)).toEqual(['12.50', '12.50'])
    expect(await type('1e3')).toEqual(['1e3', 'NaN'])
    if (field === MoneyField) expect(place.textContent).toContain(amountFault)
    // An amount set from outside replaces even the invalid text left by the previous step.
    amount.value = '88'
    await nextTick()
    expect(input.value).toBe('88')
    app.unmount()
  },
)
