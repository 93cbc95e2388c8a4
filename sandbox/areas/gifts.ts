import { orderApi } from '@/serve/order'
import { accounts, requireUser, smsCode } from '../accounts'
import { act, answer, cutPage, fail } from '../answer'
import { acceptGift, give, listGifts, revokeGift, setGiftPassword } from '../gifts'

// Gifts: users give away cards of the transfer warehouse in a chat.

answer(orderApi.updateResetGiftPassword, (asked) => {
  const { userId } = requireUser(asked)
  if (asked.data.code !== smsCode) fail(500, '验证码错误')
  setGiftPassword(userId, asked.data.newPassword)
})
answer(orderApi.giftToSomebody, (asked) => give(requireUser(asked).userId, asked.data))
answer(orderApi.receiveFromCard, (asked) => acceptGift(requireUser(asked).userId, asked.data.orderNo))
answer(orderApi.cancelYourselfCard, (asked) => revokeGift(requireUser(asked).userId, asked.data.orderNo))
answer(orderApi.giftCardList, (asked) => ({
  list: cutPage(listGifts(requireUser(asked).userId, Number(asked.data.isReceive) === 1), asked.data),
}))

act<{ to: number; authenticNumber: number }>('give card', ({ userId, data: { to, authenticNumber } }) => {
  const passWord = '000000'
  setGiftPassword(userId, passWord)
  give(userId, { authenticNumber: [authenticNumber], passWord, toUserID: to, toUserPhoneTag: accounts.get(to)?.phone ?? '' })
})
