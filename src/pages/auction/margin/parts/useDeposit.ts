import { computed, ref } from 'vue'
import { isBillUnchanged, type Bill } from '@/components/payment/bill'
import { auctionApi, type AuctionDetail } from '@/serve/auction'
import { dataOf, type LoadOptions } from '@/serve/operation'
import { createMoneyAction } from '@/services/outcome'
import { toFen } from '@/utils/money'
import { createSingleFlight } from '@/utils/timing'

/** `unread`: the deposit or the balance could not be loaded. `unknown`: a payment was sent without a response. `over`: the auction has ended. */
type DepositState = 'reading' | 'unread' | 'topUp' | 'pay' | 'unknown' | 'over'

export const depositLabels: Record<DepositState, string> = {
  reading: '正在读取余额...',
  unread: '重新读取余额',
  topUp: '去充值',
  pay: '支付保证金',
  unknown: '查询支付结果',
  over: '竞价已结束',
}

const billOf = ({ minMargin }: Pick<AuctionDetail, 'minMargin'>): Bill | undefined =>
  minMargin === undefined ? undefined : { due: toFen(minMargin), fromBalance: 0 }

/** The deposit for one auction, paid from the user's balance for deposits. `paid` is called once. */
export function useDeposit(auction: Pick<AuctionDetail, 'auctionItemId' | 'minMargin'>, paid: () => unknown, isOver = () => false) {
  const { auctionItemId } = auction
  /** The deposit to pay. */
  const bill = ref(billOf(auction))
  /** In fen. */
  const balance = ref<number>()
  const isReading = ref(true)

  const loadAuction = async (loadOptions?: LoadOptions) =>
    dataOf(await auctionApi.getAuctionDetail({ auctionId: auctionItemId }, loadOptions))

  /** Loads the balance, which may have been topped up. Returns false when the balance or the deposit is still unknown. */
  async function read(loadOptions?: LoadOptions): Promise<boolean> {
    isReading.value = true
    const [reply, now] = await Promise.all([
      auctionApi.getMarginBalance(undefined, loadOptions),
      bill.value ? undefined : loadAuction(loadOptions),
    ])
    const known = dataOf(reply)
    balance.value = known && (known.marginBalance ?? 0)
    if (now) bill.value = billOf(now)
    isReading.value = false
    return known !== undefined && bill.value !== undefined
  }

  const send = createMoneyAction({
    name: '支付',
    send: () => auctionApi.payMargin({ auctionItemId }),
    /** The auction's record says whether its deposit is still due. */
    async hasHappened() {
      const now = await loadAuction()
      return now && !now.isNeedPayMargin
    },
    done: paid,
    failed: () => read(),
  })

  const pay = createSingleFlight(async () => {
    const shownBill = bill.value
    const now = send.unknown ? undefined : await loadAuction()
    // The deposit was paid on the account's other phone.
    if (now && !now.isNeedPayMargin) return void (await paid())
    if (now) bill.value = billOf(now)
    if (send.unknown || (shownBill && isBillUnchanged(shownBill, now && bill.value))) await send()
  })

  const state = computed<DepositState>(() => {
    if (send.unknown) return 'unknown'
    if (isOver()) return 'over'
    if (balance.value === undefined || !bill.value) return isReading.value ? 'reading' : 'unread'
    return balance.value >= bill.value.due ? 'pay' : 'topUp'
  })

  return {
    bill,
    balance,
    state,
    read,
    pay,
  }
}
