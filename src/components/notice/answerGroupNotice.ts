import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { ChatError, chatCodes, kits, type TeamNotice } from '@/platform/im'
import { useSessionStore } from '@/store/session'

const running = new Set<string>()

/** After these nobody has dealt with it: the network may come back, and somebody may leave a full group. */
const passing: readonly number[] = [chatCodes.notConnected, chatCodes.timeout, chatCodes.teamFull]
const mayPass = (error: unknown) => error instanceof ChatError && passing.includes(error.code)
/** The group has been dismissed, or the request was answered on another phone. */
const isGone = (error: unknown) => error instanceof ChatError && error.code === chatCodes.notFound

/** Lets somebody into a group, or goes into one that the user was invited to; or refuses. One answer at a time for each. True when it counts. */
export async function answerGroupNotice(notice: TeamNotice, accept: boolean): Promise<boolean> {
  const { type, from, to, state } = notice
  const teams = kits.$UIKitStore?.teamStore
  if (!to || !teams || state !== 'none') {
    toast(to && teams ? '消息已处理' : '获取申请信息失败')
    return false
  }
  const name = [type, from, to].join(' ')
  if (running.has(name)) return false
  running.add(name)
  showLoading('处理中……')

  const isApplication = type === 'applyTeam'
  const send = isApplication
    ? accept ? teams.passTeamApplyActive : teams.rejectTeamApplyActive
    : accept ? teams.acceptTeamInviteActive : teams.rejectTeamInviteActive
  const settle = (now: TeamNotice['state']) => useSessionStore().updateApplyList({ ...notice, state: now })
  try {
    await send({ teamId: to, from })
    settle(accept ? 'pass' : 'decline')
    return true
  } catch (error) {
    // Another manager may have been quicker: the next tap says that it is done.
    if (isGone(error) || (isApplication && !mayPass(error))) settle('deleted')
    toast(`操作失败${(isApplication || isGone(error)) && error instanceof Error ? error.message : ''}`, { icon: 'error' })
    return false
  } finally {
    hideLoading()
    running.delete(name)
  }
}
