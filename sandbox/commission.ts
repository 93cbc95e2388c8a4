import type { AgentInvoice } from '@/serve/user'
import { broker } from './accounts'
import { state, timeText, now } from './answer'

// The brokers' commission, locked until the platform has approved an invoice. Amounts in fen.

/** Part of a broker's balance that can be spent, but not withdrawn. */
export const notWithdrawable = 60_000

export const lockedCommission = state(() => new Map([[broker, 86_000]]))

const ago = (days: number) => timeText(now() - days * 86_400_000)

/** Newest first. */
export const invoices = state(
  () =>
    new Map<number, AgentInvoice[]>([
      [
        broker,
        [
          {
            id: 2,
            status: 2,
            invoiceAmount: 32_000,
            createdAt: ago(6),
            auditAt: ago(5),
            rejectReason: '发票抬头与入驻主体不一致，请重新开具后上传',
            invoiceFileUrl: '',
          },
          { id: 1, status: 1, invoiceAmount: 128_000, createdAt: ago(40), auditAt: ago(39), invoiceFileUrl: '' },
        ],
      ],
    ]),
)
