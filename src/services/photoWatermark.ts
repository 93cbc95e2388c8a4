import { getStorage, setStorage } from '@/platform/storage'
import { userApi, type UserProfile } from '@/serve/user'
import { currentUserId } from '@/utils/account'

/** The watermark for photos: a card shop's name, and empty for other users. After a failure, uses the last known profile. */
export async function loadPhotoWatermark(): Promise<string> {
  const reply = await userApi.getOtherUserInfo(currentUserId())
  if (reply?.resultCode === 200 && reply.data) setStorage('userCardInfo', reply.data)
  const profile = getStorage<UserProfile>('userCardInfo')
  return profile?.shopVflag ? (profile.cardSocietyInfo?.shopName ?? '') : ''
}
