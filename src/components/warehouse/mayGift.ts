import { isShownTo } from '@/utils/lists'
import { currentUserId } from '@/utils/account'
import { useUserStore } from '@/store/user'

/** Not everybody may give cards of the transfer warehouse away. */
export const mayGift = () => useUserStore().enableGiftCards && isShownTo(useUserStore().enableGiftCardsUsers, currentUserId())
