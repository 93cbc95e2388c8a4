import { toast } from '@/platform/dialogs'
import { ChatError, chatCodes, isLost, type TeamNotice } from '@/platform/im'
import { tellCall } from '@/services/chatCall'
import { isSameNotice, useSessionStore } from '@/store/session'
import { ownKey } from '@/utils/account'

/** What became of it: whoever is asked can answer while there is nothing here. */
export const noticeAnswers: Readonly<Record<TeamNotice['state'], string>> = {
  none: '',
  pass: '已同意',
  decline: '已拒绝',
  deleted: '消息已处理',
}

/** As it stands now. Pages hold it as it was, and another manager may have answered it. */
export const noticeNow = (notice: TeamNotice): TeamNotice =>
  Object.values(useSessionStore().applyList[ownKey()] ?? {}).find((one) => isSameNotice(one, notice)) ?? notice

const running = new Set<string>()

/** Nobody can answer it any more: the group has been dismissed, or somebody was quicker. Others may still leave a full group. */
function isOver(error: unknown, isApplication: boolean) {
  const code = error instanceof ChatError ? error.code : undefined
  return code === chatCodes.notFound || (isApplication && !isLost(error) && code !== chatCodes.teamFull)
}

/** Lets somebody into a group, or goes into one that the user was invited to; or refuses. One answer at a time for each. True when it counts. */
export async function answerGroupNotice(notice: TeamNotice, accept: boolean): Promise<boolean> {
  const { type, from, to } = notice
  if (!to || noticeNow(notice).state !== 'none') {
    toast(to ? '消息已处理' : '获取申请信息失败')
    return false
  }
  const name = [type, from, to].join(' ')
  if (running.has(name)) return false
  running.add(name)

  const isApplication = type === 'applyTeam'
  const wanted = accept ? 'pass' : 'decline'
  const settle = (state: TeamNotice['state']) => useSessionStore().updateApplyList({ ...noticeNow(notice), state })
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
        if (isOver(error, isApplication) && noticeNow(notice).state === 'none') settle('deleted')
        throw error
      }
    },
    stands({ store }) {
      const state = store.uiStore.applyMsgList.find((one) => isSameNotice(one, notice))?.state
      return state && state === wanted
    },
    failed: '操作失败',
    explained: true,
    known: () => (['pass', 'decline'].includes(noticeNow(notice).state) ? '消息已处理' : undefined),
  })
  if (isDone) settle(wanted)
  running.delete(name)
  return isDone
}
