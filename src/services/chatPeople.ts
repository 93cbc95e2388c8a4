import { kits, plainName, whenConnected } from '@/platform/im'
import { asMarks } from '@/serve/records/user'
import type { ListedPerson } from '@/serve/user'
import { useIMStore } from '@/store/IMStore'
import { useUserStore } from '@/store/user'
import { isMe } from '@/utils/account'
import { readJson } from '@/platform/records'

/** Who somebody is in chats, as far as the device knows: reactive, so whoever reads it sees what becomes known later. */
export function chatPerson(account: string): ListedPerson & { nickName: string } {
  const chats = kits.$UIKitStore
  const kept = useIMStore().IMUserInfo[account]
  const card = chats?.userStore.users.get(account) ?? kept
  const { agentLevel, shopVflag, blueVflag } = readJson(card?.ext, asMarks) ?? {}
  const nickName = card?.nick || kept?.nick || chats?.uiStore.getAppellation({ account }) || account
  // What the user writes right after a start stands there before the chats know anybody.
  const avatarOss = card?.avatar ?? (isMe(account) ? useUserStore().userConfig.avatarOss : undefined)
  return { nickName: plainName(nickName), avatarOss, agentLevel, shopVflag, blueVflag }
}

/** Asks who people are whom the device may not know yet: `chatPerson` then does. */
export async function learnPeople(accounts: readonly string[]): Promise<void> {
  if (!accounts.length || !(await whenConnected())) return
  await kits.$UIKitNIM?.user
    .getUsersNameCardFromServer({ accounts: [...new Set(accounts)] })
    .then(useIMStore().setIMUserInfo, () => undefined)
}

/** A group, drawn like a person: with the marks that the backend gave it. `known`: of one that the user is no longer in. */
export function teamPerson(teamId: string, known?: { name?: string; avatar?: string }): ListedPerson & { isGroup: true } {
  const team = kits.$UIKitStore?.teamStore.teams.get(teamId)
  const { agentLevel, shopVflag, blueVflag } = readJson(team?.serverExt, asMarks) ?? {}
  return {
    isGroup: true,
    nickName: plainName(team?.name || known?.name || teamId),
    avatarOss: team?.avatar || known?.avatar,
    agentLevel,
    shopVflag,
    blueVflag,
  }
}
