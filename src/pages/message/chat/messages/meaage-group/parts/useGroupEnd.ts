import { ref, watch } from 'vue'
import { confirm } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { usePage } from '@/platform/pages'

/** The group is dismissed, or the user was taken out of it, while its chat is open: says so, and leads to the user's other groups. */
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

  /** Somebody may have let the user in again. */
  const isMember = () => kits.$UIKitStore?.uiStore.teamList.some((team) => team.teamId === teamId)
  // Another page may lie over the chat, and lead away from it by itself.
  watch(
    () => (page.onTop.value && !isMember() ? end.value : undefined),
    async (content) => {
      if (content && (await confirm({ content, confirmText: '确定', showCancel: false }))) await page.switchTab('/pages/cardFriends/index')
    },
  )
}
