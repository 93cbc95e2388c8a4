import { hideLoading, showLoading } from './dialogs'
import { keepLeftPages, saveAddress } from './pages/address'
import { readWebAddress } from './webAddress'

/**
 * Gives the app's window to a web page that can't stand in a frame, such as a bank's cashier. "Back" leads here again,
 * and so does `public/static/pay-result.html`. The app may have to start anew then: its pages find what they have kept.
 * False for any address but http and https.
 */
export async function openInPlace(address: string): Promise<boolean> {
  const url = readWebAddress(address)
  if (!url) return false
  showLoading('加载中...', { mask: true })
  await saveAddress()
  keepLeftPages()
  location.assign(url)
  // Where that page opens beside the app, or never comes, the app goes on.
  await new Promise((resolve) => {
    addEventListener('pagehide', resolve, { once: true })
    document.addEventListener('visibilitychange', resolve, { once: true })
    setTimeout(resolve, 10_000)
  })
  hideLoading()
  return true
}
