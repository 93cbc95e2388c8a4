/*
 * Chooses the address, and sometimes a title, of the document to show, from the configured URLs. A
 * non-empty `protocol` wins over `type`, and an unknown type or an empty configured entry object
 * falls through to the default page.
 */
import { appConfig, settings } from '@/settings'

interface Agreement {
  url: string
  /** Replaces the page's usual title. */
  title?: string
}

const agreementPage = `${settings.siteBase}/static/index.html`

const byType: Record<string, Agreement> = {
  trade: { url: appConfig.tradeUrl },
  idVertify: { url: appConfig.idVertifyUrl },
  delayedAuction: { url: appConfig.delayedAuctionUrl, title: '规则' },
  redPacket: { url: appConfig.redPacketUrl, title: '使用须知' },
  auction: { url: appConfig.auctiontUrl },
  quotation: { url: appConfig.quotationUrl, title: '接报价发布规则' },
  quoteAgreement: { url: appConfig.quotationAgreement, title: '规则' },
}

/** Returns the service agreement, the document named by `type`, or else the privacy terms. */
export function findAgreement({ protocol, type }: { protocol: string; type: string }, customerServiceUrl: string): Agreement {
  if (protocol) return { url: `${agreementPage}#/userAgreement` }
  // Handled outside the table because its URL comes from the caller; an empty one falls back to
  // the configuration.
  if (type === 'ca') return { url: customerServiceUrl || appConfig.caUrl, title: '添加客服' }
  // `Object.hasOwn` keeps a type such as "toString" from matching an inherited member.
  return (Object.hasOwn(byType, type) && byType[type]) || { url: agreementPage }
}
