import { usePage } from '@/platform/pages'
import type { CardFilter } from '@/serve/card'
import { useCardStore } from '@/store/card'
import type { CardPreference } from './cardPreference'

type Choice = Pick<CardPreference, 'sportList' | 'playerList'> & { cardData: CardFilter }

/** Missing fields stay unchanged. */
type Change = Partial<Omit<Choice, 'cardData'>> & { cardData?: Partial<CardFilter> }

/**
 * The card preferences or card description in a page's form. They are in the `card` store, which other pages also use: this page's
 * choice is saved when the page is hidden, and restored when it is shown. A new choice made on the selection page wins.
 */
export function useChosenPreference() {
  const card = useCardStore()
  const page = usePage()
  let isChoosing = false
  /** The saved choice while another page covers this one. */
  let savedChoice: Choice | undefined

  const read = (): Choice => savedChoice ?? { sportList: card.sportList, playerList: card.playerList, cardData: { ...card.cardData } }

  function store({ sportList, playerList, cardData }: Choice) {
    card.updateSport([...sportList])
    card.updatePlayer([...playerList])
    card.setCard(cardData)
  }

  page.onHide(() => (savedChoice = isChoosing ? undefined : read()))
  page.onShow(() => {
    if (savedChoice) store(savedChoice)
    savedChoice = undefined
    isChoosing = false
  })

  return {
    read,
    write(change: Change) {
      const before = read()
      const choice = { ...before, ...change, cardData: { ...before.cardData, ...change.cardData } }
      if (savedChoice) savedChoice = choice
      else store(choice)
    },
    /** Call before opening the selection page. */
    startChoosing: () => void (isChoosing = true),
  }
}
