import { onBeforeUnmount, onMounted, reactive, type ShallowRef } from 'vue'

/** Detects whether a text with limited lines is truncated, and keeps whether the user has expanded it. */
export function useCutText(text: Readonly<ShallowRef<HTMLElement | null>>, isWanted: () => boolean) {
  const cut = reactive({ isCut: false, isOpen: false })
  let observer: ResizeObserver | undefined
  onMounted(() => {
    if (!isWanted() || !text.value) return
    observer = new ResizeObserver(([entry]) => {
      // Expanded text keeps its state. The 1 px allows for rounding with enlarged text.
      if (entry && !cut.isOpen) cut.isCut = entry.target.scrollHeight > entry.target.clientHeight + 1
    })
    observer.observe(text.value)
  })
  onBeforeUnmount(() => observer?.disconnect())
  return cut
}
