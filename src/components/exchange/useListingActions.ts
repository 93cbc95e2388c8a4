import { confirm } from '@/platform/dialogs'
import { cardListingApi } from '@/serve/cardListing'
import { tellOutcome } from '@/services/outcome'
import { createSingleFlight } from '@/utils/timing'

const actions = {
  removal: { name: '下架', send: cardListingApi.takeDownCardListing },
  del: { name: '删除', send: cardListingApi.deleteCardListing },
} as const

export type ListingAction = keyof typeof actions

/**
 * Takes down or deletes one of the user's listings after a confirmation. Returns true on success, and undefined if the
 * user cancelled. `ask` returns the confirmation dialog for an action's name.
 */
export const useListingActions = (ask: (name: string) => Parameters<typeof confirm>[0]) =>
  createSingleFlight(async (action: ListingAction, listingId: number) => {
    const { name, send } = actions[action]
    return (await confirm(ask(name))) ? tellOutcome(send({ listingId })) : undefined
  })
