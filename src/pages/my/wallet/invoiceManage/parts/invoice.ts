import type { StateTone } from '@/look/StateTag.vue'
import type { AgentInvoice, AgentInvoicePage } from '@/serve/user'

export type AgentInvoiceStatus = 'passed' | 'pending' | 'rejected'

const statusLabels: Record<AgentInvoiceStatus, string> = { passed: '审核通过', pending: '审核中', rejected: '审核驳回' }
export const statusTones: Record<AgentInvoiceStatus, StateTone> = { passed: 'over', pending: 'wait', rejected: 'bad' }

/** Only numbers count as codes: the text "1" is none. */
export function readStatus(status: number | string | undefined): AgentInvoiceStatus {
  if (typeof status === 'string') {
    if (/pass|通过/i.test(status)) return 'passed'
    return /reject|驳回/i.test(status) ? 'rejected' : 'pending'
  }
  if (status === 1) return 'passed'
  return status === 2 || status === 3 || status === -1 ? 'rejected' : 'pending'
}

/** "2024-05-01 10:20:30", also of a time that came as "2024-05-01T10:20:30.123". */
const timeText = (time: string | undefined) => time?.replace('T', ' ').replace(/\..*/s, '') || '--'

/** An invoice as its row shows it, whichever names the backend has used. */
export function readInvoice(invoice: AgentInvoice) {
  const status = readStatus(invoice.status ?? invoice.auditStatus)
  return {
    id: invoice.id || invoice.invoiceId || invoice.recordId || JSON.stringify(invoice),
    status,
    label: invoice.statusText || statusLabels[status],
    reason: status === 'rejected' ? invoice.rejectReason || invoice.reason || invoice.auditNote || '' : '',
    /** Fen. */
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

const largest = 5 * 1024 * 1024

/** What is wrong with a file, if anything. One without an ending is taken for what it should be. */
export function findFileFault({ name, size }: { name: string; size: number }): string | undefined {
  if (size > largest) return '文件不能超过5MB'
  return name.includes('.') && !/\.pdf$/i.test(name) ? '仅支持上传PDF文件' : undefined
}
