import { act, refuse, state } from './answer'

export interface Account {
  userId: number
  phone: string
  nickName: string
  /** Object key of the picture. */
  avatar: string
  /** 1 until the account has chosen its first nickname. */
  changeNameCount: number
  introduction: string
  identityVerified: boolean
  /** Part of each token. Increasing it invalidates all earlier tokens of the account. */
  tokenVersion: number
}

export const smsCode = '123456'
export const captchaText = 'tessa'

/** User ids of the main sample accounts. */
export const collector = 10001
export const seller = 10002
export const broker = 10003
export const newcomer = 10004

const roles: [phone: string, role: string, nickName: string, introduction: string][] = [
  ['13800000001', 'collector', '林远', '收藏篮球卡十二年，主收新秀签字'],
  ['13800000002', 'seller', '晨光卡社', '每晚八点上新，支持当面验卡'],
  ['13800000003', 'broker, always pays from the wallet first', '周经纪', '代拍代售，评级送评'],
  ['13800000004', 'new account, no nickname', '', ''],
]

export const sampleAccounts = roles.map(([phone, role]) => ({ phone, role }))

/** Other sample accounts: they bid, own cards and chat in groups. Their phone numbers start at 13800000011. */
const members = ['老周爱新秀', '卡砖保护协会', '小满', '半仙儿', '黑标收藏家', '阿泽', '拆包选手小鹿', '南山客', '拾光卡友', '北岸']
const firstMember = 10011
export const memberIds = members.map((_, i) => firstMember + i)

/** Each name is used for a further broker and for a card shop. */
const traderNames = ['海棠', '青石', '望舒', '听雨', '云麓', '白鹭', '松果', '长风', '知秋', '未央', '星野', '半山']
const firstBroker = 10031
const firstShopkeeper = 10051
export const otherBrokerIds = traderNames.map((_, i) => firstBroker + i)
export const shopkeeperIds = traderNames.map((_, i) => firstShopkeeper + i)

const phonePattern = /^138\d{8}$/
const userIdOf = (phone: string) => 10_000 + Number(phone.slice(3))
const phoneOf = (userId: number) => String(13_800_000_000 + userId - 10_000)

function createAccount(phone: string, nickName = '', introduction = ''): Account {
  const userId = userIdOf(phone)
  return {
    userId,
    phone,
    nickName,
    avatar: `userUpImage/avatars/${userId}.jpg`,
    changeNameCount: nickName ? 0 : 1,
    introduction,
    identityVerified: nickName !== '',
    tokenVersion: 0,
  }
}

export const accounts = state(() => {
  const all = [
    ...roles.map(([phone, , nickName, introduction]) => createAccount(phone, nickName, introduction)),
    ...members.map((nickName, i) => createAccount(phoneOf(firstMember + i), nickName)),
    ...traderNames.map((name, i) => createAccount(phoneOf(firstBroker + i), `${name}代拍`)),
    ...traderNames.map((name, i) => createAccount(phoneOf(firstShopkeeper + i), `${name}掌柜`)),
  ]
  return new Map(all.map((account) => [account.userId, account]))
})

/** Returns the account of a phone number, and creates it if necessary. Undefined for numbers outside the sandbox's range. */
export function accountOfPhone(phone: string): Account | undefined {
  if (!phonePattern.test(phone)) return undefined
  const account = accounts.get(userIdOf(phone)) ?? createAccount(phone)
  accounts.set(account.userId, account)
  return account
}

/** The nickname, or a default for an account without one. */
export const nickNameOf = ({ nickName, phone }: Account) => nickName || `用户${phone.slice(-4)}`

/** Tokens contain the phone number, so that browsers stay signed in when the sandbox restarts. */
export const createToken = ({ phone, tokenVersion }: Account) => `sandbox.${phone}.${tokenVersion}.${crypto.randomUUID()}`

const endedTokens = state(() => new Set<string>())

export const endToken = (token: string) => endedTokens.add(token)

export function userOfToken(token: string | null | undefined): number {
  const [kind, phone = '', tokenVersion] = (token ?? '').split('.')
  const account = kind === 'sandbox' && !endedTokens.has(token ?? '') ? accountOfPhone(phone) : undefined
  return account && account.tokenVersion === Number(tokenVersion) ? account.userId : 0
}

/** Returns the signed-in account. Without a valid token the response is HTTP 403, which signs the client out. */
export function requireUser({ userId }: { userId: number }): Account {
  return accounts.get(userId) ?? refuse(403)
}

act('end sign-ins', ({ userId }) => {
  const account = accounts.get(userId)
  if (account) account.tokenVersion += 1
})
