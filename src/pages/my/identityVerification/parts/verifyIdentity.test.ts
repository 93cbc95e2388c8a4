/*
 * Runs verifyIdentity against prepared replies to the two certification requests and a mocked face
 * check, then compares the outcome. The table covers first attempts; the tests after it cover a
 * retry and a phone error.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { checkFace, PhoneError } from '@/platform/phone'
import { userApi, type CertifyResult } from '@/serve/user'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { verifyIdentity, type VerificationOutcome } from './verifyIdentity'

// Only checkFace is replaced. PhoneError stays the real class, so the `instanceof` check in
// verifyIdentity recognises the rejection used below.
vi.mock('@/platform/phone', async (original) => ({ ...(await original<object>()), checkFace: vi.fn() }))
// `void` matters: mockReset returns the mock, and Vitest would call a function returned from
// beforeEach as a cleanup.
beforeEach(() => void vi.mocked(checkFace).mockReset())

const person = { realName: '林远', idCard: '310101199001011234' }

// The last column counts face checks. It is 0 where the start yields no id, so the prepared code 2
// is not reached.
test.each<[string, Answer<string> | string, Answer<CertifyResult>, VerificationOutcome, number]>([
  ['a matching face', 'id', { code: 2 }, 'verified', 1],
  ['another face', 'id', { code: 1 }, 'failed', 1],
  ['a result without a code', 'id', {}, 'failed', 1],
  ['no response to the result request', 'id', noReply, 'unknown', 1],
  ['no response at the start', noReply, { code: 2 }, 'unknown', 0],
  ['a refusal', fail(500, '身份证号有误'), { code: 2 }, undefined, 0],
  ['a start without an id', '', { code: 2 }, undefined, 0],
])('verifyIdentity handles %s', async (_, id, result, outcome, checks) => {
  answer(userApi.getCertifyId, () => id as Answer<string>)
  answer(userApi.getCertifyResult, result)
  expect(await verifyIdentity(person, false)).toBe(outcome)
  expect(checkFace).toHaveBeenCalledTimes(checks)
})

test('a retry first reads the result of the previous check', async () => {
  // `started` must stay empty: a retry that finds a success requests no new id.
  const started = answer(userApi.getCertifyId, () => 'id' as Answer<string>)
  answer(userApi.getCertifyResult, { code: 2 })
  expect([await verifyIdentity(person, true), started]).toEqual(['verified', []])
})

test('a phone without face recognition returns "unable"', async () => {
  answer(userApi.getCertifyId, () => 'id' as Answer<string>)
  vi.mocked(checkFace).mockRejectedValue(new PhoneError(-1))
  expect(await verifyIdentity(person, false)).toBe('unable')
})
