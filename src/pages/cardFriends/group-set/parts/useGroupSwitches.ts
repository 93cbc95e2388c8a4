/*
 * Builds the switches of a group's settings page and changes them one at a time. Their states are
 * computed from the group and the chat store, so a tap moves a switch only when that data changes.
 * `change` sends the request through tellCall and uses the same computed states to see whether it
 * took effect.
 */
import { computed, reactive, ref } from 'vue'
import type { useGroup } from '@/components/group/useGroup'
import { kits, type ChatStore } from '@/platform/im'
import { tellCall, type ChatCall } from '@/services/chatCall'

interface GroupSwitch {
  label: string
  isOn: boolean
  set(chats: ChatStore, on: boolean): Promise<unknown>
  words: Pick<ChatCall, 'successText' | 'failureText' | 'showsReason'>
}

/** The switches of a group's settings. They show the state of the chat service, not the last tap. */
export function useGroupSwitches(teamId: string, group: ReturnType<typeof useGroup>) {
  const sessionId = `team-${teamId}`
  // Also serves as the lock: while it holds a label, further changes are ignored.
  const changing = ref('')

  const modes = { successText: '修改成功', failureText: '修改失败', showsReason: true }
  // Both join settings are stored as a mode, so true and false have to be translated.
  const modeOf = (isOn: boolean) => (isOn ? 'needVerify' : 'noVerify')

  const isStuck = computed(() => kits.$UIKitStore?.sessionStore.sessions.get(sessionId)?.stickTopInfo?.isStickOnTop === true)
  const own = computed<GroupSwitch[]>(() => [
    {
      label: '消息免打扰',
      isOn: (group.own?.bitConfigMask ?? 0) > 0,
      // Sends 1 or 0; when read back, any mask above 0 counts as on, and a missing one as off.
      set: ({ teamMemberStore }, on) => teamMemberStore.updateMyMemberInfo({ teamId, bitConfigMask: Number(on) }),
      words: modes,
    },
    {
      label: '聊天置顶',
      isOn: isStuck.value,
      // The failure text for this switch follows the state before the tap: if the chat is on top
      // now, the tap can just be meant to take it down.
      set: ({ sessionStore }, on) =>
        on ? sessionStore.addStickTopSessionActive(sessionId) : sessionStore.deleteStickTopSessionActive(sessionId),
      words: { failureText: isStuck.value ? '取消置顶失败' : '置顶消息失败' },
    },
  ])

  // Computed for every user; `parts` decides whether they are shown.
  const groupSettings = computed<GroupSwitch[]>(() => [
    {
      label: '申请加入是否需要验证',
      isOn: group.data?.joinMode === 'needVerify',
      set: ({ teamStore }, on) => teamStore.updateTeamActive({ teamId, joinMode: modeOf(on) }),
      words: modes,
    },
    {
      label: '邀请入群是否需要对方同意',
      isOn: group.data?.beInviteMode === 'needVerify',
      set: ({ teamStore }, on) => teamStore.updateTeamActive({ teamId, beInviteMode: modeOf(on) }),
      words: modes,
    },
    {
      label: '全体禁言',
      isOn: group.data?.mute === true,
      set: ({ teamStore }, on) => teamStore.muteTeamActive({ teamId, mute: on }),
      words: { failureText: '设置失败' },
    },
  ])

  return reactive({
    /** Label of the switch that is being changed; empty for none. */
    changing,
    /** One list for each card of the page: the user's own settings, and for managers the settings of the whole group. */
    parts: computed(() => (group.rights.edits ? [own.value, groupSettings.value] : [own.value])),
    async change({ label, set, words }: GroupSwitch, isOn: boolean) {
      if (changing.value) return
      changing.value = label
      // Looks the switch up again by its label, because the one passed in keeps the isOn it had at
      // the tap while the computed lists are rebuilt. It searches both lists, so labels must be
      // unique across them.
      const hasHappened = () => [...own.value, ...groupSettings.value].find((one) => one.label === label)?.isOn === isOn
      await tellCall({ name: '设置', call: ({ store }) => set(store, isOn), hasHappened, ...words })
      changing.value = ''
    },
  })
}
