import { userApi } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'
import { pageOptions } from '@/serve/request'
import { tellOutcome } from './outcome'

/** Reads what the chat says by itself in the user's name. Until then no greeting is not "none". `quiet`: nobody has asked, so nobody is told. */
export async function loadGreetings({ quiet = false, loadOptions = pageOptions } = {}): Promise<boolean> {
  const me = currentUserId()
  const request = userApi.getWelcomeWord(undefined, loadOptions)
  if (!quiet) await tellOutcome(request)
  const reply = await request
  if (reply?.resultCode !== 200 || me !== currentUserId()) return false
  for (const word of reply.data ?? []) useUserStore().setIMWelComeInfo(word.chatType, word)
  return true
}
