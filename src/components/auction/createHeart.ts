import { shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { cabinetApi } from '@/serve/cabinet'
import { favoriteCabinetApi } from '@/serve/favoriteCabinet'

interface HeartOptions {
  /** Nothing while the card is not known yet: the heart waits. */
  card: () => { cabinetId: number; isFavorite: boolean } | undefined
  /** What the backend has agreed to. */
  changed: (isFavorite: boolean) => void
  /** The last wish is met. */
  settled: (isFavorite: boolean, message: string) => void
}

/** The favourite mark of a card. It shows each tap at once, sends one request at a time, and ends on what was asked for last. */
export function createHeart({ card, changed, settled }: HeartOptions) {
  const wish = shallowRef<boolean>()
  let isBusy = false

  function send(itemId: number, on: boolean) {
    if (!on) return favoriteCabinetApi.delCardCollectList({ itemId })
    const reply = favoriteCabinetApi.addToCardCollectList({ itemId }, { hideLoading: true })
    void cabinetApi.getFeedback({ itemId, feedbackType: 'like' })
    return reply
  }

  async function work(cabinetId: number, isFavorite: boolean) {
    isBusy = true
    let message: string | undefined
    // Counted here and not read from the card: its row may have left the list, and never change again.
    while (wish.value !== undefined && wish.value !== isFavorite) {
      const on = wish.value
      const reply = await send(cabinetId, on)
      if (reply?.resultCode !== 200) {
        if (!reply) toast('网络异常，请重试')
        message = undefined
        break
      }
      message = reply.message
      isFavorite = on
      changed(on)
    }
    wish.value = undefined
    isBusy = false
    if (message !== undefined) settled(isFavorite, message)
  }

  return {
    get isOn() {
      return wish.value ?? card()?.isFavorite ?? false
    },
    toggle() {
      const known = card()
      if (!known) return
      wish.value = !(wish.value ?? known.isFavorite)
      if (!isBusy) void work(known.cabinetId, known.isFavorite)
    },
  }
}

export type Heart = ReturnType<typeof createHeart>
