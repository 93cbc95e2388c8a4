/*
 * Turns a user's locked commission into wallet money by way of invoices. A submitted invoice waits
 * with status 0 until the review action settles it, and only an approval moves its amount from the
 * locked commission to the wallet.
 */
import { userApi } from '@/serve/user'
import { requireUser } from '../accounts'
import { act, answer, cutPage, fail, nextId, now, succeed, timeText } from '../answer'
import { invoices, lockedCommission } from '../commission'
import { changeBalance } from '../money'

// Invoices from brokers for their commission.

const invoicesOf = (userId: number) => invoices.get(userId) ?? []

answer(userApi.agentInvoiceList, (request) => {
  const { userId } = requireUser(request)
  const { pageNum: pageNumber, pageSize } = request.data
  return { lockAgentBalance: lockedCommission.get(userId), list: cutPage(invoicesOf(userId), { pageNumber, pageSize }) }
})

answer(userApi.agentInvoiceSubmit, (request) => {
  const { userId } = requireUser(request)
  const { amount, invoiceFileUrl } = request.data
  if (!Number.isSafeInteger(amount) || amount <= 0 || !invoiceFileUrl) fail(500, '发票信息有误')
  if (amount > (lockedCommission.get(userId) ?? 0)) fail(500, '发票金额超过冻结佣金')
  // New invoices go to the front; the review relies on this order to find the newest pending one.
  invoices.set(userId, [
    { id: nextId(), status: 0, invoiceAmount: amount, createdAt: timeText(now()), invoiceFileUrl },
    ...invoicesOf(userId),
  ])
  return succeed('提交成功')
})

/** The platform approves the newest pending invoice, or refuses it with a `reason`. */
act<{ reason?: string }>('review invoice', ({ userId, data: { reason } }) => {
  const invoice = invoicesOf(userId).find(({ status }) => status === 0) ?? fail(500, '没有待审核的发票')
  // Without a reason, or with an empty one, the invoice is approved.
  Object.assign(invoice, { status: reason ? 2 : 1, rejectReason: reason, auditAt: timeText(now()) })
  // A refusal leaves the locked commission as it was.
  if (reason) return
  const amount = invoice.invoiceAmount ?? 0
  // With 5000 locked, approving 2000 leaves 3000 locked and adds 2000 to the wallet.
  lockedCommission.set(userId, (lockedCommission.get(userId) ?? 0) - amount)
  changeBalance(userId, 'wallet', amount, { type: 18, desc: '佣金结算' })
})
