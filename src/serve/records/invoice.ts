/** An invoice for a broker's commission. The backend has used several names for a value: take the first that is there. */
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
  /** Fen, like the two after it. */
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

/** Amounts in fen. The invoices stand under one of three names. */
export interface AgentInvoicePage {
  /** Commission that waits for an invoice. */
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
  /** Address of the uploaded file, without its query. */
  invoiceFileUrl: string
  qrContent: string
}
