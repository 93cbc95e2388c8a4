import { useRecord } from '@/components/page/useRecord'
import { toast } from '@/platform/dialogs'
import { orderApi } from '@/serve/order'
import { centsToYuan, formatThousands } from '@/utils/money'

/** The wallet's balance. Refreshed whenever the page is shown: it can change elsewhere. */
export function useBalance() {
  const wallet = useRecord({ load: (loadOptions) => orderApi.getBalance(undefined, loadOptions) })
  return {
    /** In fen; undefined while unknown. Never treat unknown as 0. */
    get fen() {
      return wallet.data && !wallet.outdated ? (wallet.data.availableBalance ?? 0) : undefined
    },
    get isLoading() {
      return wallet.state === 'first'
    },
    /** Returns true when the balance is up to date. Shows a message otherwise. */
    async refresh(): Promise<boolean> {
      const isKnown = await wallet.refresh()
      if (!isKnown) toast('余额读取失败，请重试')
      return isKnown
    },
    /** Reloads the balance and returns true when it covers `due`, in fen. Shows a message otherwise. */
    async covers(due: number): Promise<boolean> {
      if (!(await this.refresh())) return false
      const isEnough = (this.fen ?? 0) >= due
      if (!isEnough) toast('余额不足')
      return isEnough
    },
  }
}

export type Balance = ReturnType<typeof useBalance>

/** The text beside the wallet's name. `due`: the amount to pay, in fen. */
export function describeBalance({ fen, isLoading }: Pick<Balance, 'fen' | 'isLoading'>, due = 0): string {
  if (fen === undefined) return isLoading ? '正在读取' : '点按重新读取'
  return fen >= due ? formatThousands(centsToYuan(fen)) : '余额不足'
}
