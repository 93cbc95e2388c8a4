import { kits, plainName, whenConnected } from '@/platform/im'
import { asBadges } from '@/serve/records/user'
import type { ListedPerson } from '@/serve/user'
import { useIMStore } from '@/store/IMStore'
import { useUserStore } from '@/store/user'
import { isMe } from '@/utils/account'
import { readJson } from '@/platform/records'

/** A person's name, picture and badges in chats, from the data on the device. Reactive: changes when records are loaded. */
export function chatPerson(account: string): ListedPerson & { nickName: string } {
  const chats = kits.$UIKitStore
  const kept = useIMStore().IMUserInfo[account]
  const card = chats?.userStore.users.get(account) ?? kept
  const { agentLevel, shopVflag, blueVflag } = readJson(card?.ext, asBadges) ?? {}
  const nickName = card?.nick || kept?.nick || chats?.uiStore.getAppellation({ account }) || account
  // The user's own messages are shown right after a start, before the chat service has sent any records.
  const avatarOss = card?.avatar ?? (isMe(account) ? useUserStore().userConfig.avatarOss : undefined)
  return { nickName: plainName(nickName), avatarOss, agentLevel, shopVflag, blueVflag }
}

/** Loads the records of these people, so that `chatPerson` can return them. */
export async function loadPeople(accounts: readonly string[]): Promise<void> {
  if (!accounts.length || !(await whenConnected())) return
  await kits.$UIKitNIM?.user
    .getUsersNameCardFromServer({ accounts: [...new Set(accounts)] })
    .then(useIMStore().setIMUserInfo, () => undefined)
}

/** A group's name, picture and badges, in the form of a person. `known`: data for a group that the user has left. */
export function teamPerson(teamId: string, known?: { name?: string; avatar?: string }): ListedPerson & { isGroup: true } {
  const team = kits.$UIKitStore?.teamStore.teams.get(teamId)
  const { agentLevel, shopVflag, blueVflag } = readJson(team?.serverExt, asBadges) ?? {}
  return {
    isGroup: true,
    nickName: plainName(team?.name || known?.name || teamId),
    avatarOss: team?.avatar || known?.avatar,
    agentLevel,
    shopVflag,
    blueVflag,
  }
}
