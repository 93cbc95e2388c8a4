/*
 * Keeps user profiles, friends and the blacklist in reactive collections. `start` fills them from
 * the server's state; profiles missing there are fetched later with `getUsers`. Both ways lead
 * through `saveProfiles`, which also updates `me` when the user's own card is among them.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import type { ChatClient } from '../client'
import { asListOf } from '../../records'
import type { Friend, UserCard } from '../protocol'
import { asUserCard } from '../reading'

export function createPeople(client: ChatClient) {
  const users = shallowReactive(new Map<string, UserCard>())
  const friends = shallowReactive(new Map<string, Friend>())
  const blacklist = shallowReactive(new Set<string>())
  const me = shallowRef<UserCard>({ account: client.options.account, nick: '', avatar: '' })

  function saveProfiles(cards: UserCard[]) {
    // If the check yields no list at all, nothing is saved and the cached cards stay.
    for (const card of asListOf(asUserCard)(cards) ?? []) {
      users.set(card.account, card)
      if (card.account === me.value.account) me.value = card
    }
  }

  /** Replaces friends and blacklist with the server's state. Cached profiles of others are kept. */
  function start(state: { users: UserCard[]; blacklist: string[]; friends: Friend[] }) {
    saveProfiles(state.users)
    blacklist.clear()
    friends.clear()
    for (const account of state.blacklist) blacklist.add(account)
    for (const friend of state.friends) friends.set(friend.account, friend)
  }

  /** Collects requests made at the same time, for example by the rows of a list, into one call. */
  let batch: { accounts: Set<string>; done: Promise<void> } | undefined

  async function fetchBatch(accounts: Set<string>) {
    // Lets the caller store `batch` first and other callers in the same tick add their accounts.
    // Without this pause, `batch` would be reset before it is assigned and then never again. The
    // reset comes before the request, so accounts asked for later start a new batch.
    await Promise.resolve()
    batch = undefined
    saveProfiles(await client.ask('getUsers', { accounts: [...accounts] }))
  }

  async function getUserForceActive(account: string): Promise<UserCard | undefined> {
    if (!batch) {
      const accounts = new Set<string>()
      batch = { accounts, done: fetchBatch(accounts) }
    }
    batch.accounts.add(String(account))
    // A failed request rejects for all callers that share the batch.
    await batch.done
    return users.get(String(account))
  }

  return {
    users,
    friends,
    blacklist,
    me,
    start,
    saveProfiles,
    /** Loads missing profiles. */
    async loadMissingProfiles(accounts: string[]) {
      // Known profiles are not refreshed here; if none is missing, no request is made.
      const missing = accounts.filter((account) => !users.has(account))
      if (missing.length > 0) saveProfiles(await client.ask('getUsers', { accounts: missing }))
    },
    userStore: {
      users,
      get myUserInfo() {
        return me.value
      },
      getUserActive: async (account: string) => users.get(String(account)) ?? getUserForceActive(account),
      getUserForceActive,
    },
    relationStore: { isInBlacklist: (account: string | number) => blacklist.has(String(account)) },
    friendStore: { friends },
    friendsWithoutBlacklist: computed(() => [...friends.values()].filter(({ account }) => !blacklist.has(account))),
    clear() {
      users.clear()
      friends.clear()
      blacklist.clear()
    },
  }
}

export type People = ReturnType<typeof createPeople>
