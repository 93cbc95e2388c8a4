import { reactive } from 'vue'
import { toast } from '@/platform/dialogs'
import { isRateLimited, isUnanswered } from '@/serve/operation'
import { walletApi, type BankAccountRequest, type BankCardInfo } from '@/serve/wallet'
import { createMoneyAction } from '@/services/outcome'
import { loadSignedInUser } from '@/services/signIn'
import { useUserStore } from '@/store/user'

/** Shortest valid card number. */
const minLength = 16

/** Sent for a card whose bank is unknown. */
const noBank: BankCardInfo = { bankCardType: '', bankName: '', bankCode: '' }

/**
 * Finds the bank of a card number. Results are cached by number, because the user can go on typing. Returns undefined when the
 * request failed.
 */
function createBankLookup() {
  const asked = new Map<string, Promise<BankCardInfo | undefined>>()

  async function ask(bankCardNo: string) {
    const reply = await walletApi.getcardbin({ bankCardNo })
    if (reply?.resultCode === 200 && reply.data) return reply.data
    // Not cached, so that the next call tries again.
    asked.delete(bankCardNo)
    return isUnanswered(reply) || isRateLimited(reply) ? undefined : noBank
  }

  return async (cardNo: string): Promise<BankCardInfo | undefined> => {
    if (cardNo.length < minLength) return noBank
    const known = asked.get(cardNo) ?? ask(cardNo)
    asked.set(cardNo, known)
    return known
  }
}

/** Binds a bank card, replacing the previous one. `done` opens the next page; until it has finished, no other request is sent. */
export function useBankAccount(done: () => Promise<unknown>) {
  const form = reactive({ cardNo: '', holder: '', smsCode: '' })
  const findBank = createBankLookup()

  /**
   * The card number bound before. The backend doesn't return the holder's name: when only the name changes, finding the same number
   * doesn't prove success.
   */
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
    earlierDone: () => {},
  })

  return {
    form,
    /** Starts finding the bank before the user submits the form. */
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
