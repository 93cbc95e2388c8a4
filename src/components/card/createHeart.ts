import { toast } from '@/platform/dialogs'
import { cabinetApi } from '@/serve/cabinet'
import { favoriteCabinetApi } from '@/serve/favoriteCabinet'
import { homeApi } from '@/serve/home'
import { createPlainSwitch } from '@/services/createSwitch'

const marks = {
  /** A user's card, also while auctioned or listed. `itemId` is its `cabinetId`. */
  owned: createPlainSwitch((itemId, on) => {
    if (!on) return favoriteCabinetApi.delCardCollectList({ itemId })
    const reply = favoriteCabinetApi.addToCardCollectList({ itemId }, { hideLoading: true })
    void cabinetApi.getFeedback({ itemId, feedbackType: 'like' })
    return reply
  }),
  /** A card of the price catalogue. */
  catalogue: createPlainSwitch((itemId, on) =>
    on ? homeApi.addCollection({ itemId }, { hideLoading: true }) : homeApi.delCollection(itemId, { hideLoading: true }),
  ),
}

interface HeartOptions {
  kind?: keyof typeof marks
  /** Undefined while the card is loading: the heart is disabled. */
  card: () => { itemId: number; isFavorite?: boolean } | undefined
  /** Called with the state saved by the backend. */
  changed: (isFavorite: boolean) => void
  /** Called after the last pending tap was saved. By default a toast shows `message`. */
  settled?: (isFavorite: boolean, message: string) => void
}

/**
 * The favourite mark of a card. It shows each tap at once, and returns to the saved state after a failure. All hearts of
 * the same card share their state.
 */
export function createHeart({ kind = 'owned', card, changed, settled }: HeartOptions) {
  const mark = marks[kind]
  let isWaiting = false

  return {
    get isKnown() {
      return card() !== undefined
    },
    get isOn() {
      const known = card()
      return Boolean((known && mark.requestedState(known.itemId)) ?? known?.isFavorite)
    },
    async toggle() {
      const known = card()
      if (!known) return
      const { itemId, isFavorite = false } = known
      const requested = mark.requestedState(itemId)
      const saving = mark(itemId, !(requested ?? isFavorite))
      if (isWaiting) return
      isWaiting = true
      const state = await saving
      isWaiting = false
      if (!state) return
      changed(state.isOn)
      // Another heart of this card was tapped first and shows the message.
      if (requested !== undefined) return
      const message = state.message || (state.isOn ? '收藏成功' : '已取消收藏')
      if (settled) settled(state.isOn, message)
      else toast(message, { icon: 'success' })
    },
  }
}

export type Heart = ReturnType<typeof createHeart>
