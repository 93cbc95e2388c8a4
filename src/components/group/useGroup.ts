import { computed, reactive, watch } from 'vue'
import { useChatConnection } from '@/components/chat/useChatConnection'
import { kits } from '@/platform/im'
import { groupRights, roleIn } from './members'

/** A group that the user is in, for `RecordView` and with its members: as the chat service has it, also when others change it. */
export function useGroup(teamId: string) {
  const connection = useChatConnection()
  const chats = computed(() => kits.$UIKitStore)
  const team = computed(() => chats.value?.uiStore.teamList.find((one) => one.teamId === teamId))
  const members = computed(() => chats.value?.teamMemberStore.getTeamMember(teamId) ?? [])
  const me = computed(() => chats.value?.userStore.myUserInfo.account ?? '')
  const role = computed(() => roleIn(team.value, members.value, me.value))

  watch(
    () => connection.isConnected && team.value !== undefined,
    (isThere) => isThere && chats.value?.teamMemberStore.getTeamMemberActive(teamId).catch(() => undefined),
    { immediate: true },
  )

  return reactive({
    data: team,
    state: computed(() => (team.value ? 'ready' : connection.isConnected ? 'missing' : connection.hasFailed ? 'failed' : 'first')),
    refusal: '',
    reload: connection.retry,
    members,
    /** The user's own record. */
    own: computed(() => members.value.find(({ account }) => account === me.value)),
    role,
    rights: computed(() => groupRights[role.value]),
  })
}
