/*
 * Holds the rules for groups: who may create, change, join, leave or dismiss them, and what the
 * members are told. Calls from clients first look up the group and check the caller's role, then
 * change the shared `chat` state, then push the result. Changes visible in the conversation are
 * also posted there as notifications through `announce`. Requests and invitations that need
 * consent wait as notices until `answerNotice` turns them into a membership or a refusal. Failed
 * checks throw a `ChatError`.
 */
import {
  asTeamChange,
  ChatError,
  codes,
  type Calls,
  type MessageAttach,
  type TeamChange,
  type TeamMember,
  type TeamNotice,
  type TeamRecord,
} from '@/platform/im/protocol'
import { asText } from '@/platform/records'
import { getOrCreate } from '../answer'
import { post } from './messages'
import { cardOf, chat, nextTime, nickOf, sessionsOf, sendPush, type Team } from './state'

const teamSize = 200

function findTeam(teamId: string): Team {
  return chat.teams.get(teamId) ?? refuse(codes.notFound, '群不存在')
}

/**
 * The return type `never` lets callers write `value ?? refuse(...)` and still get a type without
 * undefined.
 */
function refuse(code: number, message: string): never {
  throw new ChatError(code, message)
}

function requireMember(team: Team, account: string): TeamMember {
  return team.members.get(account) ?? refuse(codes.noRight, '您不是群成员')
}

/**
 * Lets the owner through as well, since only the type 'normal' is refused.
 */
function requireManager(team: Team, account: string): TeamMember {
  const member = requireMember(team, account)
  return member.type === 'normal' ? refuse(codes.noRight, '没有权限') : member
}

/** Fails unless the account may manage all the others: managers manage members, the owner manages both. */
function requireAuthority(team: Team, account: string, over: string[]) {
  // An account outside the group counts as 'normal'. The owner is never a valid target, not even
  // for itself, and a manager can't act on another manager or on itself.
  const actor = requireManager(team, account)
  const isOver = (other: string) => {
    const type = team.members.get(other)?.type ?? 'normal'
    return type === 'normal' || (type === 'manager' && actor.type === 'owner')
  }
  if (!over.every(isOver)) refuse(codes.noRight, '没有权限')
}

const forEachMember = (team: Team, run: (account: string) => void) => {
  for (const account of team.members.keys()) run(account)
}

/**
 * Call this after `members` has changed: `memberNum` is taken from the map, and the push goes to
 * those who are in it now.
 */
function publishTeam(team: Team) {
  team.record.memberNum = team.members.size
  team.record.updateTime = nextTime()
  forEachMember(team, (account) => sendPush(account, 'team', { team: team.record }))
}

/**
 * Sends the names along with the accounts, as they are at this moment. Duplicates are dropped:
 * from A with the accounts B and A gives the users A and B.
 */
function announce(teamId: string, from: string, attach: MessageAttach) {
  const named = [from, ...(attach.accounts ?? []), ...(attach.account ? [attach.account] : [])]
  const users = [...new Set(named)].map((account) => ({ account, nick: nickOf(account) }))
  post({ scene: 'team', to: teamId, from, type: 'notification', attach: { ...attach, users } })
}

const createMember = (teamId: string, account: string, type: TeamMember['type'] = 'normal'): TeamMember => ({
  account,
  teamId,
  type,
  joinTime: nextTime(),
  mute: false,
  nickInTeam: '',
  bitConfigMask: 0,
})

/**
 * Adds all new accounts or none: with 198 members and a level of 200, three new accounts are
 * refused together. Existing members are skipped, and if nobody is left, nothing is pushed or
 * posted. For 'addTeamMembers' `from` is the inviter; for the other types it is the account that
 * joins.
 */
function join(team: Team, accounts: string[], from: string, type: string) {
  const fresh = accounts.filter((account) => !team.members.has(account))
  if (fresh.length === 0) return
  const { teamId } = team.record
  if (team.members.size + fresh.length > team.record.level)
    refuse(codes.teamFull, 'The number of people in the team has reached the upper limit')
  const members = fresh.map((account) => createMember(teamId, account))
  for (const member of members) team.members.set(member.account, member)
  publishTeam(team)
  // The new members are in the map by now, so they get this push too.
  forEachMember(team, (account) => sendPush(account, 'members', { teamId, members, gone: [] }))
  announce(teamId, from, type === 'addTeamMembers' ? { type, accounts: fresh } : { type, account: from })
}

