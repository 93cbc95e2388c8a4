import { computed, reactive, ref } from 'vue'
import { useBidding } from '@/components/auction/useBidding'
import type { LiveAuction } from '@/components/auction/useLiveAuction'
import type { AuctionReminder } from '@/components/auction/useReminder'
import { useIdentityGate } from '@/components/person/useIdentityGate'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { cabinetApi } from '@/serve/cabinet'
import { isSignedIn } from '@/utils/account'
import { bidState } from './bidState'
import { useRedPacket } from './useRedPacket'

/** Leads the user through all steps to a bid: sign-in, identity, deposit, amount. */
export function useBidPanel(live: LiveAuction, reminder: AuctionReminder) {
  const page = usePage()
  const identity = useIdentityGate('需实名认证后才能参与竞价,请您先去认证', () => live.closeReason)
  page.onShow(() => void identity.check())

  const redPacket = useRedPacket(live)
  const isPacketOpen = ref(false)
  page.onHide(() => (isPacketOpen.value = false))

  const bidding = useBidding({
    auctionItemId: live.auctionItemId,
    channel: live.channel,
    isOver: () => live.clock.isOver,
    placed(isLeading) {
      void redPacket.draw()
      // `isLeading` is false when another user's higher maximum has outbid the new bid at once.
      if (!reminder.isSet) reminder.offer(isLeading ? '竞价成功，' : '')
      else if (isLeading) toast('竞价成功')
    },
    refused: live.loadDetail,
  })

  /** Set right after the payment: the auction's record may reload later, or fail to. */
  const isDepositPaid = ref(false)
  const state = computed(() => {
    if (!live.detail || live.clock.isOver) return 'over'
    return bidState(isDepositPaid.value ? { ...live.detail, isNeedPayMargin: 0 } : live.detail, identity)
  })
  const isOpen = ref(false)

  function act() {
    const auction = live.detail
    if (!auction) return
    // Signing in first: a typed amount would be lost.
    if (!isSignedIn()) return void page.open('/pages/login/index')
    if (state.value === 'open' || state.value === 'verify') void cabinetApi.getFeedback({ itemId: auction.cabinetId, feedbackType: 'like' })
    if (state.value === 'verify' || state.value === 'verifyForDeposit') void identity.offerVerification()
    if (state.value === 'payDeposit')
      void page.open('/pages/auction/margin/index', { data: auction }, { events: { depositPaid: () => (isDepositPaid.value = true) } })
    if (state.value !== 'open') return
    isOpen.value = true
    live.channel.connect()
  }

  return reactive({ state, act, isOpen, bidding, redPacket, isPacketOpen })
}

export type BidPanelState = ReturnType<typeof useBidPanel>
