import { computed, reactive, ref } from 'vue'
import type { useGroup } from '@/components/group/useGroup'
import { kits } from '@/platform/im'
import { tellCall } from '@/services/outcome'

interface GroupSwitch {
  label: string
  isOn: boolean
  change(on: boolean): Promise<boolean>
}

/** What is on or off in a group. A switch shows what the chat service says, not what was tapped. */
export function useGroupSwitches(teamId: string, group: ReturnType<typeof useGroup>) {
  const chats = () => kits.$UIKitStore
  const sessionId = `team-${teamId}`
  const changing = ref('')

  const modes = { done: '修改成功', failed: '修改失败', explained: true }
  const modeOf = (isOn: boolean) => (isOn ? 'needVerify' : 'noVerify')

  const own = computed<GroupSwitch[]>(() => [
    {
      label: '消息免打扰',
      isOn: (group.own?.bitConfigMask ?? 0) > 0,
      change: (on) => tellCall(chats()?.teamMemberStore.updateMyMemberInfo({ teamId, bitConfigMask: Number(on) }), modes),
    },
    {
      label: '聊天置顶',
      isOn: chats()?.sessionStore.sessions.get(sessionId)?.stickTopInfo?.isStickOnTop === true,
      change: (on) =>
        on
          ? tellCall(chats()?.sessionStore.addStickTopSessionActive(sessionId), { failed: '置顶消息失败' })
          : tellCall(chats()?.sessionStore.deleteStickTopSessionActive(sessionId), { failed: '取消置顶失败' }),
    },
  ])

  const everybody = computed<GroupSwitch[]>(() => [
    {
      label: '申请加入是否需要验证',
      isOn: group.data?.joinMode === 'needVerify',
      change: (on) => tellCall(chats()?.teamStore.updateTeamActive({ teamId, joinMode: modeOf(on) }), modes),
    },
    {
      label: '邀请入群是否需要对方同意',
      isOn: group.data?.beInviteMode === 'needVerify',
      change: (on) => tellCall(chats()?.teamStore.updateTeamActive({ teamId, beInviteMode: modeOf(on) }), modes),
    },
    {
      label: '全体禁言',
      isOn: group.data?.mute === true,
      change: (on) => tellCall(chats()?.teamStore.muteTeamActive({ teamId, mute: on }), { failed: '设置失败' }),
    },
  ])

  return reactive({
    /** The label of the one that is being changed. */
    changing,
    /** Cards of the page: the user's own, and for whoever may edit the group those that hold for all. */
    parts: computed(() => (group.rights.edits ? [own.value, everybody.value] : [own.value])),
    async change({ label, change }: GroupSwitch, isOn: boolean) {
      if (changing.value) return
      changing.value = label
      await change(isOn)
      changing.value = ''
    },
  })
}