function dropMembers(team: Team, accounts: string[], left = false) {
  const { teamId } = team.record
  // Has to come before the deletion, so that the accounts being dropped also hear of it. The
  // `publishTeam` below then reaches only those who remain, with the lower count.
  forEachMember(team, (account) => sendPush(account, 'members', { teamId, members: [], gone: accounts, left }))
  for (const account of accounts) team.members.delete(account)
  publishTeam(team)
}

/** The badges of a group are those of its owner. */
export const badgesOf = (owner: string): object => JSON.parse(cardOf(owner)?.ext ?? '{}')

type NewTeam = Pick<TeamRecord, 'name' | 'owner'> & Partial<TeamRecord>

/** `accounts`: the initial members besides the owner. */
export function createTeam(given: NewTeam, accounts: string[] = []): TeamRecord {
  // A given id raises the counter only if it is higher: after 5000006 the next new group gets
  // 5000007, while 4999901 changes nothing.
  const teamId = given.teamId ?? String(chat.lastTeamId + 1)
  chat.lastTeamId = Math.max(chat.lastTeamId, Number(teamId))
  const time = given.createTime ?? nextTime()
  // `given` is spread last and overrides the defaults. `memberNum` is corrected by `publishTeam`
  // below.
  const record: TeamRecord = {
    teamId,
    avatar: '',
    intro: '',
    announcement: '',
    memberNum: 0,
    level: teamSize,
    joinMode: 'needVerify',
    beInviteMode: 'noVerify',
    inviteMode: 'all',
    updateTeamMode: 'manager',
    updateExtMode: 'manager',
    mute: false,
    createTime: time,
    updateTime: time,
    ...given,
  }
  // `accounts` must not contain the owner: the map keeps the last entry for a key, so a second one
  // would turn the owner into a normal member.
  const members = [createMember(teamId, record.owner, 'owner'), ...accounts.map((account) => createMember(teamId, account))]
  const team = { record, members: new Map(members.map((member) => [member.account, member])) }
  chat.teams.set(teamId, team)
  publishTeam(team)
  forEachMember(team, (account) => sendPush(account, 'members', { teamId, members, gone: [] }))
  return record
}

/** Changes a group on behalf of the backend: checks no rights, and may change `serverExt`. */
export function changeTeam(teamId: string, change: TeamChange & Pick<TeamRecord, 'serverExt'>, by?: string): TeamRecord {
  const team = findTeam(teamId)
  Object.assign(team.record, change)
  publishTeam(team)
  // The notification shows `mute` as a `muteType` and leaves out `serverExt`. A change of
  // `serverExt` alone is therefore pushed to the members but posts nothing in the chat.
  const { mute, serverExt: _serverExt, ...shown } = change as TeamChange & { serverExt?: string }
  const announced = { ...shown, ...(mute !== undefined && { muteType: mute ? ('normal' as const) : ('none' as const) }) }
  if (Object.keys(announced).length > 0) announce(teamId, by ?? team.record.owner, { type: 'updateTeam', team: announced })
  return team.record
}

export const getTeam = (teamId: string) => findTeam(teamId).record

export function updateTeam(account: string, { teamId, change }: Calls['updateTeam'][0]) {
  const team = findTeam(teamId)
  // Muting the whole group takes a manager even where everyone may edit the rest.
  if (team.record.updateTeamMode === 'all' && change.mute === undefined) requireMember(team, account)
  else requireManager(team, account)
  // Only what `asTeamChange` lets through is applied, without `muteType`, which `changeTeam`
  // derives from `mute` itself.
  const { muteType: _muteType, ...allowed } = asTeamChange(change) ?? {}
  return changeTeam(teamId, allowed, account)
}

/**
 * Replaces a notice with the same `idServer` in its old place, or else appends it. Replacing keeps
 * the length and order, which lets `closeNotices` and `dismissTeam` call this while they loop over
 * the same list.
 */
