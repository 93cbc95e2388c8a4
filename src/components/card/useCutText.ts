import { onBeforeUnmount, onMounted, reactive, type ShallowRef } from 'vue'

/** Whether a text of limited lines is cut, and whether the user has opened it. */
export function useCutText(text: Readonly<ShallowRef<HTMLElement | null>>, isWanted: () => boolean) {
  const cut = reactive({ isCut: false, isOpen: false })
  let observer: ResizeObserver | undefined
  onMounted(() => {
    if (!isWanted() || !text.value) return
    observer = new ResizeObserver(([entry]) => {
      // An open one is known to be longer. Heights of enlarged text are rounded apart.
      if (entry && !cut.isOpen) cut.isCut = entry.target.scrollHeight > entry.target.clientHeight + 1
    })
    observer.observe(text.value)
  })
  onBeforeUnmount(() => observer?.disconnect())
  return cut
}
