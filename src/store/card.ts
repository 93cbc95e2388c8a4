/*
 * Holds selections that one page writes and another reads. Filters and group cards are separate:
 * `clearCard` resets the filter with its sports and players, but leaves the group lists and
 * `isRefresh` alone. Only `accountReset` puts the whole state back to its initial values.
 */
import { defineStore } from 'pinia'
import { on } from '@/platform/events'
import type { CabinetCard, Sport } from '@/serve/cabinet'
import type { AttributeOption, CardFilter, ChosenPlayer } from '@/serve/card'

type ChosenSport = Sport & { checked?: boolean }

/** The values that `updateCard` accepts, by field name. */
interface Choices extends CardFilter {
  sport: ChosenSport[]
  player: ChosenPlayer[]
}

const all = (id: number): AttributeOption => ({ name: '全部', id, checked: true })

/**
 * Builds new objects for each reset. `updateCard` and `setCard` change `cardData` in place, so a
 * shared constant would keep the old choices.
 */
const createFilter = (): CardFilter => ({
  year: '',
  brand: '',
  setName: '',
  cardSet: '',
  rc: all(10003),
  psa: all(30003),
  auto: all(20003),
  patch: all(50003),
})

const createGroupEdit = () => ({ addGroupList: [] as CabinetCard[], delGroupList: [] as CabinetCard[] })

/** Hands choices from page to page: attributes of a card, and the cards of a cabinet group. */
export const useCardStore = defineStore('card', {
  state: () => ({
    sportList: [] as ChosenSport[],
    playerList: [] as ChosenPlayer[],
    cardData: createFilter(),
    groupCardList: [] as CabinetCard[],
    editGroupCardData: createGroupEdit(),
    /** True when the user's cabinet and home page must reload the next time they are shown. */
    isRefresh: false,
  }),
  actions: {
    addSport(sport: ChosenSport) {
      this.sportList.push(sport)
    },
    /** Ignores players without a Chinese name. `addCardCabinetPlayer` accepts them. */
    addPlayer(player: ChosenPlayer) {
      if (player.cname) this.playerList.push(player)
    },
    addCardCabinetPlayer(player: ChosenPlayer) {
      this.playerList.push(player)
    },
    updateSport(sports: ChosenSport[]) {
      this.sportList = sports
    },
    // Without an argument the list stays as it is. An empty array clears it.
    updatePlayer(players?: ChosenPlayer[]) {
      if (players) this.playerList = players
    },
    clearSport() {
      this.sportList = []
    },
    clearPlayer() {
      this.playerList = []
    },
    // `Field` ties the type of the value to the field's name, but doesn't narrow it inside the
    // branches, hence the casts. A name that `cardData` lacks is ignored.
    updateCard<Field extends keyof Choices>(value: Choices[Field], field: Field) {
      if (field === 'sport') this.sportList = value as ChosenSport[]
      else if (field === 'player') this.playerList = value as ChosenPlayer[]
      else if (field in this.cardData) Object.assign(this.cardData, { [field]: value })
    },
    setCard(card?: Partial<CardFilter>) {
      Object.assign(this.cardData, card)
    },
    clearCard() {
      this.clearSport()
      this.clearPlayer()
      this.cardData = createFilter()
    },

    updateGroupCardList(cards: CabinetCard[]) {
      this.groupCardList = cards
    },
    // Appends in place, so an array passed to `updateGroupCardList` earlier grows too.
    concatGroupList(cards: CabinetCard[]) {
      this.groupCardList.push(...cards)
    },
    // Takes a position in the list, not a `cabinetId`. An index outside the list removes nothing.
    delGroup(index: number) {
      this.groupCardList = this.groupCardList.filter((_, position) => position !== index)
    },
    clearGroupCardList() {
      this.groupCardList = []
    },
    clearEditGroupCardData() {
      this.editGroupCardData = createGroupEdit()
    },
    updateIsRefresh(isRefresh: boolean) {
      this.isRefresh = isRefresh
    },
  },
})

// The store is looked up when the event occurs, because Pinia may not be active yet when this
// module loads.
on('accountReset', () => useCardStore().$reset())
