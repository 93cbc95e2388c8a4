import { onScopeDispose, watch, type Ref } from 'vue'
import { usePage } from '@/platform/pages'

/** Makes "back" close an overlay instead of the page. While `isLocked` returns true, "back" does nothing. */
export function closeOnBack(shown: Ref<boolean>, isLocked: () => boolean = () => false) {
  const page = usePage()
  let uncover: (() => void) | undefined

  function cover() {
    uncover = page.registerOverlay(() => {
      if (isLocked()) cover()
      else shown.value = false
    })
  }

  function leave() {
    uncover?.()
    uncover = undefined
  }

  watch(
    shown,
    (isShown) => {
      leave()
      if (isShown) cover()
    },
    { immediate: true },
  )
  onScopeDispose(leave)
}
