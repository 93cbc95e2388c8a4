import { computed, reactive, ref, watch } from 'vue'
import { useChatConnection } from '@/services/useChatConnection'
import { kits } from '@/platform/im'
import { groupRights, roleIn } from './members'

/** A group of the user with its members, kept up to date by the chat service. The result fits `RecordView`. */
export function useGroup(teamId: string) {
  const connection = useChatConnection()
  const chats = computed(() => kits.$UIKitStore)
  const team = computed(() => chats.value?.uiStore.teamList.find((one) => one.teamId === teamId))
  const members = computed(() => chats.value?.teamMemberStore.getTeamMember(teamId) ?? [])
  const me = computed(() => chats.value?.userStore.myUserInfo.account ?? '')
  const role = computed(() => roleIn(team.value, members.value, me.value))

  /** Until a group was opened once, the store holds only the user's own membership. */
  const membersState = ref<'first' | 'ready' | 'failed'>(team.value && members.value.length >= team.value.memberNum ? 'ready' : 'first')
  async function loadMembers() {
    if (membersState.value === 'failed') membersState.value = 'first'
    const loading = chats.value?.teamMemberStore.getTeamMemberActive(teamId)
    const isLoaded = loading
      ? await loading.then(
          () => true,
          () => false,
        )
      : false
    if (isLoaded) membersState.value = 'ready'
    else if (membersState.value === 'first') membersState.value = 'failed'
    return isLoaded
  }
  watch(
    () => connection.isConnected && team.value !== undefined,
    (isThere) => isThere && void loadMembers(),
    { immediate: true },
  )

  return reactive({
    data: team,
    state: computed(() => (team.value ? 'ready' : connection.isConnected ? 'missing' : connection.hasFailed ? 'failed' : 'first')),
    refusal: '',
    reload: connection.retry,
    members,
    membersState,
    loadMembers,
    /** The user's own membership. */
    own: computed(() => members.value.find(({ account }) => account === me.value)),
    rights: computed(() => groupRights[role.value]),
  })
}
