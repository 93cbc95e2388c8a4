import { onScopeDispose } from 'vue'
import { coverFrameSteps } from './address'
import { usePage } from './usePage'

/** For a page that shows a web page of others: "back" leaves it, however far somebody has gone in there. */
export function leaveFrameAtOnce() {
  const page = usePage()
  let length = 0
  page.onShow(() => void (length = history.length))
  // Nothing else tells of steps within another site.
  const timer = setInterval(() => {
    if (!page.onTop.value) return
    if (history.length > length) coverFrameSteps(history.length - length)
    length = history.length
  }, 300)
  onScopeDispose(() => clearInterval(timer))
}
