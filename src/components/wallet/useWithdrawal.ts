import type { LoadOptions } from '@/serve/operation'
import { pageOptions } from '@/serve/request'
import { ref, watch } from 'vue'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { toast } from '@/platform/dialogs'
import { holdTaps } from '@/platform/taps'
import { createMoneyAction } from '@/services/outcome'
import { useUserStore } from '@/store/user'
import { toFen } from '@/utils/money'
import { createSingleFlight } from '@/utils/timing'
import { shownYuan } from './amounts'
import { WithdrawType } from './payout'
import { usePayoutAccounts } from './usePayoutAccounts'
import { isNewWithdrawal, readWithdrawable, readWithdrawals, sendWithdrawal, type AccountType } from './withdrawal'

interface Withdrawal {
  /** In fen. */
  amount: number
  isAliPay: boolean
  /** Keys of earlier withdrawals, to recognise the new one after a lost response. */
  known: string[]
}

/** Sends withdrawals. `done` opens the next page; until it has finished, no other request is sent. */
export function useWithdrawal(accountType: AccountType, withdrawType: WithdrawType, done: () => Promise<unknown>) {
  /** In fen; undefined while unknown. */
  const available = ref<number>()
  const yuan = ref('')
  const smsCode = ref('')

  const load = createSingleFlight(async (loadOptions: LoadOptions) => {
    const now = await readWithdrawable(accountType, loadOptions)
    available.value = now ?? available.value
    return now !== undefined
  })
  void useAutoRefresh(async (loadOptions) => (await load(loadOptions)) ?? true)()

  const user = useUserStore()
  const readAccounts = usePayoutAccounts()
  const recipient = () => (withdrawType === WithdrawType.aliPay ? JSON.stringify(user.aliPayAccounts[0]) : user.userConfig.accountNo)
  watch(recipient, holdTaps)

  const withdraw = createMoneyAction<Withdrawal>({
    name: '提现',
    detail: ({ amount }) => `￥${shownYuan(amount)}`,
    content: ({ amount, isAliPay }) => [amount, isAliPay],
    storageName: `withdrawal-${accountType}`,
    send: ({ amount, isAliPay }) => sendWithdrawal[accountType]({ amount, smsCode: smsCode.value, ...(isAliPay && { isAliPay }) }),
    async hasHappened({ amount, known }) {
      const now = await readWithdrawals(accountType)
      return now && isNewWithdrawal(new Set(known), now, amount)
    },
    async done() {
      // The user can return to this form: without the code, another tap can't repeat the withdrawal.
      smsCode.value = ''
      toast('申请提现成功', { duration: 1500 })
      await done()
    },
    earlierDone: () => load(pageOptions),
    // The account's other phone may have withdrawn money.
    failed: () => load(pageOptions),
  })

  async function submit() {
    const shown = recipient()
    // While the result of the last withdrawal is unknown, `withdraw` only checks that one.
    const [known, isRead] = withdraw.unknown ? [[], true] : await Promise.all([readWithdrawals(accountType), readAccounts()])
    if (!known || !isRead) return toast('网络异常，请重试')
    if (recipient() !== shown) return toast('收款账户有变化，请核对后再提交', { duration: 3000 })
    await withdraw({ amount: toFen(yuan.value), isAliPay: withdrawType === WithdrawType.aliPay, known: [...known] })
  }

  return { available, yuan, smsCode, load, submit }
}
