/*
 * Mounts the real field in a detached element, under a parent that writes each emitted value back,
 * and imitates an input method with composition events.
 */
import { createApp, h, ref } from 'vue'
import { expect, test } from 'vitest'
import FormField from './FormField.vue'

test('text that is still being composed updates the model, and is never truncated', () => {
  const text = ref('')
  const place = document.createElement('div')
  const app = createApp(() =>
    h(FormField, { modelValue: text.value, 'onUpdate:modelValue': (value: string) => (text.value = value), max: 5 }),
  )
  app.mount(place)
  const input = place.querySelector('input')
  const compose = (value: string) => {
    if (!input) return
    input.value = value
    input.dispatchEvent(new InputEvent('input', { bubbles: true, isComposing: true }))
  }
  input?.dispatchEvent(new Event('compositionstart'))
  compose('hello')
  expect(text.value).toBe('hello')
  compose('hello you')
  // "hello you" has nine characters and the maximum is five: the model holds only "hello", while
  // the input keeps the whole composition.
  expect([text.value, input?.value]).toEqual(['hello', 'hello you'])
  app.unmount()
})
