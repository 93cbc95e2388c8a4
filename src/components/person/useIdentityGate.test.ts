/*
 * Runs one gate through its outcomes in order: no reply, an unverified user who declines, one
 * without a text, and a verified one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { userApi } from '@/serve/user'
import { useUserStore } from '@/store/user'
import { answer, noReply } from '@/test-answers'
import { useIdentityGate } from './useIdentityGate'

/**
 * `vi.mock` is moved above the imports, so the spy it returns must be hoisted as well.
 */
const open = vi.hoisted(() => vi.fn())
vi.mock('@/platform/pages', () => ({ usePage: () => ({ open }), topPage: vi.fn() }))

beforeEach(() => setActivePinia(createPinia()))

const text = '需实名认证后才能保存'

test('sends only unverified users to the verification, after a question if there is a text', async () => {
  answer(userApi.getCertifyResult, noReply)
  expect([await useIdentityGate(text).pass(), dialogs.questions]).toEqual([false, []])

  answer(userApi.getCertifyResult, { code: 1 })
  expect([await useIdentityGate(text).pass(), dialogs.questions[0]?.content]).toEqual([false, text])
  dialogs.questions[0]?.answer(false)
  // `pass` doesn't wait for the user's answer, so the test waits until the question has gone
  // before checking that no page opened.
  await vi.waitFor(() => expect(dialogs.questions).toEqual([]))
  expect(open).not.toHaveBeenCalled()
  expect(await useIdentityGate().pass()).toBe(false)
  expect(open).toHaveBeenCalledWith('/pages/my/identityVerification/index')

  const asked = answer(userApi.getCertifyResult, { code: 2 })
  expect(await useIdentityGate(text).pass()).toBe(true)
  // A verified status in the store lets `pass` return before its request, so the count stays at 1.
  useUserStore().setUserConfig({ certifyStatus: 2 })
  expect([await useIdentityGate(text).pass(), asked.length]).toEqual([true, 1])
})
