import { ref, watch } from 'vue'
import { confirm } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { usePage } from '@/platform/pages'

/** When the group is dismissed or the user is removed while the chat is open, tells the user and opens the list of groups. */
export function useGroupEnd(teamId: string) {
  const page = usePage()
  const end = ref<string>()

  watch(
    () => kits.$UIKitNIM,
    (client, _, onCleanup) => {
      if (!client) return
      const stops = [
        client.on('dismissTeam', (gone) => {
          if (gone.teamId === teamId) end.value = '该群聊已解散'
        }),
        client.on('removeTeamMembers', ({ team, accounts }) => {
          if (team.teamId === teamId && accounts.includes(client.options.account)) end.value ??= '您已离开群组'
        }),
      ]
      onCleanup(() => stops.forEach((stop) => stop()))
    },
    { immediate: true },
  )

  /** The user may have been added again. */
  const isMember = () => kits.$UIKitStore?.uiStore.teamList.some((team) => team.teamId === teamId)
  // Wait until the chat is the top page: a page above it may leave the chat by itself.
  watch(
    () => (page.onTop.value && !isMember() ? end.value : undefined),
    async (content) => {
      if (content && (await confirm({ content, confirmText: '确定', showCancel: false }))) await page.switchTab('/pages/cardFriends/index')
    },
  )
}
