/*
 * Turns a group event into one line of text, cut into parts so that member names stay apart from
 * the app's own words. The event type picks the sentence; the names come from the account list,
 * the sender or the affected account. For a settings update, `listChanges` first words the changed
 * fields, and an update with none of them gives an empty notice.
 */
import { readMentionRight } from '@/components/group/members'
import { briefName, kits, type IMMessage, type MessageAttach } from '@/platform/im'

type TeamUpdate = NonNullable<MessageAttach['team']>
const byWhom = (mode: string) => (mode === 'all' ? '所有人' : '群主和管理员')

/**
 * An `undefined` avatar, announcement, name or intro means unchanged, while an empty string still
 * counts as a change, as when an announcement is cleared. The modes are skipped when empty.
 */
function listChanges(team: TeamUpdate): string[] {
  const { avatar, announcement, name, intro, inviteMode, updateTeamMode, muteType, ext } = team
  const allowAt = readMentionRight({ ext })
  const changes = [
    avatar !== undefined && '更新了群头像',
    announcement !== undefined && '更新群公告',
    name !== undefined && `更新群名称为“${briefName(name)}”`,
    intro !== undefined && '更新了群介绍',
    inviteMode && `更新了群权限“邀请他人权限”为“${byWhom(inviteMode)}”`,
    updateTeamMode && `更新了群权限“群资料修改权限”为“${byWhom(updateTeamMode)}”`,
    muteType && `更新了“群禁言”为${muteType === 'none' ? '关闭' : '开启'}`,
    allowAt && `更新了“@所有人权限”为“${allowAt === 'manager' ? '群主和管理员' : '所有人'}”`,
  ]
  // Drops the `false`, `undefined` and empty values that the conditions above leave behind.
  return changes.filter((change) => typeof change === 'string' && change !== '') as string[]
}

/** A part of a notice: the app's own words, or the name of a member. */
type NoticePart = string | { name: string }

/** One-line text of a group event, in parts; empty for events that are not shown. */
export function readTeamNotice({
  from,
  to,
  scene,
  attach = {},
  pushInfo,
}: Pick<IMMessage, 'from' | 'to' | 'scene' | 'attach' | 'pushInfo'>): NoticePart[] {
  const { accounts = [], users = [], account = '', team, mute } = attach
  const teamId = scene === 'team' ? to : ''
  const nameOf = (one: string) => {
    const nickFromMsg = users.find((user) => user.account === one)?.nick
    // Tries the store's name, then the nick sent with the message, then the account. The last `||`
    // falls back to the account when `briefName` returns an empty name.
    return { name: briefName(kits.$UIKitStore?.uiStore.getAppellation({ account: one, teamId, nickFromMsg }) ?? nickFromMsg ?? one) || one }
  }
  // Accounts A and B become the parts A, `、`, B: the separator is a part of its own before each
  // name but the first.
  const names = accounts.map(nameOf).flatMap((one, index) => (index ? ['、', one] : [one]))
  switch (attach.type) {
    case 'updateTeam': {
      const changes = listChanges(team ?? {})
      return changes.length > 0 ? [nameOf(from), ` ${changes.join('、')}`] : []
    }
    case 'passTeamApply':
    case 'acceptTeamInvite':
      return [nameOf(from), ' 加入群聊']
    case 'addTeamMembers':
      return [...names, ' 加入群聊']
    case 'removeTeamMembers':
      return [...names, ' 被移出群聊']
    case 'addTeamManagers':
      return [...names, ' 被任命为管理员']
    case 'removeTeamManagers':
      return [...names, ' 被移除管理员']
    case 'leaveTeam':
      return [nameOf(from), ' 离开了群聊']
    case 'transferTeam':
      return [nameOf(account), ' 成为新群主']
    case 'updateTeamMemberMute':
      return [nameOf(account), ` 被${mute ? '' : '解除'}'禁言'`]
    default:
      // An event type not listed above shows its push text, if it has one.
      return pushInfo?.pushContent ? [pushInfo.pushContent] : []
  }
}
