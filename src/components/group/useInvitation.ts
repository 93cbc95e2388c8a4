import { toast } from '@/platform/dialogs'
import { readGroupRefusal, tellCall } from '@/services/chatCall'
import { createSingleFlight } from '@/utils/timing'

const maxInvitations = 200

/**
 * Invites people to a group; depending on its settings, they join at once or must agree. `done` leaves the page: further
 * invitations are blocked until it has finished.
 */
export function useInvitation(teamId: string, done: () => unknown) {
  return createSingleFlight(async (people: readonly { userId: number }[]) => {
    if (people.length > maxInvitations) return toast(`最多只能选择${maxInvitations}位好友`)
    if (people.length === 0) return toast('请选择联系人')
    const accounts = people.map(({ userId }) => String(userId))
    const isDone = await tellCall({
      name: '邀请',
      loading: '加载中...',
      // Safe to repeat: members and people already invited are skipped.
      call: ({ store }) => store.teamMemberStore.addTeamMemberActive({ teamId, accounts }),
      successText: '邀请成功',
      failureText: '添加群成员失败',
      showsReason: true,
      explainRefusal: readGroupRefusal,
    })
    if (isDone) await done()
  })
}
