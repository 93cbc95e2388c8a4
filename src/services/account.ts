import { emit } from '@/platform/events'
import { useCardStore } from '@/store/card'
import { useCollectionStore } from '@/store/collectionStore'
import { useUserStore } from '@/store/user'

/**
 * Leaves nothing of the earlier person: at sign-out, and when another account signs in.
 * Settings of the device, the remote configuration and memories kept by user id stay.
 */
export function resetAccount() {
  useUserStore().$patch((state) => {
    state.userInfo = null
    state.userConfig = {}
    state.IMToken = {}
    state.IMWelComeInfo = {}
    state.aliPayAccounts = []
    state.blackAgentIds = ''
    state.auctionTags = []
    state.userAuctionConfig = null
  })
  useCardStore().$reset()
  useCollectionStore().$reset()
  emit('accountReset')
}
