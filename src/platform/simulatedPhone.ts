/*
 * Puts questions on the screen in place of native dialogs and turns the chosen answer into the
 * result that the phone would give. A caller's question goes through `ask` into the shared record
 * `phone`, which a second Vue app renders, and comes back as an index. Functions that simulate
 * leaving the app wrap this in `leaveFor`, which marks the app as covered meanwhile. Permission
 * answers are kept in storage, so they outlast a single question. Pushes use the same record, but
 * expire by a timer.
 */
import { createApp, shallowReactive } from 'vue'
import { settings } from '@/settings'
import { drawPicture, openPicture } from './drawing'
import PhoneSheet, { type PhoneQuestion, type SimulatedPhone } from './hosts/PhoneSheet.vue'
import { toLocalFile, type LocalFile } from './localFiles'
import {
  isPayAddress,
  PhoneError,
  setLaunchArguments,
  tapPush,
  type AppleIdentity,
  type CardCuts,
  type PermissionAnswer,
  type PushMessage,
} from './phoneAnswers'
import { getStorage, setStorage } from './storage'
import { setAppCovered, systemInfo } from './system'

// Simulates the phone's system dialogs and other apps. Only part of sandbox builds.

const phone = shallowReactive<SimulatedPhone>({ questions: [], push: undefined })

/**
 * Runs on import, so `#app` has to exist by then, or the sheet is mounted outside the page. A Vue
 * app mounted on `#app` later would empty it, including this host.
 */
const host = document.createElement('div')
document.querySelector('#app')?.append(host)
createApp(PhoneSheet, { phone }).mount(host)

/** Resolves with the index of the answer, or -1 when the user went back. */
function ask(question: Omit<PhoneQuestion, 'answer'>): Promise<number> {
  return new Promise((resolve) => {
    // The object itself identifies the question, so that two questions with equal texts can be
    // open at once.
    const asked: PhoneQuestion = {
      ...question,
      answer(index) {
        // The comparison by identity works because `shallowReactive` leaves the questions
        // unwrapped.
        phone.questions = phone.questions.filter((other) => other !== asked)
        resolve(index)
      },
    }
    // Assigns a new array, because `shallowReactive` doesn't notice a `push` into the old one.
    phone.questions = [...phone.questions, asked]
  })
}

/** Simulates a switch to another app until `visit` settles. */
async function leaveFor<Result>(visit: Promise<Result>): Promise<Result> {
  // The visit has already started when it is passed in, so a question is in the list before the
  // app counts as covered.
  setAppCovered(true)
  try {
    return await visit
  } finally {
    // Also runs when the visit fails. Otherwise the app would stay covered.
    setAppCovered(false)
  }
}

/** Each browser profile has its own WeChat and Apple account. */
const owner = () => `phone-${new URLSearchParams(location.search).get('profile') ?? '1'}`

export async function signInByWechat(): Promise<string> {
  const answer = await leaveFor(ask({ asker: '微信', text: 'Tessaro 申请使用你的微信账号登录', answers: ['允许', '拒绝', '登录出错'] }))
  // Index 2 gives -3. Refusing (1) and going back (-1) both give -2.
  if (answer !== 0) throw new PhoneError(answer === 2 ? -3 : -2)
  // With `?profile=2` this is `phone-2`, so two tabs can sign in as different people.
  return owner()
}

export async function signInByApple(): Promise<AppleIdentity> {
  // One code for each answer, in the same order. Going back gives index -1, which has no entry and
  // falls back to 1001, the code of the cancel answer.
  const codes = [0, 1001, 1004, 1000]
  const answer = await ask({ asker: 'Apple', text: '使用 Apple 账户登录 Tessaro', answers: ['继续', '取消', '授权失败', '未知错误'] })
  const code = codes[answer] ?? 1001
  if (code) throw new PhoneError(code)
  return { openId: owner(), authorizationCode: 'sandbox', identityToken: 'sandbox', realUserStatus: 1 }
}

/** A POST to `address` pays. */
export async function openPaymentApp(app: string, address: string) {
  // The app stays covered until the POST has settled, not just until the answer. A failed request
  // is swallowed, so callers can't tell paid, cancelled and failed apart from this promise.
  const answer = ask({ asker: app, text: '向 Tessaro 付款', answers: ['支付', '取消'] })
  await leaveFor(answer.then((index) => (index === 0 ? fetch(address, { method: 'POST' }).catch(() => undefined) : undefined)))
}

