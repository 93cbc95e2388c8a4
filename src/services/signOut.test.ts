/*
 * Fills storage and the stores with data of account 7, runs signOut and checks what remains.
 * Success removes personal data, a refusal changes nothing, and after a lost reply the account is
 * queried to find out whether the token still holds. Two navigation doubles show who moved the
 * user: page is the one handed to signOut, appMoves the one for the whole app.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Moves } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { userApi, userLogout } from '@/serve/user'
import { useCardMsgStore } from '@/store/cardMsg'
import { useSessionStore } from '@/store/session'
import { useUserStore } from '@/store/user'
import { answer, fail, noReply, refuse, say } from '@/test-answers'
import { signOut } from './signOut'

const { badges, appMoves } = vi.hoisted(() => ({ badges: [] as (string | undefined)[], appMoves: { relaunch: vi.fn() } }))
vi.mock('@/platform/pages', () => ({
  appMoves,
  topPage: vi.fn(),
  tabBar: { setBadge: (index: number, text?: string) => (badges[index] = text) },
}))

const page = { relaunch: vi.fn() }
/**
 * With a code the account is deleted, without one the user is only signed out.
 */
const leave = (smsCode?: string) => signOut(page as unknown as Moves, smsCode)
const personal = ['token', 'refreshToken', 'lastRefreshed', 'userInfo', 'userCardInfo', 'userId', 'IMToken', 'recommendStatus']

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  // The last two keys are kept out of the personal list because they must survive.
  for (const key of [...personal, 'getServerTimeStatus', 'curUserId']) setStorage(key, '7')
  const user = useUserStore()
  user.setUserConfig({ userId: 7, nickName: '林远' })
  user.setIMWelComeInfo(0, { chatType: 0, chatContent: '你好' })
  user.setBlackAgentIds('3')
  user.setAuctionTags([{ id: 1, name: '新秀' } as never])
  user.setAliPayAccounts([{ aliPayLogonId: '1', name: '林远' }])
  useCardMsgStore().setOrderTypeCard('1-7', { time: 1, jsonData: '深圳市南山区' })
  useSessionStore().setSession([{ id: 'p2p-8', scene: 'p2p', to: '8', unread: 4, updateTime: 1 }])
  useSessionStore().setSessionUnread('auction', { unPayTotalCount: 2 })
  badges.fill('4', 1, 4)
})

test.each([
  ['signing out', undefined, '/pages/appHome/index'],
  ['deleting the account', '123456', '/pages/login/index'],
])('%s removes the data of the account and keeps the settings of the device', async (_, smsCode, target) => {
  answer(userLogout, say('已退出登录'))
  const cancelled = answer(userApi.cancelUser, say('账号已注销'))
  await leave(smsCode)
  // The array collects the arguments of each cancelUser call, so it must stay empty for a plain
  // sign-out.
  expect(cancelled).toEqual(smsCode ? [{ smsCode }] : [])
  expect(personal.map((key) => getStorage(key)).filter(Boolean)).toEqual([])
  // curUserId stays, so that the next sign-in can tell whether the same account has come back.
  expect([getStorage('getServerTimeStatus'), getStorage('curUserId')]).toEqual(['7', '7'])
  expect(useUserStore()).toMatchObject({
    userInfo: null,
    userConfig: {},
    IMWelComeInfo: {},
    blackAgentIds: '',
    auctionTags: [],
    aliPayAccounts: [],
  })
  expect(useCardMsgStore().orderTypeCard).toEqual({})
  const { orderedP2PSessions, unReadCount } = useSessionStore()
  expect([orderedP2PSessions, unReadCount]).toEqual([[], { p2p: 0, team: 0, auction: {} }])
  expect(badges.filter(Boolean)).toEqual([])
  expect(page.relaunch.mock.calls).toEqual([[target]])
})

// The refused code must stop signOut before it removes data or leaves the page.
test('a refusal leaves everything as it was', async () => {
  answer(userApi.cancelUser, fail(500, '验证码错误'))
  await leave('1')
  expect([getStorage('token'), useUserStore().userConfig.nickName, page.relaunch.mock.calls]).toEqual(['7', '林远', []])
})

test.each([
  ['still accepts the token', { userId: 7 }, '7'],
  ['rejects the token', refuse(403), undefined],
])('after a lost reply, checks the account: the backend %s', async (_, account, token) => {
  // Without a reply nobody knows whether the backend has ended the session, so the answer to
  // getUserInfo decides.
  answer(userLogout, noReply)
  answer(userApi.getUserInfo, account)
  await leave()
  expect(getStorage('token')).toBe(token)
  // An accepted token keeps the user where they are. A rejected one opens the sign-in page through
  // appMoves.
  expect(appMoves.relaunch.mock.calls).toEqual(token ? [] : [['/pages/login/index']])
})
