import { toast } from '@/platform/dialogs'
import { readGroupRefusal, tellCall } from '@/services/chatCall'
import { createSingleFlight } from '@/utils/timing'

const most = 200

/** Brings people into a group, or asks them, as the group wants it. `done` leads away; until then no other invitation goes out. */
export function useInvitation(teamId: string, done: () => unknown) {
  return createSingleFlight(async (people: readonly { userId: number }[]) => {
    if (people.length > most) return toast(`最多只能选择${most}位好友`)
    if (people.length === 0) return toast('请选择联系人')
    const accounts = people.map(({ userId }) => String(userId))
    const isDone = await tellCall({
      name: '邀请',
      loading: '加载中...',
      // Who is in the group, or has been asked, is not asked twice.
      call: ({ store }) => store.teamMemberStore.addTeamMemberActive({ teamId, accounts }),
      done: '邀请成功',
      failed: '添加群成员失败',
      explained: true,
      known: readGroupRefusal,
    })
    if (isDone) await done()
  })
}
