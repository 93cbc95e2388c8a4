/*
 * Connects the gift endpoints to the functions of the gifts module, which hold the rules. Each
 * handler passes on the id from requireUser, so users act in their own name, not in one named by
 * the request.
 */
import { orderApi } from '@/serve/order'
import { accounts, requireUser, smsCode } from '../accounts'
import { act, answer, cutPage, fail } from '../answer'
import { acceptGift, give, listGifts, revokeGift, setGiftPassword } from '../gifts'

// Gifts: users give away cards of the transfer warehouse in a chat.

answer(orderApi.updateResetGiftPassword, (request) => {
  const { userId } = requireUser(request)
  // The code is checked before the password changes.
  if (request.data.code !== smsCode) fail(500, '验证码错误')
  setGiftPassword(userId, request.data.newPassword)
})
answer(orderApi.giftToSomebody, (request) => give(requireUser(request).userId, request.data))
answer(orderApi.receiveFromCard, (request) => acceptGift(requireUser(request).userId, request.data.orderNo))
answer(orderApi.cancelYourselfCard, (request) => revokeGift(requireUser(request).userId, request.data.orderNo))
answer(orderApi.giftCardList, (request) => ({
  list: cutPage(listGifts(requireUser(request).userId, Number(request.data.isReceive) === 1), request.data),
}))

act<{ to: number; authenticNumber: number }>('give card', ({ userId, data: { to, authenticNumber } }) => {
  const passWord = '000000'
  // give receives this password too, so it must be set first; it replaces the one the giver had.
  setGiftPassword(userId, passWord)
  give(userId, { authenticNumber: [authenticNumber], passWord, toUserID: to, toUserPhoneTag: accounts.get(to)?.phone ?? '' })
})
