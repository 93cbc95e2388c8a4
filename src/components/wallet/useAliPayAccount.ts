/*
 * Turns an account and an SMS code into one request that binds or unbinds, told apart by `isDel`.
 * The money action gets the callbacks to send it and to look up its outcome in the account list of
 * the user store, which is reloaded first.
 */
import { walletApi, type AliPayAccount, type AliPayAccountRequest } from '@/serve/wallet'
import { createMoneyAction } from '@/services/outcome'
import { loadAliPayAccounts } from '@/services/payoutAccounts'
import { useUserStore } from '@/store/user'
import { maskPrivacy } from '@/utils/text'

const names = { bind: '绑定', unbind: '解绑' }

/** Binds or removes an Alipay account. Calls `done` after the accounts have been reloaded. */
export function useAliPayAccount(action: keyof typeof names, done: () => unknown) {
  const change = createMoneyAction({
    name: names[action],
    detail: ({ aliPayLogonId }) => String(maskPrivacy(aliPayLogonId, 2)),
    content: ({ aliPayLogonId, realName }) => [aliPayLogonId, realName],
    send: (request: AliPayAccountRequest) => walletApi.setAccountAliPayInfo(request),
    // Undefined means that the list couldn't be loaded, so the outcome stays unknown. Binding
    // needs both id and name to match, since the id may already be listed under an old name;
    // unbinding only needs the id to be gone.
    async hasHappened({ aliPayLogonId, realName, isDel }) {
      if (!(await loadAliPayAccounts())) return undefined
      const account = useUserStore().aliPayAccounts.find((one) => one.aliPayLogonId === aliPayLogonId)
      return isDel ? !account : account?.name === realName
    },
    async done() {
      await loadAliPayAccounts()
      await done()
    },
    earlierDone: () => loadAliPayAccounts(),
  })
  return ({ aliPayLogonId, name: realName }: AliPayAccount, smsCode: string) =>
    change({ smsCode, aliPayLogonId, realName, isDel: action === 'unbind' })
}
