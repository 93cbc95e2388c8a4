import type { StateTone } from '@/look/StateTag.vue'
import type { AgentInvoice, AgentInvoicePage } from '@/serve/user'

export type AgentInvoiceStatus = 'passed' | 'pending' | 'rejected'

const statusLabels: Record<AgentInvoiceStatus, string> = { passed: '审核通过', pending: '审核中', rejected: '审核驳回' }
export const statusTones: Record<AgentInvoiceStatus, StateTone> = { passed: 'over', pending: 'wait', rejected: 'bad' }

/** Reads a status given as code or as text. The text "1" isn't a code. */
export function readStatus(status: number | string | undefined): AgentInvoiceStatus {
  if (typeof status === 'string') {
    if (/pass|通过/i.test(status)) return 'passed'
    return /reject|驳回/i.test(status) ? 'rejected' : 'pending'
  }
  if (status === 1) return 'passed'
  return status === 2 || status === 3 || status === -1 ? 'rejected' : 'pending'
}

/** Turns "2024-05-01T10:20:30.123" into "2024-05-01 10:20:30". */
const timeText = (time: string | undefined) => time?.replace('T', ' ').replace(/\..*/s, '') || '--'

/** Converts an invoice for display. The backend uses different field names for the same values. */
export function readInvoice(invoice: AgentInvoice) {
  const status = readStatus(invoice.status ?? invoice.auditStatus)
  return {
    id: invoice.id || invoice.invoiceId || invoice.recordId || JSON.stringify(invoice),
    status,
    label: invoice.statusText || statusLabels[status],
    reason: status === 'rejected' ? invoice.rejectReason || invoice.reason || invoice.auditNote || '' : '',
    /** In fen. */
    amount: invoice.invoiceAmount ?? invoice.applyAmount ?? invoice.amount ?? 0,
    uploadedAt: timeText(invoice.createdAt || invoice.createTime || invoice.uploadTime),
    reviewedAt: timeText(invoice.auditAt || invoice.auditTime || invoice.reviewTime),
    file: invoice.invoiceFileUrl || invoice.filePath || invoice.invoiceFile || invoice.fileUrl || invoice.invoiceUrl || '',
  }
}

export type Invoice = ReturnType<typeof readInvoice>

export function invoicesOf({ list, records, rows }: AgentInvoicePage): Invoice[] {
  const found = list ?? records ?? rows
  return Array.isArray(found) ? found.map(readInvoice) : []
}

const maxFileBytes = 5 * 1024 * 1024

/** Returns why a file can't be uploaded. Accepts a file name without an extension. */
export function findFileFault({ name, size }: { name: string; size: number }): string | undefined {
  if (size > maxFileBytes) return '文件不能超过5MB'
  return name.includes('.') && !/\.pdf$/i.test(name) ? '仅支持上传PDF文件' : undefined
}
