import { computed, reactive, ref, shallowRef } from 'vue'
import { describeCards, worthOf } from '@/components/card/cardRules'
import { detailPage } from '@/components/order/useOrderSteps'
import { confirm, dialogs, toast } from '@/platform/dialogs'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { titleText } from '@/look/titleText'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import type { CabinetCard } from '@/serve/cabinet'
import { dataOf, isUnanswered, type LoadOptions } from '@/serve/operation'
import { orderApi, PlanStatus, SellType, type NegociationCard, type PostNegociationBody } from '@/serve/order'
import { leadToPayment } from '@/services/leadToPayment'
import { tellOutcome } from '@/services/outcome'
import { currentUserId } from '@/utils/account'
import { splitList } from '@/utils/lists'
import { formatThousands } from '@/utils/money'
import { asTrusted, asListOf, readJson } from '@/platform/records'
import { createSingleFlight } from '@/utils/timing'
import {
  loadPlan,
  createAgreement,
  createProposal,
  mustBeProposedAnew,
  partnersCards,
  readUntradableIds,
  useCardReader,
  userIdOf,
} from './planRequests'
import { changedPrice, emptyPlan, hasAmount, isProposal, planBody, planState, planSteps, readPlan, type TradePlan } from './tradePlan'

/** `exchange`: cards for cards. `buy`: the other side's cards at their listed prices. */
type TradeMode = 'exchange' | 'buy'

