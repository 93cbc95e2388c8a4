import type { TeamChange } from '@/platform/im/protocol'
import { orderApi, type UpdateGroupInfoBody } from '@/serve/order'
import { requireUser } from '../accounts'
import { answer, fail } from '../answer'
import { changeTeam, createTeam, getMembers, getTeam, badgesOf } from '../chat'
import { describePerson } from '../people'
import { keyOf } from '../pictures'

// Groups: the backend creates them in the chat service, and sets the fields that members can't change.

const checkName = (name = '') => (name.length < 2 || name.length > 16 ? fail(500, '群名称的长度为2-16字') : name)

/** Combines the group's chosen preferences with its owner's badges, which only the backend may set. */
const describe = (owner: string, chosen: string) => JSON.stringify({ ...(JSON.parse(chosen) as object), ...badgesOf(owner) })

answer(orderApi.createGroup, (request) => {
  const owner = String(requireUser(request).userId)
  const { name, avatar, intro, joinMode, beInviteMode, jsonData } = request.data
  const modeOf = (needsVerify: string) => (needsVerify === '1' ? 'needVerify' : 'noVerify')
  // Other users may have opened the sandbox with another host name, so the avatar is stored as a key, not as a URL.
  const team = createTeam({
    name: checkName(name),
    owner,
    avatar: keyOf(avatar),
    intro,
    joinMode: modeOf(joinMode),
    beInviteMode: modeOf(beInviteMode),
    serverExt: describe(owner, jsonData),
  })
  return { tid: Number(team.teamId) }
})

function readChange(body: UpdateGroupInfoBody, owner: string, intro: string): TeamChange & { serverExt?: string } {
  if ('avatar' in body) return { avatar: body.avatar }
  if ('name' in body) return { name: checkName(body.name) }
  return { ...(body.intro !== intro && { intro: body.intro }), serverExt: describe(owner, body.jsonData) }
}

const findGroup = (tid: number | string) => {
  try {
    return getTeam(String(tid))
  } catch {
    return fail(500, '群不存在')
  }
}

answer(orderApi.updateGroupInfo, (request) => {
  const me = String(requireUser(request).userId)
  const { teamId, owner, intro } = findGroup(request.data.tid)
  const [member] = getMembers(teamId, [me])
  if (!member || member.type === 'normal') fail(500, '您暂无权限操作')
  changeTeam(teamId, readChange(request.data, owner, intro), me)
})

answer(orderApi.getShareGroupInfo, ({ params }) => {
  const { teamId, name, avatar, intro, memberNum, owner } = findGroup(params.teamId ?? '')
  return {
    tid: Number(teamId),
    name,
    avatar,
    intro,
    memberCnt: memberNum,
    ownerName: describePerson(Number(owner))?.nickName,
    groupMapInfo: { [teamId]: name },
  }
})
