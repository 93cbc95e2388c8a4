import { reactive, ref, watch } from 'vue'
import { usePage } from '@/platform/pages'

interface Options {
  /** The stored text. */
  stored: () => string | undefined
  /** Reloads the stored text. Returns false on failure, after telling the user. */
  load: () => Promise<boolean>
  /** Saves the text. Returns true on success. */
  change: (text: string) => Promise<boolean>
}

/** State of a form with a single text. Changes from other devices are shown until the user edits the text. */
export function useTextForm({ stored, load, change }: Options) {
  const { back } = usePage()
  const text = ref(stored() ?? '')
  /** After the first save attempt, stored changes no longer replace the text: the response may have been lost. */
  let isSent = false
  watch(stored, (now, before) => !isSent && text.value === (before ?? '') && (text.value = now ?? ''), { flush: 'sync' })
  void load()

  return reactive({
    text,
    async save() {
      if (!(await load())) return
      if (text.value !== stored()) {
        isSent = true
        if (!(await change(text.value))) return
      }
      await back()
    },
  })
}
