import { onScopeDispose } from 'vue'
import { addEntryAboveFrame } from './address'
import { usePage } from './usePage'

/** For pages that show a foreign web page in a frame: "back" closes the page, however far the user has navigated in the frame. */
export function skipFrameHistory() {
  const page = usePage()
  let length = 0
  page.onShow(() => void (length = history.length))
  // No event reports navigation within a foreign site.
  const timer = setInterval(() => {
    if (!page.onTop.value) return
    if (history.length > length) addEntryAboveFrame(history.length - length)
    length = history.length
  }, 300)
  onScopeDispose(() => clearInterval(timer))
}
