import { confirm } from '@/platform/dialogs'
import { cardListingApi } from '@/serve/cardListing'
import { tellOutcome } from '@/services/outcome'
import { createSingleFlight } from '@/utils/timing'

const deeds = {
  removal: { name: '下架', send: cardListingApi.takeDownCardListing },
  del: { name: '删除', send: cardListingApi.deleteCardListing },
} as const

export type ListingDeed = keyof typeof deeds

/**
 * Takes down or deletes one of the user's listings after a confirmation. Returns true on success, and undefined if the
 * user cancelled. `ask` returns the confirmation dialog for an action's name.
 */
export const useListingDeeds = (ask: (name: string) => Parameters<typeof confirm>[0]) =>
  createSingleFlight(async (deed: ListingDeed, listingId: number) => {
    const { name, send } = deeds[deed]
    return (await confirm(ask(name))) ? tellOutcome(send({ listingId })) : undefined
  })
