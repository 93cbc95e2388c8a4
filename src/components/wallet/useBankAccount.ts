import { reactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { isLimited, isUnanswered } from '@/serve/operation'
import { walletApi, type BankAccountRequest, type BankCardInfo } from '@/serve/wallet'
import { createMoneyAction } from '@/services/outcome'
import { loadSignedInUser } from '@/services/signIn'
import { useUserStore } from '@/store/user'

/** Numbers of bank cards have as many digits. */
const shortest = 16

/** Of a card that no bank is known for. */
const noBank: BankCardInfo = { bankCardType: '', bankName: '', bankCode: '' }

/** What was found belongs to the number for which it was asked, whatever has been typed since. Nothing while nobody answers. */
function createBankLookup() {
  const asked = new Map<string, Promise<BankCardInfo | undefined>>()

  async function ask(bankCardNo: string) {
    const reply = await walletApi.getcardbin({ bankCardNo })
    if (reply?.resultCode === 200 && reply.data) return reply.data
    // The next attempt may do better.
    asked.delete(bankCardNo)
    return isUnanswered(reply) || isLimited(reply) ? undefined : noBank
  }

  return async (cardNo: string): Promise<BankCardInfo | undefined> => {
    if (cardNo.length < shortest) return noBank
    const known = asked.get(cardNo) ?? ask(cardNo)
    asked.set(cardNo, known)
    return known
  }
}

/** Binds a bank card, in place of the earlier one. `done` leads on; until it has, nothing else is sent. */
export function useBankAccount(done: () => Promise<unknown>) {
  const form = reactive({ cardNo: '', holder: '', smsCode: '' })
  const findBank = createBankLookup()

  /** The number of before: the account doesn't tell whose name it was bound with, so that the same number proves nothing. */
  let before: string | undefined

  const bind = createMoneyAction({
    name: '绑定',
    detail: ({ receiverBankName, receiverAccountNo }) => `${receiverBankName || '银行卡'} (${receiverAccountNo.slice(-4)})`,
    content: ({ receiverAccountNo, receiverAccountName }) => [receiverAccountNo, receiverAccountName],
    send: (request: BankAccountRequest) => walletApi.setAccountBankInfo(request),
    async hasHappened({ receiverAccountNo }) {
      const code = await loadSignedInUser()
      return code === 200 ? receiverAccountNo !== before && useUserStore().userConfig.accountNo === receiverAccountNo : undefined
    },
    async done() {
      await loadSignedInUser()
      await done()
    },
    doneBefore: () => {},
  })

  return {
    form,
    /** As soon as the number stands. */
    lookUp: () => void findBank(form.cardNo),
    async submit() {
      const { cardNo, holder, smsCode } = form
      const bank = await findBank(cardNo)
      if (!bank) return toast('暂时无法识别银行卡，请重试')
      if (!bind.unknown) before = useUserStore().userConfig.accountNo
      await bind({
        smsCode,
        receiverAccountName: holder,
        receiverAccountNo: cardNo,
        receiverBankCode: bank.bankCode,
        bankAccountType: bank.bankCardType,
        receiverBankName: bank.bankName,
      })
    },
  }
}
