// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import type { CabinetCard } from '@/serve/cabinet'
import { collector, seller } from '../accounts'
import { reset } from '../answer'
import { createTestBackend, tokenOf } from '../testBackend'
import { cardsOf } from '../cabinets'
import { send } from '../chat/messages'
import { messagesOf } from '../chat/state'
import { balanceOf, changeBalance } from '../money'
import './cabinets'
import './catalogue'
import './orders'
import './people'
import './signIn'
import './wallet'

// Vitest hoists this call above the imports, so the replacement is in place before the areas load
// the request module.
vi.mock('@/serve/request', () => import('../noRequests'))

/**
 * After the body, `ask` takes a phone number and then a token. Calls without them act as the
 * collector, as the comparisons with the collector's balance show.
 */
const ask = createTestBackend()

// The tests change balances, blacklists and sessions in shared state, so each needs a fresh start
// and none may rely on an earlier one.
beforeEach(reset)

test('a top-up that is paid twice is credited once', async () => {
  const before = balanceOf(collector, 'wallet')
  const { orderNo, buyerPayUrl } = (await ask('POST', '/api/v2/order/rechargeSubmit', { amount: 5000 })).data
  // Posts the same payment URL twice. The host is cut off because `ask` takes a path, but the
  // query has to stay with it.
  for (const _ of [1, 2]) await ask('POST', new URL(buyerPayUrl).pathname + new URL(buyerPayUrl).search)
  expect((await ask('GET', '/api/v1/user/balance')).data).toEqual({ availableBalance: before + 5000 })
  const entries: { orderNo?: string }[] = (await ask('POST', '/api/v2/order/withdrawHistory', { types: [4] })).data
  // `toMatchObject` also compares the array length, so a second ledger entry for this order would
  // fail the test even if the balance were right.
  expect(entries.filter((entry) => entry.orderNo === orderNo)).toMatchObject([{ addBalance: 5000, after: before + 5000, orderNo }])
  expect((await ask('GET', `/api/v2/order/${orderNo}`)).data.status).toBe(4)
  // The same order requested by another user is refused.
  expect((await ask('GET', `/api/v2/order/${orderNo}`, {}, '13800000002')).resultCode).toBe(500)
  expect(messagesOf(String(collector), 'p2p-10').at(-1)?.attach).toEqual({ msgType: 107, data: { amount: 5000, sellType: 3 } })
})

test('a user who is blocked in a profile cannot send chat messages until unblocked', async () => {
  // A function, so that `toThrow` can call it and catch the error. It is called again after
  // unblocking, with a fresh client id each time.
  const write = () =>
    send(String(seller), { idClient: crypto.randomUUID(), scene: 'p2p', to: String(collector), type: 'text', body: '在吗' })
  // The collector blocks the seller through the profile request, while `write` sends from the
  // seller to the collector. This shows that both areas use the same blacklist.
  const block = (black: boolean) => ask('POST', '/api/v2/userToUser/blackTargetUser', { black, toUserId: seller })
  expect((await block(true)).resultCode).toBe(200)
  expect(write).toThrow('拉黑')
  await block(false)
  expect(write().body).toBe('在吗')
})

test('payments above the balance or in fractions of a fen are refused', () => {
  const all = balanceOf(seller, 'wallet')
  // One fen more than the whole balance is the smallest payment that must fail.
  expect(() => changeBalance(seller, 'wallet', -all - 1, { type: 3 })).toThrow('余额不足')
  expect(() => changeBalance(seller, 'wallet', 0.5, { type: 3 })).toThrow('whole')
  // Makes sure that the refused calls left the balance untouched.
  expect(balanceOf(seller, 'wallet')).toBe(all)
})

test('a search returns only visible cards, filtered and sorted', async () => {
  const search = async (fields: object, phone?: string): Promise<CabinetCard[]> =>
    (await ask('POST', '/search/cabinetItem', { pageSize: 100, userID: collector, ...fields }, phone)).data.cardCabinet
  const hidden = cardsOf(collector).filter(({ switchSt }) => switchSt === 0)
  const all = await search({})
  // Without at least one hidden card, the comparison of the two viewers below would prove nothing.
  expect(hidden.length).toBeGreaterThan(0)
  expect(all).toHaveLength(cardsOf(collector).length)
  // The owner's search includes hidden cards; the same search by another user must be shorter by
  // exactly their number.
  expect(await search({}, '13800000002')).toHaveLength(all.length - hidden.length)

  const forSale = await search({ status: '0,1', switchSt: '5,7', type: 0, isGrade: 2, sortType: 'rmb_price', ascSort: 'desc' })
  // At least two results are needed for the check of the order to mean anything.
  expect(forSale.length).toBeGreaterThan(1)
  expect(forSale).toEqual(forSale.toSorted((a, b) => (b.rmbPrice ?? 0) - (a.rmbPrice ?? 0)))
  // Collects the cards that break any of the filters, so a failure lists the offending cards.
  // `isGrade: 2` must leave only cards without a grade.
  expect(forSale.filter(({ switchSt, status, type, grade }) => grade || status > 1 || type || ![5, 7].includes(switchSt))).toEqual([])
})

test('signing out ends only the current session', async () => {
  // Two sessions of one account: `here` signs out, and `there` must still work afterwards.
  const [here, there] = [tokenOf('13800000001'), tokenOf('13800000001')]
  const isSignedIn = async (token: string) => (await ask('GET', '/api/v1/user/info', {}, '', token)).resultCode === 200
  await ask('POST', '/api/v1/user/logout', {}, '', here)
  expect([await isSignedIn(here), await isSignedIn(there)]).toEqual([false, true])
})
