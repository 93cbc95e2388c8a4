import type { LoadOptions } from '@/serve/operation'
import { pageOptions } from '@/serve/request'
import { ref, watch } from 'vue'
import { useFollowing } from '@/components/page/useFollowing'
import { toast } from '@/platform/dialogs'
import { holdTaps } from '@/platform/taps'
import { createMoneyAction } from '@/services/outcome'
import { useUserStore } from '@/store/user'
import { toFen } from '@/utils/money'
import { createSingleFlight } from '@/utils/timing'
import { shownYuan } from './amounts'
import { WithdrawType } from './payout'
import { usePayoutAccounts } from './usePayoutAccounts'
import { isNewWithdrawal, readWithdrawable, readWithdrawals, sendWithdrawal, type Pot } from './withdrawal'

interface Withdrawal {
  /** Fen. */
  amount: number
  isAliPay: boolean
  /** Those of before, to tell the new one by when its answer gets lost. */
  known: string[]
}

/** `done` leads on; until it has, nothing else is sent. */
export function useWithdrawal(pot: Pot, withdrawType: WithdrawType, done: () => Promise<unknown>) {
  /** In fen; nothing while nobody knows. */
  const available = ref<number>()
  const yuan = ref('')
  const smsCode = ref('')

  const load = createSingleFlight(async (loadOptions: LoadOptions) => {
    const now = await readWithdrawable(pot, loadOptions)
    available.value = now ?? available.value
    return now !== undefined
  })
  void useFollowing(async (loadOptions) => (await load(loadOptions)) ?? true)()

  const user = useUserStore()
  const readAccounts = usePayoutAccounts()
  const recipient = () => (withdrawType === WithdrawType.aliPay ? JSON.stringify(user.aliPayAccounts[0]) : user.userConfig.accountNo)
  watch(recipient, holdTaps)

  const withdraw = createMoneyAction<Withdrawal>({
    name: '提现',
    detail: ({ amount }) => `￥${shownYuan(amount)}`,
    content: ({ amount, isAliPay }) => [amount, isAliPay],
    keptAs: `withdrawal-${pot}`,
    send: ({ amount, isAliPay }) => sendWithdrawal[pot]({ amount, smsCode: smsCode.value, ...(isAliPay && { isAliPay }) }),
    async hasHappened({ amount, known }) {
      const now = await readWithdrawals(pot)
      return now && isNewWithdrawal(new Set(known), now, amount)
    },
    async done() {
      // The form still stands when the user comes back: one more tap must not take out the same again.
      smsCode.value = ''
      toast('申请提现成功', { duration: 1500 })
      await done()
    },
    doneBefore: () => load(pageOptions),
    // The account's other phone may have taken it out.
    undone: () => load(pageOptions),
  })

  async function submit() {
    const shown = recipient()
    // While an earlier one is unknown, only that is asked about.
    const [known, isRead] = withdraw.unknown ? [[], true] : await Promise.all([readWithdrawals(pot), readAccounts()])
    if (!known || !isRead) return toast('网络异常，请重试')
    if (recipient() !== shown) return toast('收款账户有变化，请核对后再提交', { duration: 3000 })
    await withdraw({ amount: toFen(yuan.value), isAliPay: withdrawType === WithdrawType.aliPay, known: [...known] })
  }

  return { available, yuan, smsCode, load, submit }
}
