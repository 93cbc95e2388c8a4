import { getStorage, setStorage } from '@/platform/storage'
import { userApi, type UserProfile } from '@/serve/user'
import { currentUserId } from '@/utils/account'

/** What a card shop writes into its photos: its name. Empty for others. The last known profile serves when there is no reply. */
export async function loadShopMark(): Promise<string> {
  const reply = await userApi.getOtherUserInfo(currentUserId())
  if (reply?.resultCode === 200 && reply.data) setStorage('userCardInfo', reply.data)
  const profile = getStorage<UserProfile>('userCardInfo')
  return profile?.shopVflag ? (profile.cardSocietyInfo?.shopName ?? '') : ''
}
