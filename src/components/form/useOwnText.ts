import { reactive, ref, watch } from 'vue'
import { usePage } from '@/platform/pages'

interface Options {
  /** What the user says so far, as the store has it. */
  known: () => string | undefined
  /** Reads it anew, for the store. False when that failed, which the user has been told. */
  load: () => Promise<boolean>
  /** True once it is saved. */
  change: (text: string) => Promise<boolean>
}

/** For a form of one text. It follows what another phone has written until something is typed, and only that is saved. */
export function useOwnText({ known, load, change }: Options) {
  const { back } = usePage()
  const text = ref(known() ?? '')
  /** Only the reply may have been lost: what the user types from then on is theirs, also what stood there before. */
  let isSent = false
  watch(known, (now, before) => !isSent && text.value === (before ?? '') && (text.value = now ?? ''), { flush: 'sync' })
  void load()

  return reactive({
    text,
    async save() {
      if (!(await load())) return
      if (text.value !== known()) {
        isSent = true
        if (!(await change(text.value))) return
      }
      await back()
    },
  })
}
