import { walletApi, type AliPayAccount, type AliPayAccountRequest } from '@/serve/wallet'
import { createMoneyAction } from '@/services/outcome'
import { loadAliPayAccounts } from '@/services/payoutAccounts'
import { useUserStore } from '@/store/user'

/** Binds an Alipay account, or takes one away. `done` follows once the list tells of it. */
export function useAliPayAccount(name: '绑定' | '解绑', done: () => unknown) {
  const change = createMoneyAction({
    name,
    send: (request: AliPayAccountRequest) => walletApi.setAccountAliPayInfo(request),
    async hasHappened({ aliPayLogonId, isDel }) {
      if (!(await loadAliPayAccounts())) return undefined
      return useUserStore().aliPayAccounts.some((account) => account.aliPayLogonId === aliPayLogonId) !== isDel
    },
    async done() {
      await loadAliPayAccounts()
      await done()
    },
  })
  return ({ aliPayLogonId, name: realName }: AliPayAccount, smsCode: string) => change({ smsCode, aliPayLogonId, realName, isDel: name === '解绑' })
}
