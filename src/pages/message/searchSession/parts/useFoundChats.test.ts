/*
 * Runs a keyword search against a fake chat client that serves two pages of messages, then checks
 * the resulting chats and the requests sent. The pages mix scenes and repeat ids, so filtering,
 * grouping and paging are exercised together.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { kits, type ChatClient, type IMMessage } from '@/platform/im'
import { useFoundChats } from './useFoundChats'

vi.mock('@/platform/pages', async (original) => ({ ...(await original<object>()), usePage: () => ({ onTop: { value: true } }) }))

/**
 * The id comes from the time alone, so two messages with equal times count as the same message.
 */
const write = (time: number, sessionId: string) =>
  ({ idClient: `m${time}`, time, sessionId, scene: sessionId.split('-')[0], from: '8', to: '5' }) as IMMessage

test('matches of the requested scene are grouped by chat over all pages, without duplicates', async () => {
  setActivePinia(createPinia())
  // Fifty messages fill the requested page size, with times from 1000 down to 951. The ids 7, 10,
  // 11 and 12 have the right scene, yet the expected rows hold none of them.
  const first = Array.from({ length: 50 }, (_, n) => write(1000 - n, n < 2 ? 'p2p-8' : n < 6 ? `p2p-${[7, 10, 11, 12][n - 2]}` : 'team-1'))
  const pages = [first, [write(951, 'p2p-8'), write(999, 'p2p-8'), write(940, 'p2p-9'), write(930, 'p2p-8')]]
  const ftsCloudMsgLogsAggWithSession = vi.fn(async () => pages.shift() ?? [])
  kits.$UIKitNIM = {
    msgLog: { ftsCloudMsgLogsAggWithSession },
    user: { getUsersNameCardFromServer: async () => [] },
    connectState: { value: 'connected' },
  } as unknown as ChatClient

  const scope = effectScope()
  const found = scope.run(() => useFoundChats('p2p'))
  await found?.search('  ')
  expect([found?.list.state, ftsCloudMsgLogsAggWithSession.mock.calls]).toEqual(['empty', []])

  await found?.search('新秀')
  await found?.list.loadMore()
  expect(found?.list.rows.map(({ sessionId, messages }) => `${sessionId} ${messages.length}`)).toEqual(['p2p-8 4', 'p2p-9 1'])
  expect(ftsCloudMsgLogsAggWithSession.mock.calls).toEqual([
    [{ sessionLimit: 50, toTime: 0, keyword: '新秀' }],
    [{ sessionLimit: 50, toTime: 952, keyword: '新秀' }],
  ])
  // The client is module state, so it is reset along with the scope.
  scope.stop()
  kits.$UIKitNIM = undefined
})
