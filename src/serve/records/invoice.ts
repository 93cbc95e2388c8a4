/** An invoice for a broker's commission. The backend uses several field names for the same value: use the first one present. */
export interface AgentInvoice {
  id?: number | string
  invoiceId?: number | string
  recordId?: number | string
  /** 1 approved, 0 under review, 2, 3 and -1 rejected; or a text with "pass", "通过", "reject" or "驳回". */
  status?: number | string
  auditStatus?: number | string
  statusText?: string
  rejectReason?: string
  reason?: string
  auditNote?: string
  /** Fen, like the next two fields. */
  invoiceAmount?: number
  applyAmount?: number
  amount?: number
  createdAt?: string
  createTime?: string
  uploadTime?: string
  auditAt?: string
  auditTime?: string
  reviewTime?: string
  invoiceFileUrl?: string
  filePath?: string
  invoiceFile?: string
  fileUrl?: string
  invoiceUrl?: string
}

/** Amounts in fen. The invoices are in `list`, `records` or `rows`. */
export interface AgentInvoicePage {
  /** Commission that is locked until the broker submits an invoice. */
  lockAgentBalance?: number
  availableWithdrawAmount?: number
  pendingApplyAmount?: number
  list?: AgentInvoice[]
  records?: AgentInvoice[]
  rows?: AgentInvoice[]
}

export interface InvoiceSubmitRequest {
  /** Fen. */
  amount: number
  /** URL of the uploaded file, without query parameters. */
  invoiceFileUrl: string
  qrContent: string
}
