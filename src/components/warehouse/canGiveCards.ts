import { isShownTo } from '@/utils/lists'
import { currentUserId } from '@/utils/account'
import { useUserStore } from '@/store/user'

/** Whether this user can give away cards from the transfer warehouse. */
export const canGiveCards = () => useUserStore().enableGiftCards && isShownTo(useUserStore().enableGiftCardsUsers, currentUserId())
