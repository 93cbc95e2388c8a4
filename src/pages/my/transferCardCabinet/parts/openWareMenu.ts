/*
 * Shows a menu of the gift and auction pages available to this user and opens the chosen one. The
 * entries are built anew on each call.
 */
import { canGiveCards } from '@/components/warehouse/canGiveCards'
import { chooseAction } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import type { PageTarget } from '@/routes'
import { hasGiftPassword } from '@/services/profile'
import { useUserStore } from '@/store/user'
import { giftPasswordPage } from './withGiftPassword'

export async function openWareMenu(page: Moves) {
  const { isEnableReAuctioned, isEnableReAuctionedDesc } = useUserStore()
  const entries: [name: string, target: PageTarget][] = [
    ...(canGiveCards()
      ? ([
          ['赠送记录', '/pages/my/transferCardCabinet/giftCardsRecords/index'],
          ['设置赠送密码', giftPasswordPage],
        ] as [string, PageTarget][])
      : []),
    ...(isEnableReAuctioned && isEnableReAuctionedDesc
      ? ([['上拍说明', '/pages/my/transferCardCabinet/auctionOrders/auctionGuide']] as [string, PageTarget][])
      : []),
  ]
  // The names keep the order of the entries, so the chosen index fits both. The placeholder has no
  // entry: its index 0 gives an undefined target, and nothing opens.
  const names = entries.length > 0 ? entries.map(([name]) => name) : ['敬请期待']
  const target = entries[await chooseAction(names)]?.[1]
  // The page's title depends on whether a password exists, so check that first.
  if (target === giftPasswordPage && (await hasGiftPassword()) === undefined) return
  if (target) void page.open(target)
}
