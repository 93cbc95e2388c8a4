import { sandbox } from '@/settings'
import { confirm, showShareSheet, toast, type SharedLink } from './dialogs'
import type { LocalFile } from './localFiles'
import { hasApp, loadSimulatedPhone } from './phone'
import { isPayAddress } from './phoneAnswers'
import { readWebAddress } from './webAddress'

function openTab(url: string): boolean {
  const tab = window.open(url, '_blank')
  if (tab) tab.opener = null
  return tab !== null
}

/**
 * Browsers open a new tab only right after a tap, so the user may have to confirm first. If that fails too, the page
 * opens in this tab.
 */
async function leaveFor(url: string, question: string) {
  if (!openTab(url) && (await confirm({ content: question, confirmText: '打开' })) && !openTab(url)) location.assign(url)
}

/** Matches web addresses in user text. They end at Chinese characters, because people put no space there. */
export const addressPattern = /https?:\/\/[^\s\u3000-\u303F\u4E00-\u9FFF\uFF00-\uFFEF]+/gi

/** Opens a web page outside the app. Returns false for any address but http and https. */
export function openOutside(address: string): boolean {
  const url = readWebAddress(address)
  if (!url) return false
  if (sandbox && isPayAddress(address)) void loadSimulatedPhone().then(({ openPaymentApp }) => openPaymentApp('支付宝', address))
  else void leaveFor(url.href, `即将离开应用，打开 ${url.host}`)
  return true
}

/** Opens the app's page in an app store. Resolves with false when the phone doesn't have the store. */
export async function openAppStore(address: string): Promise<boolean> {
  return sandbox ? (await loadSimulatedPhone()).openStore(address) : openOutside(address)
}

/** Opens a PDF in the browser's viewer. */
export function openPdf({ blob, name }: LocalFile) {
  // Forces the PDF type: an HTML file would run with the app's origin and rights.
  void leaveFor(URL.createObjectURL(new Blob([blob], { type: 'application/pdf' })), `打开 ${name}`)
}

/** Fallback for insecure pages, where browsers block the clipboard API. */
function copyBySelection(text: string): boolean {
  const field = document.createElement('textarea')
  field.value = text
  field.readOnly = true
  field.style.cssText = 'position:fixed;opacity:0'
  const focused = document.activeElement
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  return copied
}

export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copyBySelection(text)
  }
}

/**
 * Opens the phone's share sheet, or a sheet to copy the link where the phone has none. With `picture`, the picture is
 * shared instead of the link if the phone supports it.
 */
export async function shareLink(link: SharedLink, picture?: LocalFile): Promise<boolean> {
  const { title, text, url } = link
  const files = picture && [new File([picture.blob], picture.name, { type: picture.blob.type })]
  if (typeof navigator.share === 'function') {
    try {
      await navigator.share(files && navigator.canShare?.({ files }) ? { files } : { title, text, url })
      return true
    } catch (error) {
      if (error instanceof DOMException && error.name === 'AbortError') return false
    }
  }
  const copied = await showShareSheet(link)
  if (copied) toast('链接已复制', { icon: 'success' })
  return copied
}

/** Resolves with true when the mini program opened, and with false when the phone has no app for it. */
export async function openMiniProgram(program: { id: string; path?: string }): Promise<boolean> {
  if (!sandbox || !hasApp('weixin')) return false
  const phone = await loadSimulatedPhone()
  void phone.openMiniProgram(program)
  return true
}

/** Opens a customer service chat in WeChat Work. */
export async function openWechatService(company: string, link: string): Promise<void> {
  if (sandbox) await (await loadSimulatedPhone()).openWechatService(company, link)
  else openOutside(link)
}
