import { afterEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import type { Moves } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'
import { openChat, useSelectedChat } from './openChat'

const hooks = vi.hoisted(() => ({ show: () => {}, hide: () => {} }))
vi.mock('@/platform/pages', () => ({
  topPage: vi.fn(),
  usePage: () => ({ onTop: { value: true }, onShow: (show: () => void) => (hooks.show = show), onHide: (hide: () => void) => (hooks.hide = hide) }),
}))

const steps: unknown[] = []
const page = { open: async (...target: unknown[]) => void steps.push(target) } as unknown as Moves

afterEach(() => {
  steps.length = 0
  removeStorage('token')
  delete kits.$UIKitStore
})

test('a chat is selected before its page opens, once for two taps', async () => {
  setStorage('token', 'a')
  Object.assign(kits, { $UIKitStore: { uiStore: { selectSession: async (id: string) => void steps.push(id) } } })
  await Promise.all([openChat(page, 10002, { tradeType: 1 }), openChat(page, 10002, { tradeType: 1 })])
  await openChat(page, 'team-5000001')
  const chat = '/pages/message/chat/index'
  expect(steps).toEqual(['p2p-10002', [chat, { tradeType: 1, sessionId: 'p2p-10002' }], 'team-5000001', [chat, { sessionId: 'team-5000001' }]])
})

test('who is signed out comes to the sign-in page; without a chat service nothing opens, and both are told', async () => {
  expect(await openChat(page, 10002)).toBe(false)
  expect(steps).toEqual([['/pages/login/index']])
  expect(dialogs.toast?.text).toContain('登录')
  setStorage('token', 'a')
  expect(await openChat(page, 10002)).toBe(false)
  expect(steps).toHaveLength(1)
  expect(dialogs.toast?.text).toContain('连接')
})

test('a chat is the selected one while its page is on top, and leaves that to the next one', () => {
  const uiStore = { selectedSession: '', selectSession: async (id: string) => void (uiStore.selectedSession = id) }
  Object.assign(kits, { $UIKitStore: { uiStore } })
  useSelectedChat('p2p-1')
  hooks.show()
  expect(uiStore.selectedSession).toBe('p2p-1')
  hooks.hide()
  expect(uiStore.selectedSession).toBe('')
  hooks.show()
  uiStore.selectedSession = 'p2p-2'
  hooks.hide()
  expect(uiStore.selectedSession).toBe('p2p-2')
})
