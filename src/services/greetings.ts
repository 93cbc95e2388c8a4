import { userApi } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'
import { pageOptions } from '@/serve/request'
import { tellOutcome } from './outcome'

/**
 * Loads the user's automatic greetings. Returns true on success; before that, a missing greeting is unknown, not empty. `quiet`:
 * shows no toast after a failure.
 */
export async function loadGreetings({ quiet = false, loadOptions = pageOptions } = {}): Promise<boolean> {
  const me = currentUserId()
  const request = userApi.getWelcomeWord(undefined, loadOptions)
  if (!quiet) await tellOutcome(request)
  const reply = await request
  if (reply?.resultCode !== 200 || me !== currentUserId()) return false
  for (const word of reply.data ?? []) useUserStore().setIMWelComeInfo(word.chatType, word)
  return true
}
