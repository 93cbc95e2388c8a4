/*
 * Calls switchPraise with prepared backend answers and compares the state it returns for display.
 * Undefined means that there is no new state to show, as after a refusal or when the outcome is
 * unknown.
 */
import { expect, test } from 'vitest'
import { cardApi } from '@/serve/card'
import { answer, fail, noReply, say } from '@/test-answers'
import { switchPraise } from './praise'

// A missing count is taken as 0, so a like gives 1, and taking one back gives 0 instead of -1.
test.each([
  ['the count that the backend names', { isLike: false, notesLikeCount: 4 }, 9, { isLike: true, notesLikeCount: 9 }],
  ['one more where it names none', {}, undefined, { isLike: true, notesLikeCount: 1 }],
  ['never less than nobody', { isLike: true }, undefined, { isLike: false, notesLikeCount: 0 }],
  ['nothing after a refusal', { isLike: true, notesLikeCount: 4 }, fail(500, '帖子已删除'), undefined],
])('a like ends with %s', async (_, before, reply, after) => {
  answer(cardApi.praiseNotes, reply ?? say(''))
  expect(await switchPraise(1, before)).toEqual(after)
})

test('a like that another phone had given already is shown as taken back', async () => {
  // A new like would have made 5 of the 4, so the tap removed the one from the other phone, as the
  // post's details confirm.
  answer(cardApi.praiseNotes, 4)
  answer(cardApi.getNotesDetail, { notesId: 3, isLike: false, notesLikeCount: 4 })
  expect(await switchPraise(3, { isLike: false, notesLikeCount: 4 })).toEqual({ isLike: false, notesLikeCount: 4 })
})

test('after no reply the post is read, and nothing is sent again before it could be', async () => {
  const sent = answer(cardApi.praiseNotes, noReply)
  answer(cardApi.getNotesDetail, noReply)
  expect(await switchPraise(2, { notesLikeCount: 4 })).toBeUndefined()
  answer(cardApi.getNotesDetail, { notesId: 2, isLike: true, notesLikeCount: 5 })
  // The first call left the outcome open, so this one must read the post before it sends. It finds
  // the like in place, and sending again would take it back.
  expect(await switchPraise(2, { notesLikeCount: 4 })).toEqual({ isLike: true, notesLikeCount: 5 })
  expect(sent).toHaveLength(1)
})