/**
 * On iOS the app is covered twice: first by an empty visit, then by the mini program or the
 * payment.
 */
export async function openMiniProgram({ id, path = '' }: { id: string; path?: string }) {
  // iOS asks before it opens another app. That dialog already sends the app to the background and back.
  if (systemInfo().platform === 'ios') await leaveFor(Promise.resolve())
  // `openPaymentApp` covers the app itself, so it isn't wrapped in `leaveFor` again.
  if (isPayAddress(path)) await openPaymentApp('微信', path)
  else await leaveFor(ask({ asker: '微信', text: `小程序 ${id}`, answers: ['返回 Tessaro'] }))
}

/** The sandbox's backend receives the result directly, as from a real face check service. */
export async function checkFace(checkId: string) {
  // Resolves in the same way whether the check was passed or not. Only a pass is posted, so the
  // caller has to learn the result from the backend.
  const answer = await ask({ asker: '人脸识别', text: '请正对手机屏幕', answers: ['通过', '不通过'] })
  if (answer === 0) await fetch(`${settings.apiBase}/sandbox/face?id=${encodeURIComponent(checkId)}`, { method: 'POST' })
}

export async function openWechatService(company: string, link: string) {
  await leaveFor(ask({ asker: '企业微信', text: `${company} 的客服 ${link}`, answers: ['返回 Tessaro'] }))
}

/**
 * Resolves with the index of the answer. No call is made.
 */
export const openDialler = (number: string) => leaveFor(ask({ asker: '电话', text: number, answers: ['呼叫', '返回 Tessaro'] }))

export async function openMap(app: string, place: string): Promise<boolean> {
  // Only index 1 means that the app isn't installed. Going back (-1) counts as opened.
  if ((await ask({ asker: app, text: place, answers: ['打开并返回', '没有安装'] })) === 1) return false
  await leaveFor(Promise.resolve())
  return true
}

/**
 * A permission without an entry is shown under its own name.
 */
const permissionNames: Record<string, string> = {
  CAMERA: '相机',
  READ_EXTERNAL_STORAGE: '照片',
  READ_CALENDAR: '日历',
  ACCESS_FINE_LOCATION: '位置',
  RECORD_AUDIO: '麦克风',
  CALL_PHONE: '电话',
}

const readPermissions = () => getStorage<Record<string, 'granted' | 'never'>>('phonePermissions') ?? {}

/**
 * Asks one after the other, in the given order. Each name ends up in exactly one of the three
 * lists.
 */
export async function askPermissions(names: string[], explanation?: PhoneQuestion['explanation']): Promise<PermissionAnswer> {
  const result: PermissionAnswer = { granted: [], refused: [], refusedForGood: [] }
  for (const name of names) {
    // A remembered answer, whether granted or refused for good, skips the question. The -1 then
    // makes sure that nothing is stored again.
    const known = readPermissions()[name]
    const text = `允许 Tessaro 使用${permissionNames[name] ?? name}？`
    const answer = known ? -1 : await ask({ asker: '手机', text, explanation, answers: ['允许', '拒绝', '拒绝且不再询问'] })
    // `setStorage` replaces the whole record, so the other permissions have to be copied into it.
    if (answer === 0) setStorage('phonePermissions', { ...readPermissions(), [name]: 'granted' })
    if (answer === 2) setStorage('phonePermissions', { ...readPermissions(), [name]: 'never' })
    // Reads the state back, so that remembered and new answers are sorted alike. A plain refusal
    // leaves no state and is asked again next time.
    const state = readPermissions()[name]
    if (state === 'granted') result.granted.push(name)
    else if (state === 'never') result.refusedForGood.push(name)
    else result.refused.push(name)
  }
  return result
}

export async function openSettings() {
  // Only permissions refused for good are granted below. Those never decided stay open and are
  // still asked for.
  const refused = Object.entries(readPermissions()).filter(([, state]) => state === 'never')
  const answer = await leaveFor(ask({ asker: '设置', text: 'Tessaro 的权限', answers: ['全部允许', '返回'] }))
  if (answer === 0)
    setStorage('phonePermissions', { ...readPermissions(), ...Object.fromEntries(refused.map(([name]) => [name, 'granted'])) })
}

const places = ['广东省深圳市南山区科技园1号', '北京市东城区王府井大街1号', '新疆维吾尔自治区乌鲁木齐市天山区']

