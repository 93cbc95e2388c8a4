import { sandbox } from '@/settings'
import { confirm, showShareSheet, toast, type SharedLink } from './dialogs'
import type { LocalFile } from './localFiles'
import { hasApp, playPhone } from './phone'
import { isPayAddress } from './phoneAnswers'
import { readWebAddress } from './webAddress'

function openTab(url: string): boolean {
  const tab = window.open(url, '_blank')
  if (tab) tab.opener = null
  return tab !== null
}

/** Browsers open a tab only right after a touch, so one may have to be asked for; one that opens none at all lets this page go. */
async function leaveFor(url: string, question: string) {
  if (!openTab(url) && (await confirm({ content: question, confirmText: '打开' })) && !openTab(url)) location.assign(url)
}

/** Addresses within what people write. They end where Chinese goes on: nobody puts a blank there. */
export const addressPattern = /https?:\/\/[^\s\u3000-\u303F\u4E00-\u9FFF\uFF00-\uFFEF]+/gi

/** False for any address but http and https: those from outside may hold anything. */
export function openOutside(address: string): boolean {
  const url = readWebAddress(address)
  if (!url) return false
  if (sandbox && isPayAddress(address)) void playPhone().then(({ openPaymentApp }) => openPaymentApp('支付宝', address))
  else void leaveFor(url.href, `即将离开应用，打开 ${url.host}`)
  return true
}

/** The app's page in an app store. False when the phone has no such store. */
export async function openAppStore(address: string): Promise<boolean> {
  return sandbox ? (await playPhone()).openStore(address) : openOutside(address)
}

/** In the browser's own viewer. */
export function openPdf({ blob, name }: LocalFile) {
  // Named for what it should be: a web page under this name would run as a part of the app.
  void leaveFor(URL.createObjectURL(new Blob([blob], { type: 'application/pdf' })), `打开 ${name}`)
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

/** Through the phone's own share sheet; where there is none, a sheet shows the link and copies it. `picture`: what the link leads to goes itself, from phones that send files. */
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

/** True when it opened. False where no app on the phone knows mini programs. */
export async function openMiniProgram(program: { id: string; path?: string }): Promise<boolean> {
  if (!sandbox || !hasApp('weixin')) return false
  const phone = await playPhone()
  void phone.openMiniProgram(program)
  return true
}

/** A chat with somebody at WeChat Work, by one of the company's links to it. */
export async function openWechatService(company: string, link: string): Promise<void> {
  if (sandbox) await (await playPhone()).openWechatService(company, link)
  else openOutside(link)
}
