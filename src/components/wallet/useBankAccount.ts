import { reactive } from 'vue'
import { walletApi, type BankAccountRequest, type BankCardInfo } from '@/serve/wallet'
import { createMoneyAction } from '@/services/outcome'
import { loadSignedInUser } from '@/services/signIn'
import { useUserStore } from '@/store/user'
import { openCaptcha } from '@/utils/captcha'

/** Numbers of bank cards have as many digits. */
const shortest = 16

/** What was found belongs to the number for which it was asked, whatever has been typed since. */
function createBankLookup() {
  const asked = new Map<string, Promise<BankCardInfo | undefined>>()

  async function ask(bankCardNo: string) {
    const reply = await walletApi.getcardbin({ bankCardNo })
    if (reply?.resultCode === 429) openCaptcha()
    if (reply?.resultCode === 200 && reply.data) return reply.data
    // The next attempt may do better.
    asked.delete(bankCardNo)
    return undefined
  }

  return async (cardNo: string): Promise<BankCardInfo | undefined> => {
    if (cardNo.length < shortest) return undefined
    const known = asked.get(cardNo) ?? ask(cardNo)
    asked.set(cardNo, known)
    return known
  }
}

/** Binds a bank card, in place of the earlier one. `done` leads on; until it has, nothing else is sent. */
export function useBankAccount(done: () => Promise<unknown>) {
  const form = reactive({ cardNo: '', holder: '', smsCode: '' })
  const findBank = createBankLookup()

  const bind = createMoneyAction({
    name: '绑定',
    send: (request: BankAccountRequest) => walletApi.setAccountBankInfo(request),
    async hasHappened({ receiverAccountNo }) {
      const code = await loadSignedInUser()
      return code === 200 ? useUserStore().userConfig.accountNo === receiverAccountNo : undefined
    },
    async done() {
      await loadSignedInUser()
      await done()
    },
    undone: (reply) => reply?.resultCode === 429 && openCaptcha(),
  })

  return {
    form,
    /** As soon as the number stands. */
    lookUp: () => void findBank(form.cardNo),
    async submit() {
      const { cardNo, holder, smsCode } = form
      const bank = await findBank(cardNo)
      await bind({
        smsCode,
        receiverAccountName: holder,
        receiverAccountNo: cardNo,
        receiverBankCode: bank?.bankCode ?? '',
        bankAccountType: bank?.bankCardType ?? '',
        receiverBankName: bank?.bankName ?? '',
      })
    },
  }
}
