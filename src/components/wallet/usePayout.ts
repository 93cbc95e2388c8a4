import { computed } from 'vue'
import { chooseAction, confirm, toast } from '@/platform/dialogs'
import type { Moves } from '@/platform/pages'
import { areAliPayAccountsKnown, loadAliPayAccounts } from '@/services/payoutAccounts'
import { loadSignedInUser } from '@/services/signIn'
import { useUserStore } from '@/store/user'
import { canUseAliPay, isEnough, lowestText, payoutNames, WithdrawType } from './payout'
import { usePayoutAccounts } from './usePayoutAccounts'

interface Withdrawal {
  /** In the wallet or deposit, in fen; nothing while nobody knows it. */
  balance: number | undefined
  /** What of it can be taken out. */
  withdrawable: number | undefined
  /** Any amount will do. */
  any?: boolean
}

/** The accounts that the user's money can be paid out to. */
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

  /** Asks where the money shall go, and whether it can. Nothing when it goes nowhere yet. */
  async function startWithdrawal({ balance, withdrawable, any = false }: Withdrawal): Promise<WithdrawType | undefined> {
    const way = await chooseWay(balance)
    if (way === undefined) return undefined
    // Nobody may have told yet, or it was bound on another phone.
    if (!hasAccount(way) && !(await readAccounts(way))) {
      toast('网络异常，请重试')
      return undefined
    }
    if (!hasAccount(way)) {
      if (await confirm({ content: `提现需绑定${payoutNames[way]}， 是否立即绑定？` }))
        void page.open('/pages/my/wallet/enableWallet/index', { withdrawType: way })
      return undefined
    }
    if (!any && withdrawable === undefined) toast('暂时无法读取余额，请重试')
    else if (!any && !isEnough(withdrawable ?? 0)) toast(lowestText)
    else return way
    return undefined
  }

  return {
    startWithdrawal,
    get card() {
      return card.value
    },
    /** What can be done about it. */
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
    /** A card can be bound, and there is something to take out. */
    offersCard: (balance: number | undefined) => user.withdrawEnableBank && !card.value && (balance ?? 0) > 0,
  }
}
