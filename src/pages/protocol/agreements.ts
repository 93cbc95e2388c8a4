import { settings } from '@/settings'

interface Agreement {
  url: string
  /** Where the page's usual title does not fit. */
  title?: string
}

const agreementPage = `${settings.siteBase}/static/index.html`

const byType: Record<string, Agreement> = {
  trade: { url: `${agreementPage}#/transactionAgreement` },
  idVertify: { url: `${agreementPage}#/verified` },
  delayedAuction: { url: `${settings.siteBase}/delayedAuction.html`, title: '规则' },
  redPacket: { url: `${settings.siteBase}/redPacketUrl.html`, title: '使用须知' },
  auction: { url: `${settings.siteBase}/auctionAgreement.html` },
  quotation: { url: `${settings.siteBase}/offer_protocol/index.html`, title: '接报价发布规则' },
  quoteAgreement: { url: `${settings.siteBase}/quotationAgreement.html`, title: '规则' },
}

/** What the page shows: the service agreement, what `type` names, or else the privacy terms. */
export function findAgreement({ protocol, type }: { protocol: string; type: string }, customerServiceUrl: string): Agreement {
  if (protocol) return { url: `${agreementPage}#/userAgreement` }
  if (type === 'ca') return { url: customerServiceUrl || settings.customerServiceUrl, title: '添加客服' }
  return (Object.hasOwn(byType, type) && byType[type]) || { url: agreementPage }
}
