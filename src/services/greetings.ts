import { userApi } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'
import { tellOutcome } from './outcome'

/** Reads what the chat says by itself in the user's name. Until then no greeting is not "none". */
export async function loadGreetings(): Promise<boolean> {
  const me = currentUserId()
  const request = userApi.getWelcomeWord(undefined, { hideLoading: true })
  if (!(await tellOutcome(request)) || me !== currentUserId()) return false
  for (const word of (await request)?.data ?? []) useUserStore().setIMWelComeInfo(word.chatType, word)
  return true
}
