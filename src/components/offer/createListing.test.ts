/*
 * Checks what a listing action concludes when the reply to its request is lost and the card has to
 * be looked up instead. Stubbed replies describe the card and its current price; the outcome is
 * either a finished listing or a question to the user.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { cabinetApi, type CabinetCard } from '@/serve/cabinet'
import { orderApi, type OfferListing } from '@/serve/order'
import { answer, noReply } from '@/test-answers'
import { createListing } from './createListing'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each<[string, Partial<CabinetCard>, number, string | undefined]>([
  ['is listed', { status: 1, offerId: 8 }, 120, undefined],
  ['is listed at another price', { status: 1, offerId: 8 }, 99, '卡片已按￥99.00上架'],
  ['can only be exchanged', { status: 1 }, 120, '请核对后再决定是否重试'],
  ['is not listed', { status: 0 }, 120, '请核对后再决定是否重试'],
])('after a lost response the card %s', async (_, card, rmbPrice, told) => {
  const listed = vi.fn()
  answer(orderApi.toQuotedCards, noReply)
  answer(cabinetApi.getCardLibraryDetail, card as CabinetCard)
  answer(orderApi.getQuoteCardDetail, { rmbPrice } as OfferListing)
  // Not awaited, because in the rows with a question the action may still be waiting for its
  // answer. 12_000 fen are the 120 yuan of the rows, so 99 counts as another price.
  void createListing(0, listed)({ cabinetId: 5, offerType: 2, onLineDay: 30, onLineToEbayShop: 1, rmbPriceFen: 12_000 })
  await vi.runAllTimersAsync()
  const question = dialogs.questions.at(-1)
  expect([listed.mock.calls.length, question?.content]).toEqual(told ? [0, told] : [1, undefined])
  question?.answer(true)
})
