import { decodeText } from '@/platform/decode'
import { shareLink } from '@/platform/outside'
import { userApi } from '@/serve/user'
import { appConfig, settings } from '@/settings'

interface SharedContent {
  title?: string
  summary?: string
  /** A full URL. */
  imageUrl?: string
}

export interface ShareOptions {
  /** Name of the share page, such as "auctionShare.html", or a full URL. */
  url?: string
  /** Query string, beginning with "?". */
  urlParams?: string
  /** Leaves title, summary and icon out of the link. */
  notParams?: boolean
  /** JSON text about the shared item, for the share log. */
  json?: string
  shareType: string
}

const thumbnail = 'image/resize,h_100,m_lfit'

/** Share pages don't decode these values fully, so only characters that would break the query are encoded. */
const escapeValue = (text = '') => text.replace(/[%&#+]/g, encodeURIComponent)

const locate = (page: string) => (/^https?:/i.test(page) ? page : `${settings.siteBase}/${page.replace(/^\//, '')}`)

export function getShareLink(
  { title, summary }: SharedContent,
  image: string,
  { url = '', urlParams = '', notParams }: ShareOptions,
): string {
  const link = locate(url || 'cardShare.html') + urlParams
  return notParams ? link : `${link}&title=${escapeValue(title)}&desc=${escapeValue(summary)}&shareIcon=${decodeText(image)}`
}

/** Shares a link to a page of the web site. The share is logged even if the user then cancels. */
export function shareWithLog(content: SharedContent, options: ShareOptions): void {
  const { title = '', summary = '', imageUrl = '' } = content
  void userApi.getShareResult({ shareExtern: options.json, shareType: options.shareType })
  const image = imageUrl && imageUrl + (imageUrl.includes('x-oss-process') ? `,${thumbnail}` : `?x-oss-process=${thumbnail}`)
  void shareLink({ title, text: summary, url: getShareLink(content, image, options), image }).catch(() => undefined)
}

/** Shares the app itself. Not logged. */
export const shareApp = () =>
  shareLink({
    title: '好友诚邀，加入Tessaro',
    text: 'TessaroAPP，卡片收藏无忧，查卡价查评级，沟通交换卡片，开启收藏之旅！',
    url: appConfig.homeUrl,
    image: appConfig.logoUrl,
  }).catch(() => false)
