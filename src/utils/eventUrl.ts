import { openMiniProgram } from '@/platform/outside'
import { parseTarget, type Moves } from '@/platform/pages'
import { readText } from './query'

let openService: () => void = () => undefined

/** Sets the function that opens customer service. That code is in `src/services`, which this folder may not import. */
export function setServiceOpener(show: () => void) {
  openService = show
}

const textAfter = (text: string, mark: string) => text.split(mark)[1] ?? ''

function readWebAddress(text: string): string | undefined {
  const address = text.trim()
  try {
    return /^https?:\/\//i.test(address) && new URL(address).host ? address : undefined
  } catch {
    return undefined
  }
}

/**
 * Opens the target of a notice, banner or advert: a web page, customer service ("qiyu"), a tab ("/tabs/pages/…"),
 * a mini program ("/miniWX" and its id), an advert page ("/pages/popView/index?adImg=…&adEvent=…") or any other page.
 * Returns false when nothing was opened.
 */
export async function runEventUrl(page: Moves, eventUrl: string | null | undefined, title = '跳转链接'): Promise<boolean> {
  if (!eventUrl) return false
  const url = readWebAddress(eventUrl)
  if (url) {
    await page.open('/pages/pay/payWeb', { url, title })
    return true
  }
  const { path, query } = parseTarget(eventUrl)
  // `openPath` would refuse this page. Checked first, because its `adEvent` may contain any of the marks below.
  if (path === 'pages/popView/index') {
    const adImg = readText(query.adImg)
    if (adImg) await page.open('/pages/popView/index', { showAds: [{ adImg, adEvent: readText(query.adEvent) }] })
    return adImg !== ''
  }
  if (eventUrl.includes('qiyu')) {
    openService()
    return true
  }
  if (eventUrl.includes('/tabs')) return page.openPath(textAfter(eventUrl, 'tabs'))
  if (eventUrl.includes('/miniWX')) return openMiniProgram({ id: textAfter(eventUrl, 'miniWX') })
  return page.openPath(eventUrl)
}
