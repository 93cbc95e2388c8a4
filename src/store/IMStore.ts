import { defineStore } from 'pinia'
import type { UserCard } from '@/platform/im'
import { asMarks } from '@/serve/records/user'
import { readJson } from '@/utils/records'
import './persist'

/** A person as the chat service knows them, with their badges. */
type KeptCard = Omit<UserCard, 'ext'> & { ext?: unknown }

/** What chats have learned about people, for pages that open later. The same for all accounts of the device. */
export const useIMStore = defineStore('IMStore', {
  state: () => ({
    /** By account. */
    IMUserInfo: {} as Record<string, KeptCard>,
  }),
  persist: true,
  actions: {
    setIMUserInfo(cards: readonly KeptCard[]) {
      const read = cards.map((card) => [card.account, { ...card, ext: readJson(card.ext, asMarks) }])
      this.IMUserInfo = { ...this.IMUserInfo, ...Object.fromEntries(read) }
    },
  },
})
