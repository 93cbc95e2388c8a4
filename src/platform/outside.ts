import { sandbox, settings } from '@/settings'
import { confirm, showShareSheet, toast } from './dialogs'

/** In the sandbox, addresses below this one belong to the payment app that its phone plays. */
const isPayAddress = (url: string) => sandbox && url.startsWith(`${settings.apiBase}/sandbox/pay`)

const playPhone = () => import('./playedPhone')

function openTab(url: string): boolean {
  const tab = window.open(url, '_blank')
  if (tab) tab.opener = null
  return tab !== null
}

/** Opens a web page or an app behind a web address. False for any address but http and https: those from outside may hold anything. */
export function openOutside(url: string): boolean {
  if (!/^https?:\/\/[^/]/i.test(url)) return false
  if (sandbox && isPayAddress(url)) {
    void playPhone().then(({ openPaymentApp }) => openPaymentApp('支付宝', url))
    return true
  }
  if (!openTab(url)) {
    // Browsers open a page only right after a touch; one that never does lets this page go.
    void confirm({ content: `即将离开应用，打开 ${new URL(url).host}`, confirmText: '打开' }).then((agreed) => agreed && !openTab(url) && location.assign(url))
  }
  return true
}

/** For browsers that give the clipboard only to pages served safely. */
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

export interface SharedLink {
  title: string
  text?: string
  url: string
  /** Address of a small picture. */
  image?: string
}

/** Through the phone's own share sheet; where there is none, a sheet shows the link and copies it. */
export async function shareLink(link: SharedLink): Promise<boolean> {
  const { title, text, url } = link
  if (typeof navigator.share === 'function') {
    try {
      await navigator.share({ title, text, url })
      return true
    } catch (error) {
      if (error instanceof DOMException && error.name === 'AbortError') return false
    }
  }
  const copied = await showShareSheet(link)
  if (copied) toast('链接已复制', { icon: 'success' })
  return copied
}

/** False where no app on the phone knows mini programs. */
export async function openMiniProgram(program: { id: string; path?: string }): Promise<boolean> {
  if (!sandbox) return false
  const { openPaymentApp } = await playPhone()
  void openPaymentApp('微信', program.path ?? '')
  return true
}
