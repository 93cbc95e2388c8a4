/*
 * Holds the state of the trade editor and decides what its main button does. The opener's payload
 * goes through `start`, which fills the draft and keeps the original plan for comparison. Edits
 * replace the draft and settle its delivery again; the state follows from draft and original.
 * `submit` then either accepts the untouched proposal or proposes the draft, and both routes tell
 * the opener to update. While a proposal is open, a poll closes the page once the plan differs
 * from the one shown.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import {
  areUnchanged,
  loadPlan,
  createAgreement,
  createProposal,
  hasSameTerms,
  mustBeProposedAnew,
  useCardReader,
  userIdOf,
} from '@/components/chat/trade/planRequests'
import { hasAmount, hasValidAmounts, planBody, readPlan } from '@/components/chat/trade/tradePlan'
import { amountFault } from '@/components/form/readAmount'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { toast } from '@/platform/dialogs'
import { openPages, usePage } from '@/platform/pages'
import { holdTaps } from '@/platform/taps'
import { DeliveryType, PlanStatus, type NegociationCard } from '@/serve/order'
import { userApi } from '@/serve/user'
import { leadToPayment } from '@/services/leadToPayment'
import { openChat } from '@/services/openChat'
import { useUserStore } from '@/store/user'
import { currentUserId } from '@/utils/account'
import { readNumber } from '@/utils/query'
import { createSingleFlight } from '@/utils/timing'
import { asTrusted, asListOf, readJson } from '@/platform/records'
import { silentOptions } from '@/serve/request'
import {
  cardIdsOf,
  draftState,
  draftStates,
  marginOf,
  payOf,
  readDraft,
  settleDelivery,
  withCards,
  withMargin,
  withPay,
  type Draft,
  type SendTradeMsgPayload,
  type Side,
} from './planDraft'

/** The trade editor: loads a plan from the opener, edits it, and proposes or accepts it. */
export function useDraft() {
  const page = usePage<'/pages/message/trade'>()
  const users = useUserStore()
  const readCards = useCardReader()
  const me = currentUserId()

  // Replaced as a whole and never changed in place: a shallow ref reacts only to replacement, and
  // `proposeSeen` detects edits by identity.
  const draft = shallowRef<Draft>()
  const originalPlan = shallowRef<Draft['plan']>()
  const account = ref('')
  const peer = computed(() => userIdOf(account.value))
  const shown = ref<Side>(readNumber(page.query.isMy) ? 'other' : 'own')
  const payer = ref<Side>('own')
  const hasPay = ref(false)
  const terms = reactive({ open: false, seen: false })
  const risk = reactive({ asked: false, accepted: false })
  const untradableIds = ref<readonly string[]>([])
  /** Verification of the other side. The user's own is in the store. */
  const isVerifiedPeer = ref(false)
  let isFromCard = false

  function start(payload: SendTradeMsgPayload) {
    // Comes first, because `peer` is computed from it and `readDraft` needs `peer`.
    account.value = String(payload.to)
    isFromCard = Boolean(payload.formDetail)
    const read = readDraft(payload, me, peer.value)
    originalPlan.value = read.plan
    draft.value = read
    untradableIds.value = [...read.own, ...read.other]
      .filter(({ isDeleted }) => Number(isDeleted) === 1)
      .map(({ cabinetId }) => String(cabinetId))
    const { plan } = read
    // With own 0 and other 1, the payment is switched on and the payer is the other side. Without
    // a payment it is off and the payer is the user.
    const paying = (['own', 'other'] as const).find((side) => payOf(plan, me, side) > 0)
    hasPay.value = paying !== undefined
    payer.value = paying ?? 'own'
    // Terms that differ from warehouse delivery without deposits are opened at once, so that the
    // user doesn't overlook them. They then count as seen, and `submit` doesn't stop for them.
    if (plan.diliveryType !== DeliveryType.warehouse || plan.buyerMargin > 0 || plan.sellerMargin > 0) terms.open = terms.seen = true
    // Not awaited. Until the reply arrives, and when it fails to bring the flag, the other side
    // counts as unverified.
    void userApi.getOtherUserInfo(peer.value).then((reply) => (isVerifiedPeer.value = Boolean(reply?.data?.jerseyVflag)))
  }
  page.opener.on('sendTradeMsg', (payload) => {
    page.keep({ given: payload })
    start(payload)
  })
  // After a reload the opener doesn't send the payload again.
  if (!page.hasOpener && page.query.given) start(page.query.given)

  const state = computed(() => (draft.value && originalPlan.value ? draftState(draft.value.plan, originalPlan.value, me) : 'new'))
  const isEditable = computed(() => draftStates[state.value].editable)
  const isReady = computed(() => isEditable.value && Boolean(draft.value?.own.length && draft.value.other.length))
  // One verified side is enough to skip the risk question in `submit`.
  const isVerified = () => isVerifiedPeer.value || Boolean(users.userConfig.jerseyVflag)

  // New cards can rule out the chosen delivery: a jersey added to an exchange turns warehouse into
  // mail. Edits therefore have to go through here.
  function change(next: Draft) {
    draft.value = { ...next, plan: settleDelivery(next) }
  }
  // Does nothing before the plan is loaded or while it can't be edited.
  const changePlan = (edit: (plan: Draft['plan']) => Draft['plan']) =>
    draft.value && isEditable.value && change({ ...draft.value, plan: edit(draft.value.plan) })

  /** Closes the page if the plan has changed, since the chat shows the new one. Returns false when the request fails. */
  async function leaveIfChanged(known: Draft['plan'], isStillOpen = () => true): Promise<boolean> {
    const info = await loadPlan(peer.value, known.negociationId, silentOptions)
    const now = readPlan(info)
    // The page stays when the same person's proposal still stands with the same terms. It also
    // stays if the proposal stopped being open during the request, for instance because the user
    // began to edit.
    if (
      info === undefined ||
      !isStillOpen() ||
      (now?.status === PlanStatus.proposed && now.bidUserId === known.bidUserId && hasSameTerms(known, now))
    )
      return info !== undefined
    toast('交易方案有变化，请在聊天中查看')
    await page.back()
    return true
  }

  // `peer` is a function because these options are created before the payload sets the account.
  const sharedOptions = { peer: () => peer.value, onUntradable: (ids: readonly string[]) => void (untradableIds.value = ids) }
  const propose = createProposal({
    ...sharedOptions,
    async done() {
      page.opener.emit('getChangeCardTradeMsg', { type: 'update' })
      // The page below is the chat, unless a card or an album opened the editor.
      if (!isFromCard || openPages().at(-2)?.route === 'pages/message/chat/index') await page.back()
      else await openChat(page, account.value, undefined, 'replace')
    },
    // The request may have failed because the plan changed meanwhile. The original is compared,
    // not the draft, whose edits would look like a change by the other side. A new plan has
    // nothing to compare.
    failed: () => originalPlan.value?.negociationId && void leaveIfChanged(originalPlan.value),
  })
  const agree = createAgreement({
    ...sharedOptions,
    async done(orderNo, agreed) {
      page.opener.emit('getChangeCardTradeMsg', { type: 'update' })
      // Payment is led to from here only when this page is no longer on top and the plan has an
      // amount. Otherwise an order opens in place of the editor, and without an order number the
      // page just closes.
      if (!page.onTop.value && orderNo && hasAmount(agreed)) await leadToPayment(page, orderNo)
      else if (orderNo) await page.replace('/pages/order/creatOrder/index', { orderNo })
      else await page.back()
    },
    // The chat shows the current plan.
    changed() {
      page.opener.emit('getChangeCardTradeMsg', { type: 'update' })
      return page.back()
    },
  })

  /** Proposes the draft, unless the other side has changed a card since the user saw it. */
  const proposeSeen = createSingleFlight(async (proposed: Draft) => {
    const { plan, other } = proposed
    const now = await readCards(other)
    // The draft may have been edited during the request. Each edit creates a new object, so this
    // result would belong to an outdated draft.
    if (!now || page.isClosed || draft.value !== proposed) return
    if (areUnchanged(other, now)) return propose(planBody(plan, me, peer.value))
    // The fresh cards become the ones seen, so the next submit compares against them and can go
    // through.
    draft.value = { ...proposed, other: now }
    shown.value = 'other'
    holdTaps()
    toast('对方修改了卡片，请核对后再提交', { duration: 3000 })
  })

  /** True for an unedited proposal that waits for an answer. */
  const isOpen = () => ['waiting', 'agreeable'].includes(state.value) && !proposeSeen.busy && !agree.busy
  // The other side may answer, change or withdraw the proposal meanwhile.
  useAutoRefresh(async () => !draft.value || !isOpen() || leaveIfChanged(draft.value.plan, isOpen), { pollWhile: isOpen })

  // The order matters: faulty input stops first, then an untouched proposal is accepted, and only
  // a new plan has to pass the terms and risk steps. What remains is proposed, including a
  // proposal that must be made anew.
  function submit() {
    if (!draft.value || !isReady.value) return
    const { plan } = draft.value
    if (!hasValidAmounts(plan)) return void (toast(amountFault), (terms.open = true))
    if (hasPay.value && !payOf(plan, me, payer.value)) return void toast('请输入补差额金额')
    if (state.value === 'agreeable' && !mustBeProposedAnew(plan, me)) return void agree(plan)
    if (state.value === 'new') {
      // The first tap on a new plan only opens the terms; the next one goes on.
      if (!terms.seen) return void (terms.open = terms.seen = true)
      // Asked when there is no deposit and neither side is verified.
      if (!plan.buyerMargin && !risk.accepted && !isVerified()) return void (risk.asked = true)
    }
    void proposeSeen(draft.value)
  }

  function chooseCards() {
    users.setShowView('showTradeGuideView', false)
    const { value } = draft
    if (!value) return
    if (!isEditable.value) return toast('对方确认中...')
    // Fixed now, since the shown side may switch before the selection returns.
    const side = shown.value
    // `ids` carries whole cards as JSON, not just their ids. The draft is read again here to keep
    // edits made in the meantime.
    const getSelectCardIds = ({ ids }: { ids: string }) =>
      draft.value && change(withCards(draft.value, me, side, readJson(ids, asListOf(asTrusted<NegociationCard>)) ?? []))
    const query = {
      userId: side === 'own' ? me : peer.value,
      selectIds: cardIdsOf(value.plan, me, side),
      isEdit: side === 'own' ? 0 : 1,
      sellType: value.plan.sellType,
    } as const
    void page.open('/pages/message/cardSelect', query, { events: { getSelectCardIds: (chosen) => void getSelectCardIds(chosen) } })
  }

  return reactive({
    me,
    draft,
    account,
    shown,
    terms,
    risk,
    untradableIds,
    state,
    isEditable,
    isReady,
    busy: computed(() => proposeSeen.busy || agree.busy),
    text: computed(() => (state.value === 'new' && !terms.seen ? '确认方案' : draftStates[state.value].text)),
    margin: computed({
      get: () => (draft.value ? marginOf(draft.value.plan, me, 'own') : 0),
      // Sets the deposit of both sides, so `otherMargin` follows.
      set: (amount) => void changePlan((plan) => withMargin(plan, amount)),
    }),
    otherMargin: computed(() => (draft.value ? marginOf(draft.value.plan, me, 'other') : 0)),
    hasPay: computed({
      get: () => hasPay.value,
      set(isOn) {
        // Kept apart from the amount, since 0 can also mean that nothing has been entered yet;
        // `submit` rejects that case. Switching either way clears both payments.
        hasPay.value = isOn
        changePlan((plan) => withPay(plan, me, payer.value, 0))
      },
    }),
    payer: computed({
      get: () => payer.value,
      set(side) {
        // Choosing the same side again must not erase the amount entered.
        if (side === payer.value) return
        payer.value = side
        changePlan((plan) => withPay(plan, me, side, 0))
      },
    }),
    pay: computed({
      get: () => (draft.value ? payOf(draft.value.plan, me, payer.value) : 0),
      set: (amount) => void changePlan((plan) => withPay(plan, me, payer.value, amount)),
    }),
    delivery: computed({
      get: () => draft.value?.plan.diliveryType,
      set: (diliveryType) => diliveryType !== undefined && void changePlan((plan) => ({ ...plan, diliveryType })),
    }),
    toggleTerms() {
      terms.open = !terms.open
      terms.seen = true
    },
    acceptRisk() {
      // Has to be recorded before `submit`, which would otherwise ask again.
      Object.assign(risk, { asked: false, accepted: true })
      submit()
    },
    submit,
    chooseCards,
  })
}
