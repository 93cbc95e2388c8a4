/*
 * Holds the state of one re-auction order's page: its cards, the user's selection, and the actions
 * to accept quotes, cancel or ask customer service. Each loaded page of cards also brings the
 * order's details, from which the labels and the foot buttons follow. `confirmQuotes` opens the
 * dialog, `agree` reloads the quotes and calls `submit` only if the total is unchanged, and
 * `submit` renews the list before closing the dialog.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'
import { createSelection } from '@/components/list/useSelection'
import { askAboutReAuction, createReAuctionCancel } from '@/components/warehouse/reAuction'
import { cardNumber } from '@/components/warehouse/wareCards'
import { toast } from '@/platform/dialogs'
import { holdTaps } from '@/platform/taps'
import { dataOf } from '@/serve/operation'
import { orderApi, ReAuctionOrderStatus, type ReAuctionCard, type ReAuctionOrderDetail } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { picturesOf } from '@/utils/images'
import { createSingleFlight } from '@/utils/timing'
import { footOf, summarize, labelsOf } from './quotes'

export function useReAuctionOrder(orderNo: string) {
  const detail = shallowRef<ReAuctionOrderDetail>()
  const status = computed(() => detail.value?.orderStatus)
  /** The user is selecting the cards whose quotes they accept. */
  const isChoosing = ref(false)
  const isConfirming = ref(false)

  const list = usePagedList({
    async load(pageNumber, pageSize, loadOptions) {
      const reply = await orderApi.wareReAuctionDetail({ orderNo, pageNumber, pageSize }, loadOptions)
      if (reply?.resultCode !== 200) return reply
      // A reply without data leaves the previous details in place.
      if (reply.data) detail.value = reply.data
      return reply.data ? reply : undefined
    },
    rows: ({ list: cards }) => cards,
    keyOf: ({ authenticNumber }: ReAuctionCard) => authenticNumber,
    when: () => orderNo !== '',
    ownRecords: true,
  })
  const selection = createSelection({
    rows: () => list.rows,
    keyOf: ({ authenticNumber }: ReAuctionCard) => authenticNumber,
    keepsRemoved: true,
  })
  const summary = computed(() => summarize(selection.rows))
  // Ignores taps for a moment when the platform changes its quotes in the open dialog.
  watch(
    () => summary.value.total,
    () => isConfirming.value && holdTaps(),
  )

  const cancel = createReAuctionCancel(() => list.renew())

  const submit = createMoneyAction({
    name: '提交',
    send: (authenticNumber: number[]) => orderApi.wareReAuctionSubmit({ authenticNumber, orderNo }),
    // Undefined means that the order couldn't be read, and false that it isn't confirmed yet.
    async hasHappened(sent) {
      // Asks for one card more than was sent, so that a larger confirmed set can be noticed: for 3
      // sent cards, a fourth row makes the lengths differ.
      const now = dataOf(await orderApi.wareReAuctionDetail({ orderNo, pageNumber: 1, pageSize: sent.length + 1 }))
      if (!now) return undefined
      if (now.orderStatus !== ReAuctionOrderStatus.confirmed && now.orderStatus !== ReAuctionOrderStatus.paidOut) return false
      const confirmedIds = now.list?.map(cardNumber) ?? []
      // Only the same set of cards counts as this submission. If [1, 2] was sent and the order
      // confirms [1, 3] or just [1], the user gets the text instead.
      return (confirmedIds.length === sent.length && confirmedIds.every((id) => sent.includes(id))) || `已确认其中${now.count}张卡片的报价`
    },
    async done() {
      toast('提交成功')
      await list.renew()
      isConfirming.value = false
    },
    async failed() {
      await list.renew()
      isConfirming.value = false
    },
  })

  function confirmQuotes() {
    if (summary.value.count === 0) toast('请先选择卡片')
    else isConfirming.value = true
  }

  /** Reloads the quotes first, so that the user never accepts a total that they haven't seen. */
  const agree = createSingleFlight(async () => {
    // Must be read before the reload, because `summary` is computed and follows the new quotes.
    const { total } = summary.value
    if (!(await list.renew())) return toast('网络异常，请重试')
    // The rest of a long list may have other quotes too.
    while (list.state === 'idle' || list.state === 'more') if (!(await list.loadMore())) return toast('网络异常，请重试')
    // The selection keeps cards that have left the list, so they are dropped here. This must wait
    // until all pages are loaded: before that, a card on a later page would look removed and be
    // deselected.
    for (const card of selection.rows) if (!list.keys.includes(card.authenticNumber)) selection.toggle(card)
    if (summary.value.total === total) return submit(summary.value.authenticNumber)
    // The dialog stays open with the new total, and a tap already on its way must not accept it.
    holdTaps()
    toast('报价有变化，请核对后再提交', { duration: 3000 })
  })

  function contactService() {
    const [card] = list.rows
    if (card) void askAboutReAuction({ orderNo, cardCount: detail.value?.count ?? 0, picture: picturesOf(card.imgs || card.img)[0] })
  }

  return reactive({
    list,
    selection,
    detail,
    labels: computed(() => labelsOf(status.value ?? -1)),
    foot: computed(() => footOf(status.value, isChoosing.value)),
    isChoosing,
    isConfirming,
    summary,
    agree,
    cancel: () => cancel(orderNo),
    confirmQuotes,
    contactService,
  })
}
