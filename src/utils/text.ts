import { Big } from 'big.js'

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

/** Text from outside, safe to stand in markup. */
export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (sign) => entities[sign] ?? sign)

/** A search result whose title is shown as markup. */
export interface SearchTitleRow {
  title?: string
  img?: string
  bids?: number
  currBidIndex?: number
  /** Set from here on by `formatSearchTitle`. */
  image?: string
  price?: number | string
  /** The title as it came: text, not markup. */
  originalTitle?: string
  /** Signed. */
  auto?: boolean | number
  /** Rookie. */
  rc?: boolean | number
  /** Grading company and grade, such as "PSA10". */
  ratingCompany?: string
  /** The first entry is the print run, such as "25编". */
  printNum?: string[]
}

const accent = '#B92034'

function highlight(text: string, keyword: string): string {
  if (!keyword) return escapeHtml(text)
  return text.split(keyword).map(escapeHtml).join(`<span style="color:${accent}">${escapeHtml(keyword)}</span>`)
}

/** `sanitizeMarkup` knows it, and lets it pass. */
export const badgeStyle = `display:inline-block;margin-right:4px;padding:0 3px;border:1px solid ${accent};border-radius:3px;color:${accent};font-size:9px;font-weight:bold;line-height:14px;vertical-align:middle`

const badge = (text: string) => `<span style="${badgeStyle}">${text}</span>`

const removeTags = (text: string) => text.replace(/<[^>]*>/g, '')

/** The first number behind the company is a grade only up to 10: "PSA 85" names a certificate. */
function readGrading(title: string): string | undefined {
  const company = /PSA|SGC|GGC|BGS|BVG|HGA|CNG|CCG|GSG|KSA/i.exec(title)?.[0]
  if (!company) return undefined
  const grade = Number(/\d+/.exec(title.split(company)[1] ?? '')?.[0] ?? 0)
  return grade > 0 && grade <= 10 ? `${company}${grade}` : company
}

/** Mode 2: the title gets its highlights and nothing else. */
const highlightOnly = 2

/** Makes markup of the rows' titles, with the keyword highlighted, and reads the card's attributes from them. */
export function formatSearchTitle(keyword: string, rows: SearchTitleRow[], mode = 0): void {
  for (const row of rows) {
    const received = row.title ?? ''
    const title = removeTags(received)
    row.title = highlight(title, keyword)
    if (mode === highlightOnly) continue
    if (row.img) row.image = row.img
    if (typeof row.price === 'number' && Number.isFinite(row.price)) row.price = new Big(row.price).toFixed(2)
    row.originalTitle = received
    row.auto = /签名|签字|auto|sign/i.test(title)
    row.rc = /rc|新秀|rookie/i.test(title)
    const grading = readGrading(title)
    if (grading) row.ratingCompany = grading
    row.printNum = title.match(/\d+首编|\d+尾编|\d+\/\d+编|\d+编/g)?.slice(0, 1)
    row.title = badge((row.bids ?? 0) > 0 || (row.currBidIndex ?? 0) > 0 ? '竞价' : '一口价') + row.title
  }
}

/** Mode 1: a person's name. Other modes: a phone number or an e-mail address. */
export function maskPrivacy<Value>(value: Value, mode?: number): Value | string {
  if (typeof value !== 'string' || !value.trim()) return value
  if (mode === 1) return value.length < 2 ? value : `${value[0]}*${value.slice(2)}`
  if (/^\d{11}$/.test(value)) return `${value.slice(0, 3)}****${value.slice(-4)}`
  const [, name = '', domain] = /^([\w.-]+)@([\w.-]+\.[a-z]{2,})$/i.exec(value) ?? []
  return name.length > 4 ? `${name.slice(0, 2)}****${name.slice(-2)}@${domain}` : value
}

export function maskPhone(phone: string | null | undefined): string {
  if (!phone) return ''
  if (!/^\+?\d+$/.test(phone)) throw new Error('请输入有效的手机号码')
  if (phone.length <= 6) return phone
  const kept = Math.floor((phone.length - 4) / 2)
  return `${phone.slice(0, kept)}****${phone.slice(kept + 4)}`
}

interface BillChange {
  addFrozeWithdraw?: number
  addBalance?: number
  AddAuctionMarginBalance?: number
  desc?: string
}

/** How a withdrawal from the wallet ("balance") or from the deposit ("margin") stands. */
export function getBillStatusText(kind: 'balance' | 'margin', bill: BillChange): string {
  const frozen = bill.addFrozeWithdraw ?? 0
  const change = (kind === 'balance' ? bill.addBalance : bill.AddAuctionMarginBalance) ?? 0
  if (frozen > 0 && change < 0) return '审核中,预计提现后24-48小时内到账'
  if (frozen < 0 && change > 0) return `提现失败！${/\[([^\]]+)\]/.exec(bill.desc ?? '')?.[1] ?? ''}`
  if (frozen > 0 && change === 0) return '提现成功'
  return bill.desc ?? ''
}

/** Nothing for what is no phone number: some people sign in by other names. */
export const maskLoginPhone = (loginName: string | null | undefined) => (/^\+?\d+$/.test(loginName ?? '') ? maskPhone(loginName) : '')

/** "广东电信" reads "广东". */
export const stripCarrierName = (region: string | null | undefined) => (region ?? '').replace(/中国|电信|联通|移动/g, '')

const sportNames: Record<string, string> = { 1: '篮球', 2: '足球', 3: 'TGA', 4: '橄榄球', 5: '棒球' }

export const getSportName = (sportId: number | string) => sportNames[sportId] ?? ''
