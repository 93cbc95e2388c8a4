import { useRecord } from '@/components/page/useRecord'
import { toast } from '@/platform/dialogs'
import { orderApi } from '@/serve/order'
import { centsToYuan, formatThousands } from '@/utils/money'

/** What the wallet holds, read again whenever its page shows: it may have been topped up, or spent from another phone. */
export function useBalance() {
  const wallet = useRecord({ load: (loadOptions) => orderApi.getBalance(undefined, loadOptions) })
  return {
    /** Fen; nothing while nobody knows it: that is no 0. */
    get fen() {
      return wallet.data && !wallet.outdated ? (wallet.data.availableBalance ?? 0) : undefined
    },
    get isReading() {
      return wallet.state === 'first'
    },
    /** True once it is known as it is now; if not, the user has been told. */
    async refresh(): Promise<boolean> {
      const isKnown = await wallet.refresh()
      if (!isKnown) toast('余额读取失败，请重试')
      return isKnown
    },
    /** True when it holds as much by now, in fen; if not, the user has been told. */
    async covers(due: number): Promise<boolean> {
      if (!(await this.refresh())) return false
      const isEnough = (this.fen ?? 0) >= due
      if (!isEnough) toast('余额不足')
      return isEnough
    },
  }
}

export type Balance = ReturnType<typeof useBalance>

/** Said beside its name. `due`: fen that it would have to cover. */
export function describeBalance({ fen, isReading }: Pick<Balance, 'fen' | 'isReading'>, due = 0): string {
  if (fen === undefined) return isReading ? '正在读取' : '点按重新读取'
  return fen >= due ? formatThousands(centsToYuan(fen)) : '余额不足'
}
