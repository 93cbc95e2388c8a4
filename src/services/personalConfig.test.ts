/*
 * Drives the load, merge and write cycle against `server`, a variable that plays the backend's
 * record. The default answers read from it and write to it, so a test assigns `server` to act as
 * another phone, and swaps an answer to lose a reply or refuse a request. Each test starts as user
 * 1 with one tag and broker 3 hidden.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { setStorage } from '@/platform/storage'
import { userApi, type PersonalSettings, type PreferenceTag } from '@/serve/user'
import { answer, fail, hold, noReply } from '@/test-answers'
import { resetAccount } from './account'
import { flushPersonalConfig, loadPersonalConfig, saveTags, saveTagsSoon, toggleHiddenAgent } from './personalConfig'
import { useUserStore } from '@/store/user'

let server: PersonalSettings | undefined

const tag = (name: string) => ({ name, checked: true })

/**
 * With `server` undefined, jsonData is undefined too, and readSettings turns that into no tags and
 * an empty broker list.
 */
const stored = () => ({ jsonData: server && JSON.stringify(server) })

const takeWrites = () =>
  answer(userApi.setUserPersonalConfig, ({ jsonData = '' }) => {
    server = JSON.parse(jsonData)
  })

function signIn(userId: number) {
  setStorage('token', `token-${userId}`)
  setStorage('userId', userId)
}

beforeEach(() => {
  setActivePinia(createPinia())
  // The pending change and the debounce belong to the module and outlast a new Pinia, so the reset
  // must drop what the previous test left unsaved.
  resetAccount()
  signIn(1)
  server = { tags: [tag('签字')], blackAgentIds: '3' }
  answer(userApi.getUserPersonalConfig, stored)
  takeWrites()
})

test('parallel writes keep the changes of all', async () => {
  // The page did not know yet that broker 3 is hidden.
  await Promise.all([toggleHiddenAgent(4), saveTags([tag('PSA10')], []), toggleHiddenAgent('3')])
  // Added entries go to the front: hiding 4 turns "3" into "4,3", and hiding 3 then gives "3,4".
  expect(server).toEqual({ tags: [tag('PSA10'), tag('签字')], blackAgentIds: '3,4' })
  expect(useUserStore()).toMatchObject({ auctionTags: server?.tags, blackAgentIds: '3,4' })
})

test('keeps brokers that another phone has hidden or shown', async () => {
  await loadPersonalConfig()
  server = { tags: [], blackAgentIds: '3,5,4' }
  // The store still has "3", so the first call hides 4, which the server has already, and gives
  // "4,3,5". The store takes that over, so the second call finds 3 hidden and removes it.
  expect([await toggleHiddenAgent(4), await toggleHiddenAgent('3')]).toEqual([true, true])
  expect(server).toEqual({ tags: [], blackAgentIds: '4,5' })
})

test('keeps tags that another phone has added, removed or switched', async () => {
  const [signed, rookie, graded] = ['签字', '新秀', 'PSA10'].map(tag) as [PreferenceTag, PreferenceTag, PreferenceTag]
  const off = { ...signed, checked: false }
  server = { tags: [off, graded], blackAgentIds: '3' }
  // Quick taps are saved as one change.
  saveTagsSoon([tag('球衣'), signed, rookie], [signed, rookie])
  // The first `before` is kept, so both calls become one change: 球衣 added, 新秀 removed. 签字 is equal
  // before and after it, so the server's unchecked state stays.
  expect(await saveTags([tag('球衣'), signed], [tag('球衣'), signed, rookie])).toBe(true)
  expect(server).toEqual({ tags: [tag('球衣'), off, graded], blackAgentIds: '3' })
})

test('a late read does not undo a newer change', async () => {
  await loadPersonalConfig()
  const reads = hold(userApi.getUserPersonalConfig)
  const loading = loadPersonalConfig()
  saveTagsSoon([], [tag('签字')])
  await reads.release(stored())
  // The tap came during the read, so the loaded record is merged with it before it is returned.
  // The server keeps the tag until the flush.
  expect(await loading).toEqual({ tags: [], blackAgentIds: '3' })
  answer(userApi.getUserPersonalConfig, stored)
  await flushPersonalConfig()
  expect(server).toEqual({ tags: [], blackAgentIds: '3' })
})

test('saves nothing when the record cannot be loaded', async () => {
  answer(userApi.getUserPersonalConfig, fail(500))
  expect([await saveTags([], [tag('签字')]), await toggleHiddenAgent(4), await loadPersonalConfig()]).toEqual([false, false, undefined])
  expect(server).toEqual({ tags: [tag('签字')], blackAgentIds: '3' })
})

test('a broker counts as hidden when the server has saved it, even if the reply was lost', async () => {
  await loadPersonalConfig()
  // A refusal with a message is final. Without any reply, toggleHiddenAgent reads the record again
  // and lets its content decide, so the same lost reply gives false or true below.
  answer(userApi.setUserPersonalConfig, fail(500, '系统繁忙'))
  expect([await toggleHiddenAgent(4), useUserStore().blackAgentIds]).toEqual([false, '3'])
  answer(userApi.setUserPersonalConfig, noReply)
  expect([await toggleHiddenAgent(4), useUserStore().blackAgentIds]).toEqual([false, '3'])
  answer(userApi.setUserPersonalConfig, ({ jsonData = '' }) => {
    server = JSON.parse(jsonData)
    return noReply
  })
  expect([await toggleHiddenAgent(4), useUserStore().blackAgentIds]).toEqual([true, '4,3'])
})

test('"hide" on an open menu never shows a broker again, even if the configuration has changed meanwhile', async () => {
  await loadPersonalConfig()
  // Without `true`, the call would find 3 hidden in the store and show it again.
  expect([await toggleHiddenAgent(3, true), server?.blackAgentIds]).toEqual([true, '3'])
})

test('a change without a reply is sent again', async () => {
  await loadPersonalConfig()
  answer(userApi.setUserPersonalConfig, noReply)
  expect(await saveTags([tag('新秀')], [tag('签字')])).toBe(false)
  takeWrites()
  expect((await loadPersonalConfig())?.tags).toEqual([tag('新秀')])
  expect(await flushPersonalConfig()).toBe(true)
  expect(server?.tags).toEqual([tag('新秀')])
})

test('a tag can be removed after the reply to adding it was lost', async () => {
  await loadPersonalConfig()
  answer(userApi.setUserPersonalConfig, ({ jsonData = '' }) => {
    server = JSON.parse(jsonData)
    return noReply
  })
  await saveTags([tag('新秀'), tag('签字')], [tag('签字')])
  takeWrites()
  // The pending `before` is still 签字 alone, which equals the new tags, so these two show no
  // change. The removal is noticed because prepareUpdate also remembers the form sent in between,
  // which had 新秀.
  saveTagsSoon([tag('签字')], [tag('新秀'), tag('签字')])
  expect((await loadPersonalConfig())?.tags).toEqual([tag('签字')])
  await flushPersonalConfig()
  expect(server).toEqual({ tags: [tag('签字')], blackAgentIds: '3' })
})

test('another account gets only its own tags', async () => {
  await loadPersonalConfig()
  saveTagsSoon([tag('新秀')], [])
  resetAccount()
  signIn(2)
  server = undefined
  // If the change of user 1 were still pending, this would write it into the record of user 2.
  await flushPersonalConfig()
  expect(await loadPersonalConfig()).toEqual({ tags: [], blackAgentIds: '' })
  expect(server).toBeUndefined()
})
