import { computed } from 'vue'
import { chooseAction, confirm, toast } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { areAliPayAccountsKnown, loadAliPayAccounts } from '@/services/payoutAccounts'
import { loadSignedInUser } from '@/services/signIn'
import { useUserStore } from '@/store/user'
import { canUseAliPay, isEnough, lowestText, payoutNames, WithdrawType } from './payout'
import { usePayoutAccounts } from './usePayoutAccounts'

interface Withdrawal {
  /** The balance in fen; undefined while unknown. */
  balance: number | undefined
  /** The amount available for withdrawal, in fen. */
  withdrawable: number | undefined
  /** Skips the check of the minimum. */
  skipsMinimum?: boolean
}

/** The user's accounts for withdrawals. */
export function usePayout(page: Moves) {
  const user = useUserStore()
  usePayoutAccounts()
  const card = computed(() => (user.userConfig.accountNo ? user.userConfig : undefined))
  const hasAliPay = computed(() => user.aliPayAccounts.length > 0)
  const isAliPayAllowed = computed(() => canUseAliPay(user.userConfig.userId ?? 0, user))

  async function chooseWay(balance: number | undefined): Promise<WithdrawType | undefined> {
    if (!isAliPayAllowed.value) return WithdrawType.bank
    const offersCard = card.value || (user.withdrawEnableBank && balance !== 0)
    const ways = offersCard ? ['提现到支付宝 (推荐)', '提现到银行卡'] : ['提现到支付宝 (推荐)']
    return [WithdrawType.aliPay, WithdrawType.bank][await chooseAction(ways, { title: '选择提现方式' })]
  }

  const hasAccount = (way: WithdrawType) => (way === WithdrawType.bank ? Boolean(card.value) : hasAliPay.value)
  const readAccounts = async (way: WithdrawType) => (way === WithdrawType.bank ? (await loadSignedInUser()) === 200 : loadAliPayAccounts())

  /** Lets the user choose an account, and checks account and amount. Returns undefined when the withdrawal can't start. */
  async function startWithdrawal({ balance, withdrawable, skipsMinimum = false }: Withdrawal): Promise<WithdrawType | undefined> {
    const way = await chooseWay(balance)
    if (way === undefined) return undefined
    // The accounts may not be loaded yet, or one was bound on another phone.
    if (!hasAccount(way) && !(await readAccounts(way))) {
      toast('网络异常，请重试')
      return undefined
    }
    if (!hasAccount(way)) {
      if (await confirm({ content: `提现需绑定${payoutNames[way]}， 是否立即绑定？` }))
        void page.open('/pages/my/wallet/enableWallet/index', { withdrawType: way })
      return undefined
    }
    if (!skipsMinimum && withdrawable === undefined) toast('暂时无法读取余额，请重试')
    else if (!skipsMinimum && !isEnough(withdrawable ?? 0)) toast(lowestText)
    else return way
    return undefined
  }

  return {
    startWithdrawal,
    get card() {
      return card.value
    },
    /** The label of the Alipay button. */
    get aliPayLabel() {
      if (hasAliPay.value) return '修改支付宝'
      return areAliPayAccountsKnown() ? '绑定支付宝' : '支付宝账户'
    },
    get isAliPayAllowed() {
      return isAliPayAllowed.value
    },
    get hasAny() {
      return Boolean(card.value) || hasAliPay.value
    },
    /** Whether to offer binding a bank card: none is bound, and there is a balance to withdraw. */
    offersCard: (balance: number | undefined) => user.withdrawEnableBank && !card.value && (balance ?? 0) > 0,
  }
}
