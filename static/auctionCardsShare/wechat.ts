/*
 * Loads WeChat's script and gets a signature at the same time, then registers handlers and
 * configures the script with the signature. A signature comes from the cookie if there is one,
 * otherwise from the backend. Without script or signature the setup ends quietly and the page
 * stays usable. The launch buttons are built separately, but their element is enabled by the same
 * configuration.
 */
import { settings } from '@/settings'

// WeChat's browser lets signed pages open the app and set the title and picture of links that users share.

interface Signature {
  appid: string
  timestamp: number | string
  nonceStr: string
  signature: string
}

interface SharedPage {
  title: string
  desc: string
  imgUrl: string
}

/** The functions of WeChat's script that this page uses. */
interface WeChat {
  config(options: object): void
  ready(run: () => void): void
  error(run: (problem: { errMsg: string }) => void): void
  updateAppMessageShareData(share: object): void
  updateTimelineShareData(share: object): void
}

/**
 * `var` is needed here: `let` and `const` don't become properties of `globalThis`.
 */
declare global {
  var wx: WeChat | undefined
}

const scriptAddress = 'https://res.wx.qq.com/open/js/jweixin-1.6.0.js'
const cookieName = 'WXSignature'
const maxAttempts = 2

/** Creates a button covered by WeChat's element, which receives the tap and opens the app. `target`: passed to the app. */
export function createLaunchButton(text: string, target: object, failed: () => void): HTMLElement {
  const button = document.createElement('span')
  button.className = 'button'
  button.textContent = text
  // The launch element lies over the text and fills the button, so the button must be positioned,
  // and it cuts off whatever sticks out.
  button.style.cssText = 'position: relative; overflow: hidden'
  const launch = document.createElement('wx-open-launch-app')
  launch.style.cssText = 'position: absolute; inset: 0; overflow: hidden'
  launch.setAttribute('appid', settings.wechatAppId)
  launch.setAttribute('extinfo', JSON.stringify(target))
  // The browser doesn't run a script of this type; it only holds the markup for WeChat's element.
  // The block inside is larger than the button so that the whole surface takes the tap.
  const cover = document.createElement('script')
  cover.type = 'text/wxtag-template'
  cover.text = '<div style="width: 600px; height: 200px"></div>'
  launch.append(cover)
  // Other errors of the element are ignored; only a failed launch calls `failed`.
  launch.addEventListener('error', (event: Event) => {
    if ('detail' in event && (event.detail as { errMsg?: string } | null)?.errMsg === 'launch:fail') failed()
  })
  button.append(launch)
  return button
}

/**
 * An unreadable cookie counts as none, so the caller asks the backend instead of failing.
 */
function readCookie(): Signature | undefined {
  const text = document.cookie.split('; ').find((cookie) => cookie.startsWith(`${cookieName}=`))
  try {
    return text ? (JSON.parse(decodeURIComponent(text.slice(cookieName.length + 1))) as Signature) : undefined
  } catch {
    return undefined
  }
}

async function fetchSignature(): Promise<Signature | undefined> {
  const reply = await fetch(`${settings.apiBase}/wx/GetSignature?url=${encodeURIComponent(location.href)}`)
  return ((await reply.json()) as { data?: Signature }).data
}

/**
 * Nothing waits for this request, and its failure is dropped, so logging can't disturb sharing.
 */
const logShare = (shareType: string) =>
  void fetch(`${settings.apiBase}/api/v2/user/shareLog`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ shareType, shareExtern: '竞价分享' }),
  }).catch(() => undefined)

/**
 * Resolves with undefined when loading fails, so callers need no `catch`. A script that is already
 * there is reused, so a second attempt doesn't add another tag.
 */
const loadScript = () =>
  new Promise<WeChat | undefined>((resolve) => {
    if (globalThis.wx) return resolve(globalThis.wx)
    const script = document.createElement('script')
    script.src = scriptAddress
    script.addEventListener('load', () => resolve(globalThis.wx))
    script.addEventListener('error', () => resolve(undefined))
    document.head.append(script)
  })

/** Configures WeChat's script. If WeChat rejects the signature, requests a new one once. */
export async function configureWeChat(shared: SharedPage, attempt = 1): Promise<void> {
  const [wechat, signature] = await Promise.all([loadScript(), readCookie() ?? fetchSignature().catch(() => undefined)])
  if (!wechat || !signature) return
  const { appid: appId, timestamp, nonceStr } = signature
  // The shared link leaves out the fragment.
  const link = location.href.split('#')[0]
  wechat.ready(() => {
    wechat.updateAppMessageShareData({ ...shared, link, success: () => logShare('auctionCardsShare') })
    wechat.updateTimelineShareData({ ...shared, link, success: () => logShare('auction') })
  })
  // Clearing the cookie makes the next attempt fetch a signature, as `readCookie` would otherwise
  // return the rejected one. Attempt 1 starts attempt 2, which starts no other because 2 isn't
  // below `maxAttempts`.
  wechat.error(({ errMsg }) => {
    alert(errMsg)
    // The cookie may have been set with either path.
    for (const path of ['', '; path=/']) document.cookie = `${cookieName}=; expires=Thu, 01 Jan 1970 00:00:00 GMT${path}`
    if (attempt < maxAttempts) void configureWeChat(shared, attempt + 1)
  })
  // Comes after `ready` and `error`, so that both handlers are in place when the result arrives.
  wechat.config({
    debug: false,
    appId,
    timestamp,
    nonceStr,
    signature: signature.signature,
    jsApiList: ['updateAppMessageShareData', 'updateTimelineShareData', 'wx-open-launch-app'],
    openTagList: ['wx-open-launch-app'],
  })
}
