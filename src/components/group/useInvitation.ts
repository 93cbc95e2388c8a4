import { hideLoading, showLoading, toast } from '@/platform/dialogs'
import { ChatError, chatCodes, kits } from '@/platform/im'
import { createSingleFlight } from '@/utils/timing'

const most = 200

function explain(error: unknown) {
  const code = error instanceof ChatError ? error.code : undefined
  if (code === chatCodes.noRight) return toast('您暂无权限操作', { icon: 'error' })
  if (code === chatCodes.teamFull) return toast('该群已满员', { icon: 'error' })
  toast(`添加群成员失败${error instanceof Error ? error.message : ''}`)
}

/** Brings people into a group, or asks them, as the group wants it. `done` leads away; until then no other invitation goes out. */
export function useInvitation(teamId: string, done: () => unknown) {
  return createSingleFlight(async (people: readonly { userId: number }[]) => {
    if (people.length > most) return toast(`最多只能选择${most}位好友`)
    if (people.length === 0) return toast('请选择联系人')
    showLoading('加载中...', { mask: true })
    try {
      const invited = kits.$UIKitStore?.teamMemberStore.addTeamMemberActive({ teamId, accounts: people.map(({ userId }) => String(userId)) })
      await (invited ?? Promise.reject(new Error('聊天未连接')))
    } catch (error) {
      return explain(error)
    } finally {
      hideLoading()
    }
    toast('邀请成功', { icon: 'success' })
    await done()
  })
}
