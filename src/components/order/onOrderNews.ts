import { watch } from 'vue'
import { kits } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { readJson } from '@/utils/query'

/** Tells the page on top that the other side of an order, or without `orderNo` of any, may have done something: each step comes as a card into the chat of the two. */
export function onOrderNews(tell: () => unknown, orderNo?: string) {
  const page = usePage()
  watch(
    () => kits.$UIKitNIM,
    (client, _, onCleanup) => {
      const stop = client?.on('msg', ({ attach }) => {
        const about = readJson<{ orderNo?: string | number }>(attach?.data)?.orderNo
        if (page.onTop.value && about && (!orderNo || String(about) === orderNo)) void tell()
      })
      if (stop) onCleanup(stop)
    },
    { immediate: true },
  )
  // Those that came while the chat was away are not among them. A list that has just opened knows nearly all, and takes no taps while it is renewed.
  const opened = performance.now()
  const isNew = () => !orderNo && performance.now() - opened < 5000
  watch(
    () => kits.$UIKitNIM?.connectState.value,
    (state) => state === 'connected' && page.onTop.value && !isNew() && void tell(),
  )
}
