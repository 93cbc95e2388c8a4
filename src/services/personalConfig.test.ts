import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setStorage } from '@/platform/storage'
import type { PersonalSettings } from '@/serve/user'
import { http, type RequestOptions } from '@/utils/request'
import { resetAccount } from './account'
import { flushPersonalConfig, loadPersonalConfig, saveTags, saveTagsSoon, toggleHiddenAgent } from './personalConfig'
import { useUserStore } from '@/store/user'

vi.mock('@/utils/request', () => ({ http: vi.fn() }))

let server: PersonalSettings | undefined
let isReadable: boolean
let whenRead: Promise<unknown>

const tag = (name: string) => ({ name, checked: true })

async function answer({ method, data }: RequestOptions) {
  if (method === 'GET') {
    const jsonData = server && JSON.stringify(server)
    await whenRead
    return { resultCode: isReadable ? 200 : 500, message: '', data: { jsonData } }
  }
  server = JSON.parse((data as { jsonData: string }).jsonData) as PersonalSettings
  return { resultCode: 200, message: '', data: null }
}

function signIn(userId: number) {
  setStorage('token', `token-${userId}`)
  setStorage('userId', userId)
}

beforeEach(() => {
  setActivePinia(createPinia())
  resetAccount()
  signIn(1)
  server = { tags: [tag('签字')], blackAgentIds: '3' }
  isReadable = true
  whenRead = Promise.resolve()
  vi.mocked(http).mockImplementation(answer)
})

test('every writer keeps what the others wrote', async () => {
  await Promise.all([toggleHiddenAgent(4), saveTags([tag('PSA10')]), toggleHiddenAgent('3')])
  expect(server).toEqual({ tags: [tag('PSA10'), tag('签字')], blackAgentIds: '4' })
  expect(useUserStore()).toMatchObject({ auctionTags: server?.tags, blackAgentIds: '4' })
})

test('a late read does not undo a newer change', async () => {
  await loadPersonalConfig()
  let reply: (value?: unknown) => void = () => undefined
  whenRead = new Promise((resolve) => (reply = resolve))
  const loading = loadPersonalConfig()
  saveTagsSoon([])
  reply()
  expect(await loading).toEqual({ tags: [], blackAgentIds: '3' })
  await flushPersonalConfig()
  expect(server).toEqual({ tags: [], blackAgentIds: '3' })
})

test('nothing is written over what could not be read', async () => {
  isReadable = false
  expect([await saveTags([]), await toggleHiddenAgent(4), await loadPersonalConfig()]).toEqual([false, false, undefined])
  expect(server).toEqual({ tags: [tag('签字')], blackAgentIds: '3' })
})

test('a change without an answer goes out again', async () => {
  await loadPersonalConfig()
  vi.mocked(http).mockResolvedValueOnce(undefined)
  expect(await saveTags([tag('新秀')])).toBe(false)
  expect((await loadPersonalConfig())?.tags).toEqual([tag('新秀')])
  expect(await flushPersonalConfig()).toBe(true)
  expect(server?.tags).toEqual([tag('新秀')])
})

test('another account starts with its own, or with none', async () => {
  await loadPersonalConfig()
  saveTagsSoon([tag('新秀')])
  resetAccount()
  signIn(2)
  server = undefined
  await flushPersonalConfig()
  expect(await loadPersonalConfig()).toEqual({ tags: [], blackAgentIds: '' })
  expect(server).toBeUndefined()
})
