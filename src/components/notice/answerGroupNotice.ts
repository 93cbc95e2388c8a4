import { toast } from '@/platform/dialogs'
import { ChatError, chatCodes, hasNoResponse, type TeamNotice } from '@/platform/im'
import { tellCall } from '@/services/chatCall'
import { isSameNotice, useSessionStore } from '@/store/session'
import { accountKey } from '@/utils/account'

/** Texts of answered notices. Notices with an empty text can still be answered. */
export const noticeAnswers: Readonly<Record<TeamNotice['state'], string>> = {
  none: '',
  pass: '已同意',
  decline: '已拒绝',
  deleted: '消息已处理',
}

/** The current state of a notice. Pages hold an old copy, and another manager may have answered it. */
export const currentNotice = (notice: TeamNotice): TeamNotice =>
  Object.values(useSessionStore().applyList[accountKey()] ?? {}).find((one) => isSameNotice(one, notice)) ?? notice

const running = new Set<string>()

/**
 * True when the notice can no longer be answered: the group was dismissed, or another manager was faster. A full group is different, since
 * members may leave.
 */
function isOver(error: unknown, isApplication: boolean) {
  const code = error instanceof ChatError ? error.code : undefined
  return code === chatCodes.notFound || (isApplication && !hasNoResponse(error) && code !== chatCodes.teamFull)
}

/** Accepts or refuses a join request or an invitation. Ignores further taps while an answer is being sent. Returns true on success. */
export async function answerGroupNotice(notice: TeamNotice, accept: boolean): Promise<boolean> {
  const { type, from, to } = notice
  if (!to || currentNotice(notice).state !== 'none') {
    toast(to ? '消息已处理' : '获取申请信息失败')
    return false
  }
  const name = [type, from, to].join(' ')
  if (running.has(name)) return false
  running.add(name)

  const isApplication = type === 'applyTeam'
  const wanted = accept ? 'pass' : 'decline'
  const settle = (state: TeamNotice['state']) => useSessionStore().updateApplyList({ ...currentNotice(notice), state })
  const isDone = await tellCall({
    name: '处理',
    loading: '处理中……',
    async call({ store: { teamStore: teams } }) {
      const [pass, refuse] = isApplication
        ? [teams.passTeamApplyActive, teams.rejectTeamApplyActive]
        : [teams.acceptTeamInviteActive, teams.rejectTeamInviteActive]
      try {
        await (accept ? pass : refuse)({ teamId: to, from })
      } catch (error) {
        if (isOver(error, isApplication) && currentNotice(notice).state === 'none') settle('deleted')
        throw error
      }
    },
    hasHappened({ store }) {
      const state = store.uiStore.applyMsgList.find((one) => isSameNotice(one, notice))?.state
      return state && state === wanted
    },
    failureText: '操作失败',
    showsReason: true,
    explainRefusal: () => (['pass', 'decline'].includes(currentNotice(notice).state) ? '消息已处理' : undefined),
  })
  if (isDone) settle(wanted)
  running.delete(name)
  return isDone
}
