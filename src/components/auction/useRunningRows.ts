import type { PagedRows } from '@/components/list/usePagedList'
import { useLookingAgain } from '@/components/page/useLookingAgain'
import type { Reply } from '@/serve/operation'
import { refreshAuctionBadge } from '@/services/badges'
import { measuredNow } from '@/utils/clock'
import { askQuietly } from '@/utils/request'
import type { ListedAuction } from './listedAuction'

const size = 10

interface Options<Data> {
  list: Pick<PagedRows<ListedAuction>, 'rows' | 'update'> & { renew(): Promise<boolean> }
  /** As the list asks for its pages. */
  load(page: number, size: number, since: number): Reply<Data>
  rows(data: Data): readonly ListedAuction[] | null | undefined
  /** The list is seen, and its auctions run. */
  when(): boolean
}

/** Whoever follows several auctions at once looks at them in a list: the next ones to end stay current there, leave when they have ended, and others join them. */
export function useRunningRows<Data>({ list, load, rows, when }: Options<Data>) {
  useLookingAgain(
    () => when() && list.rows.length > 0,
    async () => {
      const reply = await askQuietly(() => load(1, size, measuredNow()))
      // A refusal is told once, not every time.
      if (reply?.resultCode !== 200) return reply === undefined
      const fresh = new Map((reply.data && rows(reply.data))?.map((row) => [row.auctionItemId, row]))
      for (const [id, row] of fresh) list.update(id, row)
      const shown = new Set(list.rows.map(({ auctionItemId }) => auctionItemId))
      const isSame = [...fresh.keys()].every((id) => shown.has(id)) && list.rows.slice(0, size).every(({ auctionItemId }) => fresh.has(auctionItemId))
      if (isSame) return true
      void refreshAuctionBadge()
      return list.renew()
    },
  )
}
