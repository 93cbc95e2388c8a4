import { usePage } from '@/platform/pages'
import { cabinetApi } from '@/serve/cabinet'
import { isSignedIn } from '@/utils/account'
import { createDebounce } from '@/utils/timing'

/** Reports the cards that a user has stopped at to the recommendation service. Call the returned function on every scroll. */
export function useReadFeedback(shownRows: () => readonly { cabinetId: number | string }[]): () => void {
  const send = createDebounce(() => {
    const itemIds = [...new Set(shownRows().map(({ cabinetId }) => Number(cabinetId)))]
    if (isSignedIn() && itemIds.length > 0)
      void cabinetApi.getMoreFeedback({ category: 'auction', feedbackType: 'read', isGroup: false, itemIds })
  }, 1000)
  usePage().onUnload(send.cancel)
  return send
}
