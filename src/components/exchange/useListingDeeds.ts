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
 * Takes a listing of the user's down, or deletes it, once that was confirmed; nothing when it was not. True when it has
 * happened, which the backend's own words say. `ask`: the question about a deed of that name.
 */
export const useListingDeeds = (ask: (name: string) => Parameters<typeof confirm>[0]) =>
  createSingleFlight(async (deed: ListingDeed, listingId: number) => {
    const { name, send } = deeds[deed]
    return (await confirm(ask(name))) ? tellOutcome(send({ listingId })) : undefined
  })
