/*
 * Mounts the editor and puts its methods, its current value and a log of its events on globalThis,
 * where a test reaches them through page.evaluate. Typing and setValue both write the same ref,
 * which is rendered back into the editor. The global is assigned after mounting, so its presence
 * means that the editor is there.
 */
import { createApp, h, ref, type ComponentPublicInstance } from 'vue'
import RichEditor from '@/components/chat/input/RichEditor.vue'
import type { RichText } from '@/components/chat/input/richText'

// Renders the editor alone on a page. Like a chat, passes the reported value back to it.

type Methods = Record<string, (...given: unknown[]) => unknown>

const value = ref<RichText>('')
const editor = ref<ComponentPublicInstance>()
const events: string[] = []
const note = (name: string) => () => void events.push(name)

createApp(() =>
  h(RichEditor, {
    ref: editor,
    modelValue: value.value,
    placeholder: '说点什么',
    maxlength: 20,
    onInput: (change) => (value.value = change.value),
    onConfirm: note('confirm'),
    onFocus: note('focus'),
    onBlur: note('blur'),
  }),
).mount('#app')

const tools = {
  heard: events,
  read: () => value.value,
  setValue: (given: RichText) => void (value.value = given),
  // A name that the editor doesn't expose gives undefined instead of an error.
  call: (name: string, ...given: unknown[]) => (editor.value as unknown as Methods)[name]?.(...given),
}
declare global {
  var editorTools: typeof tools
}
globalThis.editorTools = tools
