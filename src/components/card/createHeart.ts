import { toast } from '@/platform/dialogs'
import { cabinetApi } from '@/serve/cabinet'
import { favoriteCabinetApi } from '@/serve/favoriteCabinet'
import { homeApi } from '@/serve/home'
import { createPlainSwitch } from '@/services/createSwitch'

const marks = {
  /** Somebody's card, also while it is auctioned or listed: its `cabinetId`. */
  owned: createPlainSwitch((itemId, on) => {
    if (!on) return favoriteCabinetApi.delCardCollectList({ itemId })
    const reply = favoriteCabinetApi.addToCardCollectList({ itemId }, { hideLoading: true })
    void cabinetApi.getFeedback({ itemId, feedbackType: 'like' })
    return reply
  }),
  /** A card of the catalogue, with its prices. */
  catalogue: createPlainSwitch((itemId, on) =>
    on ? homeApi.addCollection({ itemId }, { hideLoading: true }) : homeApi.delCollection(itemId, { hideLoading: true }),
  ),
}

interface HeartOptions {
  kind?: keyof typeof marks
  /** Nothing while the card is not known yet: the heart waits. */
  card: () => { itemId: number; isFavorite?: boolean } | undefined
  /** What the backend has agreed to. */
  changed: (isFavorite: boolean) => void
  /** The last wish is met, or as far as it could be; without this the user reads `message`. */
  settled?: (isFavorite: boolean, message: string) => void
}

/**
 * The favourite mark of a card. It shows each tap at once, and what the backend has after a failure, wherever the card
 * stands and however often.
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
      return Boolean((known && mark.wish(known.itemId)) ?? known?.isFavorite)
    },
    async toggle() {
      const known = card()
      if (!known) return
      const { itemId, isFavorite = false } = known
      const wish = mark.wish(itemId)
      const end = mark(itemId, !(wish ?? isFavorite))
      if (isWaiting) return
      isWaiting = true
      const state = await end
      isWaiting = false
      if (!state) return
      changed(state.isOn)
      // Another heart of the card was tapped first, and says it.
      if (wish !== undefined) return
      const message = state.message || (state.isOn ? '收藏成功' : '已取消收藏')
      if (settled) settled(state.isOn, message)
      else toast(message, { icon: 'success' })
    },
  }
}

export type Heart = ReturnType<typeof createHeart>
