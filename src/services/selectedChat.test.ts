/*
 * Calls the show and hide hooks of useSelectedChat directly, in place of a real page, and reads
 * the selected session from the chat store after each step.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { kits, stopChat } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { getChatStore } from './chatCall'
import { useSelectedChat } from './selectedChat'

const hooks = vi.hoisted(() => ({ show: () => {}, hide: () => {} }))
vi.mock('@/platform/pages', async (load) => ({
  ...(await load<object>()),
  usePage: () => ({
    onTop: { value: true },
    onShow: (show: () => void) => (hooks.show = show),
    onHide: (hide: () => void) => (hooks.hide = hide),
  }),
}))

afterEach(() => {
  stopChat()
  delete kits.$UIKitStore
})

test('a chat is selected while its page is on top, and does not deselect the next one', () => {
  setStorage('token', 'a')
  setStorage('userId', 5)
  expect(getChatStore()).toBeUndefined()
  useSelectedChat('p2p-1')
  // The store doesn't exist until useSelectedChat has prepared it for user 5.
  const ui = getChatStore()?.uiStore
  hooks.show()
  expect(ui?.selectedSession).toBe('p2p-1')
  hooks.hide()
  expect(ui?.selectedSession).toBe('')
  hooks.show()
  void ui?.selectSession('p2p-2')
  // The next chat has already taken the selection, so the hook finds an id other than p2p-1 and
  // leaves it alone.
  hooks.hide()
  expect(ui?.selectedSession).toBe('p2p-2')
})