function putNotice(account: string, notice: TeamNotice) {
  const notices = getOrCreate(chat.notices, account, () => [])
  const at = notices.findIndex(({ idServer }) => idServer === notice.idServer)
  if (at < 0) notices.push(notice)
  else notices[at] = notice
  sendPush(account, 'notice', notice)
}

type NewNotice = Pick<TeamNotice, 'type' | 'from'> & Partial<TeamNotice>

/**
 * `given` is spread last, so a refusal can set its own state in place of 'none'.
 */
function notify(team: Team, accounts: string[], given: NewNotice) {
  const notice = {
    state: 'none' as const,
    to: team.record.teamId,
    time: nextTime(),
    attach: { toTeam: team.record, fromUser: cardOf(given.from) },
    ...given,
  }
  for (const account of accounts) {
    const isOpen = (one: TeamNotice) => one.type === notice.type && one.to === notice.to && one.from === notice.from && one.state === 'none'
    // A repeated request or invitation takes over the id of the one still open, so `putNotice`
    // updates it and the list doesn't grow. Refusals get a new id each time.
    const known = notice.state === 'none' ? chat.notices.get(account)?.find(isOpen) : undefined
    putNotice(account, { ...notice, idServer: known?.idServer ?? crypto.randomUUID() })
  }
}

const managersOf = (team: Team) => [...team.members.values()].filter(({ type }) => type !== 'normal').map(({ account }) => account)

/**
 * Joins at once if the group needs no approval. Otherwise the owner and each manager get a notice,
 * and the account becomes a member only through `answerNotice`.
 */
export function applyTeam(account: string, teamId: string) {
  const team = findTeam(teamId)
  if (team.members.has(account)) return
  if (team.members.size >= team.record.level) refuse(codes.teamFull, 'The number of people in the team has reached the upper limit')
  if (team.record.joinMode === 'noVerify') join(team, [account], account, 'passTeamApply')
  else notify(team, managersOf(team), { type: 'applyTeam', from: account })
}

export function addMembers(account: string, { teamId, accounts }: Calls['addMembers'][0]) {
  const team = findTeam(teamId)
  if (team.record.inviteMode === 'all') requireMember(team, account)
  else requireManager(team, account)
  // Members are left out first, so they never get an invitation to a group they are already in.
  const invited = accounts.filter((one) => !team.members.has(one))
  if (team.record.beInviteMode === 'noVerify') join(team, invited, account, 'addTeamMembers')
  else notify(team, invited, { type: 'teamInvite', from: account })
}

function closeNotices(account: string, isMatch: (notice: TeamNotice) => boolean, accept: boolean) {
  for (const notice of chat.notices.get(account) ?? []) {
    if (notice.state === 'none' && isMatch(notice)) putNotice(account, { ...notice, state: accept ? 'pass' : 'decline' })
  }
}

/**
 * An invitation is answered by the invited account, a request to join by any manager. In both
 * cases `from` is the account that started it.
 */
export function answerNotice(account: string, { teamId, type, from, accept }: Calls['answerNotice'][0]) {
  const team = findTeam(teamId)
  const isMatch = (notice: TeamNotice) => notice.type === type && notice.to === teamId && notice.from === from
  // Stops a second answer, for example when another manager has already dealt with the same
  // request.
  if (!chat.notices.get(account)?.some((notice) => isMatch(notice) && notice.state === 'none')) refuse(codes.notFound, '该申请已处理')
  if (type === 'teamInvite') {
    // Joining comes before closing: if the group is full, `join` throws and the invitation stays
    // open.
    if (accept) join(team, [account], account, 'acceptTeamInvite')
    else notify(team, [from], { type: 'rejectTeamInvite', from: account, state: 'decline' })
    return closeNotices(account, isMatch, accept)
  }
  requireManager(team, account)
  if (accept) join(team, [from], from, 'passTeamApply')
  else notify(team, [from], { type: 'rejectTeamApply', from: account, state: 'decline' })
  // Each manager has a copy of the request, so it is closed for all of them and not just for the
  // one who answered.
  for (const manager of managersOf(team)) closeNotices(manager, isMatch, accept)
}

