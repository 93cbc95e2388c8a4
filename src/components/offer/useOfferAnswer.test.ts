/*
 * Checks what the user learns when the response to an offer or an answer is lost. Both sending
 * calls get no reply, and the mocked lookups then supply what the server has saved. Each case ends
 * in one of two ways: `done` is called, or a question tells what was found instead.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { ebayBuyer, orderApi, type OfferBid } from '@/serve/order'
import { answer, noReply } from '@/test-answers'
import { useOfferAnswer } from './useOfferAnswer'

beforeEach(() => {
  vi.useFakeTimers()
  setStorage('token', 'x')
  setStorage('userId', 5)
})
afterEach(() => vi.useRealTimers())

const row = (auctionOfferDetailId: number, userId: number, price: number, status: number): OfferBid => ({
  auctionOfferDetailId,
  userId,
  price,
  status,
  createdAt: '',
})
const theirs = row(1, 8, 80, 3)

// Rows are newest first, and own prices are searched only above the answered row. Accepting
// changes that row itself, so an agreement found at index 0 with id 1 is the user's; a newer
// agreed row at 90 means another price.
test.each<[string, Parameters<ReturnType<typeof useOfferAnswer>>[0], OfferBid[], string | undefined]>([
  ['was saved', { kind: 'offer', rowId: 1, price: 70 }, [row(2, 5, 70, 1), theirs], undefined],
  ['was replaced by another price', { kind: 'offer', rowId: 1, price: 70 }, [row(2, 5, 75, 1), theirs], '您已报价￥75.00'],
  ['was an accepted agreement', { kind: 'agree', rowId: 1 }, [{ ...theirs, status: 2 }], undefined],
  ['was an agreement that never arrived', { kind: 'agree', rowId: 1 }, [theirs], '请核对后再决定是否重试'],
  ['was an agreement to another price', { kind: 'agree', rowId: 1 }, [row(2, 8, 90, 2), theirs], '双方已按￥90.00成交'],
])('an answer with a lost response that %s', async (_, sent, rows, told) => {
  const done = vi.fn()
  answer(orderApi.quoteBid, noReply)
  answer(orderApi.quoteAgree, noReply)
  answer(orderApi.getQuoteBidHist, rows as never)
  void useOfferAnswer({ offerId: 3, done })(sent)
  await vi.runAllTimersAsync()
  const question = dialogs.questions.at(-1)
  expect([done.mock.calls.length, question?.content]).toEqual(told ? [0, told] : [1, undefined])
  // Closes the question, since later cases in the table expect to find none.
  question?.answer(true)
})

// The eBay price is 30, so an agreement matches a last price of 30 but not 25. An offer sends 40
// and needs 40 back. A missing last price stands for a refusal, and an offer still needing an
// answer means nothing was saved.
test.each<['offer' | 'refuse' | 'agree', boolean, number | undefined, string | undefined]>([
  ['agree', false, 30, undefined],
  ['agree', false, 25, '您已报价$25.00'],
  ['offer', false, 40, undefined],
  ['offer', false, undefined, '您已拒绝该报价'],
  ['refuse', false, undefined, undefined],
  ['refuse', true, undefined, '请核对后再决定是否重试'],
])('on eBay "%s" with a lost response, still needs an answer: %s, last price: %s', async (kind, isNeedAnswer, said, told) => {
  const done = vi.fn()
  answer(orderApi.quoteBid, noReply)
  answer(orderApi.quoteAgree, noReply)
  answer(orderApi.queryOwnerEbayOffer, { data: [{ auctionOfferDetailID: 4, ebayOfferUsdPrice: 30, isNeedAnswer }] })
  answer(orderApi.queryEbayAndOwnerSessionOffer, {
    data: [
      { offerUserId: 5, ebayOfferUsdPrice: said },
      { offerUserId: ebayBuyer, ebayOfferUsdPrice: 30 },
    ],
  })
  void useOfferAnswer({ offerId: 3, buyerId: ebayBuyer, done })({ kind, rowId: 4, ...(kind === 'offer' && { price: 40 }) })
  await vi.runAllTimersAsync()
  const question = dialogs.questions.at(-1)
  expect([done.mock.calls.length, question?.content]).toEqual(told ? [0, told] : [1, undefined])
  question?.answer(true)
})
