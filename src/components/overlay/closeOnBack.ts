import { onScopeDispose, watch, type Ref } from 'vue'
import { usePage } from '@/platform/pages'

/** While an overlay of the page is shown, "back" closes it first. */
export function closeOnBack(shown: Ref<boolean>) {
  const page = usePage()
  let uncover: (() => void) | undefined
  watch(
    shown,
    (isShown) => {
      uncover?.()
      uncover = isShown ? page.coverBack(() => (shown.value = false)) : undefined
    },
    { immediate: true },
  )
  onScopeDispose(() => uncover?.())
}