function closeSession(account: string, teamId: string) {
  sessionsOf(account).delete(`team-${teamId}`)
  // Clients that are offline now remove the chat at their next sign-in.
  getOrCreate(chat.deleted, account, () => new Set()).add(`team-${teamId}`)
  sendPush(account, 'sessionGone', { id: `team-${teamId}` })
}

export function leaveTeam(account: string, teamId: string) {
  const team = findTeam(teamId)
  if (requireMember(team, account).type === 'owner') refuse(codes.noRight, '群主不能退出群')
  // Posted while the account is still a member.
  announce(teamId, account, { type: 'leaveTeam' })
  dropMembers(team, [account], true)
  sendPush(account, 'teamGone', { teamId, dismissed: false })
  // Comes last because `openSession` takes a session off the `deleted` list, so opening it after
  // this step would bring the chat back.
  closeSession(account, teamId)
}

export function dismissTeam(account: string, teamId: string) {
  const team = findTeam(teamId)
  if (team.record.owner !== account) refuse(codes.noRight, '只有群主可以解散群')
  // Needs the members, so it runs before the group is deleted. `lastTeamId` is left alone, which
  // keeps the id from being given out again.
  forEachMember(team, (member) => {
    sendPush(member, 'teamGone', { teamId, dismissed: true })
    closeSession(member, teamId)
  })
  // Closes pending invitations and requests to join.
  for (const [member, notices] of chat.notices) {
    for (const notice of notices) if (notice.to === teamId && notice.state === 'none') putNotice(member, { ...notice, state: 'deleted' })
  }
  chat.teams.delete(teamId)
}

export function getMembers(teamId: string, accounts?: string[]): TeamMember[] {
  const members = [...findTeam(teamId).members.values()]
  return accounts ? members.filter(({ account }) => accounts.includes(account)) : members
}

export function removeMembers(account: string, { teamId, accounts }: Calls['removeMembers'][0]) {
  const team = findTeam(teamId)
  // Accounts that have already left are skipped. If the caller has no authority over one of the
  // rest, nobody is removed.
  const removed = accounts.filter((one) => team.members.has(one))
  requireAuthority(team, account, removed)
  announce(teamId, account, { type: 'removeTeamMembers', accounts: removed })
  dropMembers(team, removed)
}

function changeMember(team: Team, account: string, change: Partial<TeamMember>): TeamMember {
  // Builds a new object instead of changing the old one, so pushes already kept in the log still
  // show the member as it was then.
  const member = { ...requireMember(team, account), ...change }
  team.members.set(account, member)
  forEachMember(team, (one) => sendPush(one, 'members', { teamId: team.record.teamId, members: [member], gone: [] }))
  return member
}

export function setManagers(account: string, { teamId, accounts, manager }: Calls['setManagers'][0]) {
  const team = findTeam(teamId)
  // The owner can't be in the list, because the change below would overwrite the type 'owner'.
  if (team.record.owner !== account || accounts.includes(account)) refuse(codes.noRight, '只有群主可以设置管理员')
  for (const one of accounts) changeMember(team, one, { type: manager ? 'manager' : 'normal' })
  announce(teamId, account, { type: manager ? 'addTeamManagers' : 'removeTeamManagers', accounts })
}

export function muteMember(account: string, { teamId, account: muted, mute }: Calls['muteMember'][0]) {
  const team = findTeam(teamId)
  requireAuthority(team, account, [muted])
  changeMember(team, muted, { mute })
  announce(teamId, account, { type: 'updateTeamMemberMute', account: muted, mute })
}

export function updateMyMember(account: string, { teamId, nickInTeam, bitConfigMask }: Calls['updateMyMember'][0]) {
  // Fields that weren't given are left out entirely. As undefined they would overwrite the stored
  // values when `changeMember` spreads the change.
  const change = {
    ...(nickInTeam !== undefined && { nickInTeam: asText(nickInTeam) ?? '' }),
    ...(bitConfigMask !== undefined && { bitConfigMask }),
  }
  return changeMember(findTeam(teamId), account, change)
}
