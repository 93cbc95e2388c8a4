/*
 * Checks which of three ways `openGrading` takes for a given configuration reply: the web page,
 * the staff chat or customer service. All three destinations are replaced by mocks, so a case
 * passes only if its own way was taken and the others were left alone. Both kinds of failed
 * request must end like an empty configuration.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { confirm } from '@/platform/dialogs'
import { openWechatService } from '@/platform/outside'
import type { Moves } from '@/platform/pages'
import { configApi, type CustomerServiceLinks } from '@/serve/config'
import { toQiyu } from '@/services/customerService'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { openGrading } from './openGrading'

vi.mock('@/services/customerService', () => ({ toQiyu: vi.fn() }))
vi.mock('@/platform/outside', () => ({ openWechatService: vi.fn() }))
vi.mock('@/platform/dialogs', async (original) => ({ ...(await original<object>()), confirm: vi.fn(() => Promise.resolve(true)) }))
// Clears the recorded calls but keeps the implementations, so counts start at zero while `confirm`
// still answers true.
beforeEach(() => void vi.clearAllMocks())

const url = 'https://grading.example/start?from=app&lang=zh#top'
const people = 'https://work.example/kf/1'

// The first row has both links, which shows that the web page takes precedence over staff.
test.each<[string, Answer<CustomerServiceLinks>, 'page' | 'people' | 'service']>([
  ['a web page and staff', { customeKVTUrl: url, customerWeChat: people }, 'page'],
  ['staff at WeChat Work', { customerWeChat: people }, 'people'],
  ['neither', {}, 'service'],
  ['a refusal', fail(500), 'service'],
  ['no response', noReply, 'service'],
])('openGrading with %s', async (_, links, way) => {
  answer(configApi.appKVConfig, links)
  const open = vi.fn()
  await openGrading({ open } as unknown as Moves)
  expect(open.mock.calls).toEqual(way === 'page' ? [['/pages/pay/payWeb', { url, title: '我要评级' }]] : [])
  expect([confirm, openWechatService, toQiyu].map((called) => vi.mocked(called).mock.calls.length)).toEqual([
    Number(way === 'people'),
    Number(way === 'people'),
    Number(way === 'service'),
  ])
})
