import { chooseAction, confirm } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { switchBlacklist } from '@/services/blacklist'
import { isAgentHidden, loadPersonalConfig, toggleHiddenAgent } from '@/services/personalConfig'
import { isSignedIn } from '@/utils/account'
import { createSingleFlight } from '@/utils/timing'

/** The menu in the page's title bar: blocks a user, or hides a broker's cards. */
export function useHomeMenu(userId: number, isBroker: () => boolean) {
  const page = usePage()
  const isBlocked = () => kits.$UIKitStore?.relationStore.isInBlacklist(userId) ?? false

  const toggleAgent = createSingleFlight((hides: boolean) => toggleHiddenAgent(userId, hides))
  // The list of hidden brokers can change on another phone.
  if (isBroker()) void loadPersonalConfig()

  page.onBarButton(async () => {
    if (!isSignedIn()) return void page.open('/pages/login/index')
    // Read when the menu opens: the actions must match the labels that the user sees, even if another phone changes the state.
    const hides = !isAgentHidden(userId)
    const blocks = !isBlocked()
    const entries = [blocks ? '加入黑名单' : '移除黑名单', ...(isBroker() ? [hides ? '屏蔽该经纪人卡片' : '解除屏蔽'] : [])]
    const chosen = await chooseAction(entries)
    if (chosen === 0 && (await confirm({ content: `是否${blocks ? '加入' : '移除'}黑名单` }))) await switchBlacklist(userId, blocks)
    if (chosen === 1) void toggleAgent(hides)
  })
}
