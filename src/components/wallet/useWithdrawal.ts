import { ref } from 'vue'
import { toast } from '@/platform/dialogs'
import type { WithdrawRequest } from '@/serve/wallet'
import { createMoneyAction } from '@/services/outcome'
import type { WithdrawType } from './payout'
import { fenOf, isNewWithdrawal, readWithdrawable, readWithdrawals, sendWithdrawal, type Pot } from './withdrawal'

/** `done` leads on; until it has, nothing else is sent. */
export function useWithdrawal(pot: Pot, withdrawType: WithdrawType, done: () => Promise<unknown>) {
  /** In fen; nothing while nobody knows. */
  const available = ref<number>()
  const yuan = ref('')
  const smsCode = ref('')
  /** Those of before, to tell the new one by when its answer gets lost. */
  let known = new Set<string>()

  const withdraw = createMoneyAction({
    name: '提现',
    send: (request: WithdrawRequest) => sendWithdrawal[pot](request),
    async hasHappened({ amount }) {
      const now = await readWithdrawals(pot)
      return now && isNewWithdrawal(known, now, amount)
    },
    async done() {
      toast('申请提现成功', { duration: 1500 })
      await done()
    },
  })

  async function load() {
    available.value = (await readWithdrawable(pot)) ?? available.value
  }

  async function submit() {
    if (!withdraw.unknown) {
      const before = await readWithdrawals(pot)
      if (!before) return toast('网络异常，请重试')
      known = before
    }
    await withdraw({ amount: fenOf(yuan.value), smsCode: smsCode.value, ...(withdrawType === 1 && { isAliPay: true }) })
  }

  return { available, yuan, smsCode, load, submit }
}
