import { shallowReactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { cabinetApi } from '@/serve/cabinet'
import { favoriteCabinetApi } from '@/serve/favoriteCabinet'
import { homeApi } from '@/serve/home'
import { isUnanswered } from '@/serve/operation'

const marks = {
  /** Somebody's card, also while it is auctioned or listed: its `cabinetId`. */
  owned(itemId: number, on: boolean) {
    if (!on) return favoriteCabinetApi.delCardCollectList({ itemId })
    const reply = favoriteCabinetApi.addToCardCollectList({ itemId }, { hideLoading: true })
    void cabinetApi.getFeedback({ itemId, feedbackType: 'like' })
    return reply
  },
  /** A card of the catalogue, with its prices. */
  catalogue: (itemId: number, on: boolean) =>
    on ? homeApi.addCollection({ itemId }, { hideLoading: true }) : homeApi.delCollection(itemId, { hideLoading: true }),
}

interface HeartOptions {
  kind?: keyof typeof marks
  /** Nothing while the card is not known yet: the heart waits. */
  card: () => { itemId: number; isFavorite?: boolean } | undefined
  /** What the backend has agreed to. */
  changed: (isFavorite: boolean) => void
  /** The last wish is met; without this the user reads `message`. */
  settled?: (isFavorite: boolean, message: string) => void
}

/** What the user wants of each card whose request is on its way, and the hearts that were tapped for it. */
const wishes = shallowReactive(new Map<string, { on: boolean; hearts: Set<HeartOptions> }>())

/**
 * The favourite mark of a card. It shows each tap at once, and what the backend has after a failure. Wherever a card
 * stands, and however often, it has one request at a time, and ends on what was asked for last.
 */
export function createHeart(options: HeartOptions) {
  const { kind = 'owned', card } = options
  const keyOf = (itemId: number) => `${kind} ${itemId}`

  async function work(itemId: number, isFavorite: boolean) {
    const key = keyOf(itemId)
    let message: string | undefined
    // Counted here and not read from the card: its row may have left the list, and never change again.
    for (let wish = wishes.get(key); wish && wish.on !== isFavorite; wish = wishes.get(key)) {
      const { on, hearts } = wish
      const reply = await marks[kind](itemId, on)
      if (reply?.resultCode !== 200) {
        if (isUnanswered(reply)) toast('网络异常，请重试')
        message = undefined
        break
      }
      message = reply.message || (on ? '收藏成功' : '已取消收藏')
      isFavorite = on
      for (const { changed } of hearts) changed(on)
    }
    wishes.delete(key)
    if (message === undefined) return
    if (options.settled) options.settled(isFavorite, message)
    else toast(message, { icon: 'success' })
  }

  return {
    get isKnown() {
      return card() !== undefined
    },
    get isOn() {
      const known = card()
      return (known && wishes.get(keyOf(known.itemId))?.on) ?? known?.isFavorite ?? false
    },
    toggle() {
      const known = card()
      if (!known) return
      const key = keyOf(known.itemId)
      const wish = wishes.get(key)
      const { itemId, isFavorite = false } = known
      wishes.set(key, { on: !(wish?.on ?? isFavorite), hearts: (wish?.hearts ?? new Set()).add(options) })
      if (!wish) void work(itemId, isFavorite)
    },
  }
}

export type Heart = ReturnType<typeof createHeart>