/** The trade plan of a one-to-one chat: polls for the other side's changes and sends the user's own steps. */
export function useTradePlan(account: string) {
  const page = usePage()
  const readCards = useCardReader()
  const me = currentUserId()
  const peer = userIdOf(account)

  const plan = shallowRef<TradePlan>()
  const mode = ref<TradeMode>('exchange')
  const isOpen = ref(false)
  /** Cabinet ids of cards that can no longer be traded. */
  const untradableIds = ref<readonly string[]>([])
  /** Cabinet ids of the cards in the latest order made from a plan. */
  const orderedCardIds = ref<readonly string[]>([])

  /** Increases with each request and change, so that an outdated response never replaces a newer plan. */
  let planVersion = 0

  function reset({ keepsMode = false } = {}) {
    planVersion += 1
    plan.value = undefined
    untradableIds.value = []
    if (!keepsMode) mode.value = 'exchange'
  }

  /** Cabinet ids of the cards in the latest notice about changes. */
  const toldIds = new Set<number>()

  /** The trade bar shows no titles, and a new picture is easily missed there. */
  function tellChangedCards(found: TradePlan) {
    const cards = partnersCards(found)
    const changed = cards.filter((card) => {
      const seen = plan.value?.cardInfo?.find(({ cabinetId }) => cabinetId === card.cabinetId)
      return seen && describeCards([seen]) !== describeCards([card])
    })
    if (changed.length === 0) return
    const title = '对方修改了卡片，请核对'
    // One notice replaces the other, with the present names of all cards that the user hasn't read about.
    const unread = dialogs.questions.find((question) => question.title === title)
    if (unread) unread.answer(false)
    else toldIds.clear()
    for (const { cabinetId } of changed) toldIds.add(cabinetId)
    const told = cards.filter(({ cabinetId }) => toldIds.has(cabinetId))
    const content = told.map((card) => titleText(card.title)).join('\n')
    void confirm({ title, content, confirmText: '知道了', showCancel: false })
  }

  function showPlan(found: TradePlan) {
    tellChangedCards(found)
    planVersion += 1
    plan.value = found
    mode.value = found.sellType === SellType.sale ? 'buy' : 'exchange'
    const deleted = (found.cardInfo ?? []).filter(({ isDeleted }) => Number(isDeleted) === 1)
    if (deleted.length > 0) untradableIds.value = deleted.map(({ cabinetId }) => String(cabinetId))
  }

  /** `paying`: keep a plan that has become an unpaid order. Returns false when the request fails. */
  async function refresh({ paying = false, loadOptions }: { paying?: boolean; loadOptions?: LoadOptions } = {}): Promise<boolean> {
    const requestVersion = (planVersion += 1)
    const info = await loadPlan(peer, 0, loadOptions)
    if (requestVersion !== planVersion || info === undefined) return info !== undefined
    const found = readPlan(info)
    if (found && !isProposal(found) && found.status !== PlanStatus.removed)
      orderedCardIds.value = splitList(`${found.sellerCardIds},${found.buyerCardIds}`)
    if (found && (isProposal(found) || (paying && found.status <= PlanStatus.sellerPaid))) {
      // Show changes even if the user has collapsed the plan.
      if (JSON.stringify(found) !== JSON.stringify(plan.value)) isOpen.value = true
      showPlan(found)
    } else if (plan.value) clearPlan()
    return true
  }

  function clearPlan() {
    reset()
    isOpen.value = false
  }

  const refreshNow = useAutoRefresh((loadOptions) => refresh({ loadOptions }), { pollWhile: () => plan.value !== undefined })
  // The first plan arrives with a chat message, before polling has started.
  useEvent('news', (message) => void (!plan.value && (!message || message.sessionId === `p2p-${account}`) && refreshNow()))

  function markUntradable(ids: readonly string[]) {
    untradableIds.value = ids
  }

  /** Value of `planVersion` when the user sent the proposal. */
  let proposedVersion = 0
  const send = createProposal({
    peer: () => peer,
    done(info) {
      const found = readPlan(info)
      // The other side may have answered the proposal before this response arrived.
      if (planVersion !== proposedVersion) void refresh()
      else if (found && isProposal(found)) showPlan(found)
    },
    onUntradable: markUntradable,
    failed: () => void refreshNow(),
  })
  function propose(body: PostNegociationBody) {
    proposedVersion = planVersion
    return send(body)
  }

  const agree = createAgreement({
    peer: () => peer,
    done(orderNo, agreed) {
      clearPlan()
      if (hasAmount(agreed) && orderNo) void leadToPayment(page, orderNo)
    },
    onUntradable: markUntradable,
    changed: (found) => (found ? showPlan(found) : clearPlan()),
  })

  const tellPrice = (yuan: number | string) => toast(`价格已变为 ￥${formatThousands(yuan)}，请核对后再购买`, { duration: 3000 })

  /** Proposes a plan that can't be accepted as it is again, with the present price. */
  function proposeAnew(outdated: TradePlan) {
    const price = changedPrice(outdated)
    if (price !== undefined) tellPrice(price)
    return propose(planBody({ ...outdated, buyerPay: price ?? outdated.buyerPay }, me, peer))
  }

  const buy = createSingleFlight(async () => {
    const negociationId = plan.value?.negociationId
    if (!negociationId) return
    const info = await loadPlan(peer, negociationId)
    if (info === undefined) return toast('网络异常，请重试')
    const now = readPlan(info)
    if (now && mustBeProposedAnew(now, me)) {
      // The backend would refuse the seller's lower price if the buyer proposed it.
      if (Number(now.bidUserId) === peer) return toast('发货方式有误，请联系对方重新提出方案', { duration: 3000 })
      return proposeAnew(now)
    }
    const reply = await orderApi.preSubmitOrder({ negociationId })
    if (isUnanswered(reply)) return toast('网络异常，请重试')
    const ids = readUntradableIds(reply, '卡片已被人下单')
    if (ids) markUntradable(ids)
    const { FeeDetail: feeDetail, OrderInfo: orderInfo } = dataOf(reply) ?? {}
    if (!feeDetail || !orderInfo) return
    const opened = await page.open('/pages/order/creatOrder/index', { isPrePay: true })
    opened?.emit('preData', { negociationId, toUserId: peer, feeDetail, orderInfo })
  })

  const withdraw = createSingleFlight(async () => {
    const isGone = await tellOutcome(orderApi.delNegociation({ userId: peer }))
    if (isGone) reset({ keepsMode: true })
    // After a lost response the plan may still have been withdrawn.
    else void refreshNow()
    return isGone
  })

  async function switchMode() {
    if (plan.value) {
      if (!(await confirm({ content: '切换购买方式交易单将失效，确认继续？' })) || !(await withdraw())) return
      mode.value = mode.value === 'buy' ? 'exchange' : 'buy'
    } else mode.value = 'exchange'
    isOpen.value = true
  }

  const getChangeCardTradeMsg = ({ type }: { type?: 'update' }) => void (type === 'update' && refresh({ paying: true }))

  /** `column`: whose cards the editor shows first. 0: the user's own. */
  async function edit(column: 0 | 1, edited = plan.value ?? emptyPlan()) {
    if (planState(edited, me) === 'paying') return
    const opened = await page.open('/pages/message/trade', { isMy: column }, { events: { getChangeCardTradeMsg } })
    const cardsInfo = Object.fromEntries((edited.cardInfo ?? []).map((card) => [card.cabinetId, card]))
    opened?.emit('sendTradeMsg', { to: account, from: me, cardTradeMsg: JSON.stringify(edited), cardsInfo: JSON.stringify(cardsInfo) })
  }

  /** Starts a new exchange for the card that the chat was opened from. */
  async function exchangeFor(card: CabinetCard) {
    const opened = await page.open('/pages/message/trade', {}, { events: { getChangeCardTradeMsg } })
    opened?.emit('sendTradeMsg', {
      to: account,
      from: me,
      tradeType: 0,
      formDetail: true,
      cardsInfo: JSON.stringify({ [card.cabinetId]: card }),
    })
  }

  /** Opens the cards of a purchase: the buyer chooses cards, the seller changes their prices. */
  function chooseCards(bought: TradePlan = plan.value ?? { ...emptyPlan(), sellType: SellType.sale, buyerId: me, sellerId: peer }) {
    const isSelling = Number(bought.buyerId) !== me
    const query = {
      userId: bought.sellerId,
      selectIds: bought.sellerCardIds,
      justEditPrice: isSelling ? 1 : 0,
      hasTradingCards: untradableIds.value.length > 0,
      sellType: bought.sellType,
    } as const
    const getOnePaySelectCardIds = ({ ids, cards, isEditNum }: { ids: string; cards: NegociationCard[]; isEditNum: boolean }) => {
      const chosen = readJson(ids, asListOf(asTrusted<CabinetCard>)) ?? []
      if (worthOf(cards) !== worthOf(chosen)) tellPrice(worthOf(cards))
      const sellerCardIds = cards.map(({ cabinetId }) => cabinetId).join()
      void propose({
        ...planBody(
          { ...bought, buyerCardIds: '', sellerCardIds, buyerMargin: 0, sellerMargin: 0, sellerPay: 0, buyerPay: Number(worthOf(cards)) },
          me,
          peer,
        ),
        notifyToOther: isEditNum ? '交易卡片数量变动' : '',
      })
    }
    void page.open('/pages/message/cardSelect', query, { events: { getOnePaySelectCardIds } })
  }

  /** Opens a plan from its card in the chat. */
  const openPlan = createSingleFlight(async (negociationId: number) => {
    const info = await loadPlan(peer, negociationId)
    if (info === undefined) return toast('网络异常，请重试')
    const found = readPlan(info)
    if (!found) toast('订单已结束')
    else if (found.orderNo) void page.open(detailPage(found), { orderNo: found.orderNo })
    else if (found.status === PlanStatus.proposed && found.sellType === SellType.sale) chooseCards(found)
    else if (found.status === PlanStatus.proposed) void edit(0, found)
  })
  useEvent('openTradePlan', (asked) => {
    if (page.onTop.value && asked.account === account) void openPlan(asked.negociationId)
  })

  /** Proposes to buy cards that the user chose before the chat opened. */
  async function buyAtOnce(cards: readonly CabinetCard[], isFixedPrice: boolean) {
    mode.value = isFixedPrice ? 'buy' : 'exchange'
    const bought = {
      ...emptyPlan(),
      sellType: isFixedPrice ? SellType.sale : SellType.exchange,
      buyerId: me,
      sellerId: peer,
      sellerCardIds: cards.map(({ cabinetId }) => cabinetId).join(),
    }
    const [current, info] = await Promise.all([readCards(cards), loadPlan(peer)])
    // The user may be buying another card by now.
    if (page.isClosed) return
    if (info === undefined) toast('网络异常，请重试')
    if (!current || info === undefined) {
      mode.value = 'exchange'
      return refreshNow()
    }
    const price = isFixedPrice ? Number(worthOf(current)) : 0
    const found = readPlan(info)
    if (found && isProposal(found)) {
      showPlan(found)
      isOpen.value = true
      const isSame = found.sellType === bought.sellType && Number(found.buyerId) === me && found.sellerCardIds === bought.sellerCardIds
      // The seller may have lowered the price for this buyer.
      if (isSame && found.buyerPay <= price && changedPrice(found) === undefined) return
      if (!isSame && !(await confirm({ content: '您与对方已有交易方案，继续购买将使其失效，确认继续？' }))) return
    }
    if (isFixedPrice && price !== Number(worthOf(cards))) tellPrice(price)
    await propose(planBody({ ...bought, buyerPay: price }, me, peer))
    if (!plan.value) mode.value = 'exchange'
  }

  const state = computed(() => planState(plan.value, me))

  return reactive({
    plan,
    mode,
    isOpen,
    untradableIds,
    orderedCardIds,
    state,
    step: computed(() => planSteps[state.value]),
    /** False once the plan is an order, which is cancelled on its own page. */
    canWithdraw: computed(() => plan.value !== undefined && isProposal(plan.value)),
    busy: computed(() => send.busy || agree.busy || buy.busy || withdraw.busy),
    refresh,
    act() {
      if (!plan.value || state.value === 'none' || !planSteps[state.value].canAct) return
      if (mustBeProposedAnew(plan.value, me)) void proposeAnew(plan.value)
      else return agree(plan.value)
    },
    buy,
    async withdraw() {
      if ((await confirm({ content: '是否要撤销方案？' })) && (await withdraw())) {
        mode.value = 'exchange'
        isOpen.value = false
      }
    },
    switchMode,
    edit,
    exchangeFor,
    chooseCards,
    buyAtOnce,
  })
}
