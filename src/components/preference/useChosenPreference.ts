import { usePage } from '@/platform/pages'
import type { CardFilter } from '@/serve/card'
import { useCardStore } from '@/store/card'
import type { CardPreference } from './cardPreference'

type Choice = Pick<CardPreference, 'sportList' | 'playerList'> & { cardData: CardFilter }

/** What it says nothing of stays as it is. */
type Change = Partial<Omit<Choice, 'cardData'>> & { cardData?: Partial<CardFilter> }

/**
 * Which cards are chosen in a page's form, or what describes one. The `card` store holds it, and other pages choose in the same store:
 * what was chosen here comes back with its page, unless it has just been chosen anew.
 */
export function useChosenPreference() {
  const card = useCardStore()
  const page = usePage()
  let isChoosing = false
  /** While another page covers this one. */
  let kept: Choice | undefined

  const read = (): Choice => kept ?? { sportList: card.sportList, playerList: card.playerList, cardData: { ...card.cardData } }

  function store({ sportList, playerList, cardData }: Choice) {
    card.updateSport([...sportList])
    card.updatePlayer([...playerList])
    card.setCard(cardData)
  }

  page.onHide(() => (kept = isChoosing ? undefined : read()))
  page.onShow(() => {
    if (kept) store(kept)
    kept = undefined
    isChoosing = false
  })

  return {
    read,
    write(change: Change) {
      const before = read()
      const choice = { ...before, ...change, cardData: { ...before.cardData, ...change.cardData } }
      if (kept) kept = choice
      else store(choice)
    },
    /** The page of choices opens. */
    choose: () => void (isChoosing = true),
  }
}
