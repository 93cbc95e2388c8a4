/*
 * Tests saving a group's preferences, above all when several managers edit or the response is
 * lost, and the text of the group's QR code. The saving tests hand in their own readTeam, which
 * decides what the group looks like before and after the request. The sent jsonData is fed back as
 * the stored record to act out a save that did happen.
 */
import { encode } from 'uqr'
import { expect, test, vi } from 'vitest'
import type { ChosenPreference } from '@/components/group/groupPreference'
import { dialogs } from '@/platform/dialogs'
import type { TeamRecord } from '@/platform/im'
import { orderApi } from '@/serve/order'
import { settings } from '@/settings'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { saveGroupPreference } from './saveGroupPreference'
import { codeTextOf } from './shareGroup'

const option = (id: number) => ({ id, name: '全部' })
const cardData = {
  year: '',
  brand: '',
  setName: '',
  cardSet: '',
  rc: option(10_003),
  psa: option(30_003),
  auto: option(20_003),
  patch: option(50_003),
}
const preference: ChosenPreference = { sportList: [], playerList: [], cardData, comment: '周五拆卡' }

const team = { teamId: '5000001', intro: '旧的介绍' } as TeamRecord

test('saving keeps the changes of another manager to untouched fields, and saves nothing when the group cannot be read', async () => {
  const sent = answer(orderApi.updateGroupInfo)
  // Another manager has changed rc and the intro since the form was filled from `team`.
  const now = { ...team, serverExt: JSON.stringify({ cardData: { rc: { id: 10_001, name: '仅新秀' } } }), intro: '别人写的' }
  // The user changed just `auto`; the comment still equals the old intro, so it counts as
  // untouched.
  const mine = { ...preference, cardData: { ...cardData, auto: { id: 20_001, name: '签字' } }, comment: '旧的介绍' }
  expect(await saveGroupPreference(team, mine, async () => undefined)).toBeUndefined()
  expect(await saveGroupPreference(team, mine, async () => now)).toBe(true)
  // The single entry also proves that the unreadable group above caused no request. The intro is
  // the other manager's, not the older one in the form.
  expect(sent).toMatchObject([{ intro: '别人写的' }])
  expect(JSON.parse((sent[0] as { jsonData: string }).jsonData)).toMatchObject({ rookie: 10_001, auto: 20_001 })
})

// The function in each row builds the record that is read after the request. When the response is
// lost, a record equal to what was sent means true, one with the old intro false, and none at all
// undefined.
test.each<[string, Answer<unknown>, (saved: string) => Partial<TeamRecord> | undefined, isSaved: boolean | undefined]>([
  ['succeeded', {}, () => undefined, true],
  ['was refused', fail(500, '没有权限'), () => undefined, false],
  ['got no response but was saved', noReply, (serverExt) => ({ serverExt, intro: '周五拆卡' }), true],
  ['got no response and was not saved', noReply, (serverExt) => ({ serverExt, intro: '旧的介绍' }), false],
  ['got no response and cannot be checked', noReply, () => undefined, undefined],
])('a change that %s', async (_, reply, found, isSaved) => {
  const sent = answer(orderApi.updateGroupInfo, reply)
  // Returns the old team until a request has gone out, so one function serves both the read before
  // saving and the check after it.
  const ask = async () => (sent[0] ? (found((sent[0] as { jsonData: string }).jsonData) as TeamRecord | undefined) : team)
  vi.useFakeTimers()
  const saving = saveGroupPreference(team, preference, ask)
  await vi.advanceTimersByTimeAsync(5000)
  dialogs.questions[0]?.answer(false)
  vi.useRealTimers()
  expect(await saving).toBe(isSaved)
})

test('the text of a QR code escapes only characters that would end the URL, and fits into a QR code', () => {
  // The percent sign itself is escaped, so decoding gives back the same name. Quotes, braces and
  // Chinese characters stay as they are.
  expect(codeTextOf({ name: '100% 银折&#1+' })).toBe(`${settings.siteBase}/groupShare.html?groupInfo={"name":"100%25%20银折%26%231%2B"}`)
  // Each of these characters takes 3 bytes as it is and 9 when percent-encoded: 600 bytes fit at
  // level Q, while 1800 would exceed its limit of 1663.
  expect(() => encode(codeTextOf({ intro: '拆'.repeat(200) }), { ecc: 'Q' })).not.toThrow()
})