/**
 * The cancel answer has index 3, one past the last place, and going back gives -1. Both find no
 * place and return undefined.
 */
export const pickPlace = async (): Promise<string | undefined> =>
  places[await ask({ asker: '地图', text: '选择位置', answers: [...places, '取消'] })]

export async function installPackage(name: string): Promise<boolean> {
  return (await ask({ asker: '手机', text: `安装 ${name}？`, answers: ['安装', '取消', '安装失败'] })) === 0
}

export async function openStore(address: string): Promise<boolean> {
  if ((await ask({ asker: '应用商店', text: address, answers: ['打开并返回', '没有这个商店'] })) === 1) return false
  await leaveFor(Promise.resolve())
  return true
}

/** Top and bottom edge of each part, as fractions of the height. */
const cardParts = { top: [0, 0.2], body: [0.2, 1] } as const

/** Treats the middle of the photo as the card. */
async function cutParts<Name extends string>(
  photo: LocalFile,
  parts: Record<Name, readonly [from: number, to: number]>,
): Promise<Record<Name, LocalFile> | undefined> {
  const picture = await openPicture(photo.blob)
  if (!picture) return undefined
  const { naturalWidth, naturalHeight } = picture
  // The largest upright 5:7 rectangle that fits. A photo of 3000 × 4000 gives a width of 2857
  // (4000 × 5 / 7) and a height of 4000, because 3000 × 7 / 5 = 4200 would exceed the photo.
  const width = Math.round(Math.min(naturalWidth, (naturalHeight * 5) / 7))
  const height = Math.round(Math.min(naturalHeight, (naturalWidth * 7) / 5))
  const cuts: Partial<Record<Name, LocalFile>> = {}
  for (const name in parts) {
    const [from, to] = parts[name]
    const size = { width, height: Math.round(height * (to - from)) }
    // Shifts the picture so that the part's top left corner lands at 0, 0. For `body` of the 3000
    // × 4000 photo that is -71.5 across and -800 down (4000 × 0.2).
    const blob = await drawPicture(size, (pen) =>
      pen.drawImage(picture, (width - naturalWidth) / 2, (height - naturalHeight) / 2 - height * from),
    )
    // Falls back to the whole photo when drawing gives no blob, so that each part has a file.
    cuts[name] = toLocalFile(blob ?? photo.blob, 'card.jpg')
  }
  return cuts as Record<Name, LocalFile>
}

/**
 * An empty record means that no card was found. Undefined means that the user went back or the
 * photo couldn't be opened.
 */
export async function cutCard(photo: LocalFile, hasParts: boolean): Promise<CardCuts | undefined> {
  const answer = await ask({ asker: '智能裁剪', text: '在照片中找到卡片？', answers: ['找到卡片', '没有找到', '返回'] })
  if (answer === 1) return {}
  return answer === 0 ? cutParts<string>(photo, hasParts ? cardParts : { all: [0, 1] }) : undefined
}

/** Finds a card only in upright photos. */
export async function cutMiddle(photo: LocalFile): Promise<LocalFile | undefined> {
  const picture = await openPicture(photo.blob)
  // Square photos pass, since only wider ones are refused.
  if (!picture || picture.naturalWidth > picture.naturalHeight) return undefined
  return (await cutParts(photo, { all: [0, 1] }))?.all
}

export async function readLabel(): Promise<string | undefined> {
  // Texts, because a number would lose the leading zeros.
  const numbers = ['81600023', '0012345678']
  return numbers[await ask({ asker: '相机', text: '对准评级标签', answers: [...numbers, '没有读出编号'] })]
}

let pushTimer: ReturnType<typeof setTimeout> | undefined

export function receivePush({ text, ...message }: PushMessage & { text: string }) {
  // Without this, a push that arrives 5 seconds after another would vanish after 3 seconds, with
  // the older one's timer.
  clearTimeout(pushTimer)
  pushTimer = setTimeout(() => (phone.push = undefined), 8000)
  phone.push = {
    text,
    open() {
      // The timer may still be running. It then only clears an empty field, and a newer push stops
      // it first.
      phone.push = undefined
      tapPush(message)
    },
  }
}

/** Simulates another app that opens this one. */
export function openApp(launch: string | object) {
  setAppCovered(true)
  // Set while the app is covered, so that code which reacts to the return already finds the new
  // arguments.
  setLaunchArguments(typeof launch === 'string' ? launch : JSON.stringify(launch))
  setAppCovered(false)
}
