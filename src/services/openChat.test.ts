/*
 * Tests `openChat` with a fake page and a fake chat store that write to one list, `steps`. The
 * shared list shows the order of selecting a chat and opening its page, which separate mocks would
 * not.
 */
import { afterEach, expect, test } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import type { Moves } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'
import { openChat } from './openChat'

const steps: unknown[] = []
const page = { open: async (...target: unknown[]) => void steps.push(target) } as unknown as Moves

afterEach(() => {
  // Emptied in place, because the fake page and store keep pushing to this same array.
  steps.length = 0
  removeStorage('token')
  delete kits.$UIKitStore
})

test('a chat is selected before its page opens, and two quick taps open it once', async () => {
  setStorage('token', 'a')
  Object.assign(kits, { $UIKitStore: { uiStore: { selectSession: async (id: string) => void steps.push(id) } } })
  // The taps overlap, so the second must not add steps of its own. A plain number becomes a `p2p-`
  // session id.
  await Promise.all([openChat(page, 10002, { tradeType: 1 }), openChat(page, 10002, { tradeType: 1 })])
  await openChat(page, 'team-5000001')
  const chat = '/pages/message/chat/index'
  expect(steps).toEqual([
    'p2p-10002',
    [chat, { tradeType: 1, sessionId: 'p2p-10002' }],
    'team-5000001',
    [chat, { sessionId: 'team-5000001' }],
  ])
})

test('opens the sign-in page when signed out, and the chat also before the chat store exists', async () => {
  expect(await openChat(page, 10002)).toBe(false)
  expect(steps).toEqual([['/pages/login/index']])
  expect(dialogs.toast?.text).toContain('登录')
  setStorage('token', 'a')
  // With no store the selection is skipped, so the chat's page is the only new step.
  expect(await openChat(page, 10002)).toBe(true)
  expect(steps[1]).toEqual(['/pages/message/chat/index', { sessionId: 'p2p-10002' }])
})
