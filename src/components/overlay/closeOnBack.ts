import { onScopeDispose, watch, type Ref } from 'vue'
import { usePage } from '@/platform/pages'

/** While an overlay of the page is shown, "back" closes it first; or does nothing, as long as it has to stay. */
export function closeOnBack(shown: Ref<boolean>, mustStay: () => boolean = () => false) {
  const page = usePage()
  let uncover: (() => void) | undefined

  function cover() {
    uncover = page.coverBack(() => {
      if (mustStay()) cover()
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
