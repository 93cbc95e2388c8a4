/*
 * Checks what createGroupShare sends for albums and posts, and how it judges a post whose response
 * was lost. The history and the chat clock are set by `play`; the clock stands at 100, so message
 * times of 99 and 101 fall before and after the request.
 */
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { setStorage } from '@/platform/storage'
import { userApi } from '@/serve/user'
import { answer, noReply, say } from '@/test-answers'
import { createGroupShare } from './createGroupShare'

/**
 * A message from the server in the name of user 5, who is also the logged-in user in `play`.
 */
const shared = (time: number, data: object, msgType = 98) => ({
  time,
  from: '5',
  type: 'custom',
  fromClientType: 'Server',
  attach: { msgType, data },
})

function play(history: object[]) {
  setStorage('token', 'token')
  setStorage('userId', 5)
  Object.assign(kits, { $UIKitNIM: { now: () => 100 }, $UIKitStore: { msgStore: { getHistoryMsgActive: () => Promise.resolve(history) } } })
}

test('an album is shared as a whole or as one of its groups of cards', async () => {
  play([])
  const sent = answer(userApi.shareUserInfo, say(''))
  const done = vi.fn()
  await createGroupShare({ item: '{}' }, done)(['1', '2'])
  // The item may be an object, as here, or JSON text, as above. Without a userId, the user's own
  // id '5' is sent.
  await createGroupShare({ userId: 6, item: { cabinetGroupID: 3 } }, done)(['1'])
  expect([sent, done.mock.calls.length]).toEqual([
    [
      { shareUserId: '5', targetTidS: ['1', '2'], cabinetGroupId: '' },
      { shareUserId: '6', targetTidS: ['1'], cabinetGroupId: '3' },
    ],
    2,
  ])
})

// The first row matches in time and id. The second has the right id but is older than the request,
// and the third has another post and a message without a notesId.
test.each([
  ['is the shared post', [shared(101, { notesId: 7 })], 1],
  ['is an earlier message', [shared(99, { notesId: 7 })], 0],
  ['is about something else', [shared(101, { notesId: 8 }), shared(101, {}, 101)], 0],
])('after a lost response, the latest message of the group %s', async (_, history, count) => {
  vi.useFakeTimers()
  play(history)
  const sent = answer(userApi.shareNotetoGroup, noReply)
  const done = vi.fn()
  const sharing = createGroupShare({ notesId: 7, userId: 6 }, done)(['1'])
  // Runs the waits that follow a lost response to their end, so that `sharing` can settle once
  // real timers are back.
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  await sharing
  expect([sent, done.mock.calls.length]).toEqual([[{ targetTidS: ['1'], notesId: 7 }], count])
  dialogs.questions[0]?.answer(true)
})
