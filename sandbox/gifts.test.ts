// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { collector, seller } from './accounts'
import { reset } from './answer'
import './areas/gifts'
import './areas/warehouse'
import { createTestBackend } from './testBackend'
import { cards, cardsOf } from './cabinets'
import { messagesOf } from './chat/state'

// Vitest moves this call above the imports, so the modules imported above already get the
// replacement.
vi.mock('@/serve/request', () => import('./noRequests'))

const ask = createTestBackend()
/**
 * The receiver's number must be the one stored for `seller`, because `give` compares the two.
 */
const [giver, receiver] = ['13800000001', '13800000002']
const act = (operation: string, fields: object, phone = giver) => ask('POST', `/api/v2/userWare/${operation}`, fields, phone)
/**
 * Both the offer and the withdrawal of a gift pass this filter, so revoking raises the count.
 */
const shown = () => messagesOf(String(collector), `p2p-${seller}`).filter(({ attach }) => attach?.msgType === 97)
/**
 * Taken from the latest gift message. After a revocation that is still the revoked gift, which is
 * what "accept too late" needs.
 */
const orderOf = () => ((shown().at(-1)?.attach?.data ?? {}) as { cardInfo?: { orderNo: string } }).cardInfo?.orderNo

beforeEach(reset)

test('a gift can be accepted once, and not after it was revoked; then its card can be given again', async () => {
  const card = cardsOf(collector).find(({ wareCabinetId }) => wareCabinetId)
  const gift = { authenticNumber: [Number(card?.authenticNumber)], passWord: '246810', toUserID: seller, toUserPhoneTag: receiver }
  // Everything else about this gift is valid; it fails because the reset left no password.
  expect((await act('giftToSomebody', gift)).resultCode, 'without a password').toBe(500)
  await act('updateResetGiftPassword', { code: '123456', newPassword: gift.passWord })
  expect((await act('giftToSomebody', { ...gift, toUserPhoneTag: giver })).resultCode, "somebody else's number").toBe(500)

  const codes = []
  // Each step works on the state left by the one before, so their order matters. The first word
  // picks the operation and the user.
  for (const step of ['give', 'give again', 'revoke', 'accept too late', 'give anew', 'accept', 'accept again', 'revoke too late']) {
    const isGiving = step.startsWith('give')
    const operation = isGiving ? 'giftToSomebody' : step.startsWith('revoke') ? 'cancelYourselfCard' : 'receiveFromCard'
    const reply = await act(operation, isGiving ? gift : { orderNo: orderOf() }, step.startsWith('accept') ? receiver : giver)
    codes.push([step, reply.resultCode, shown().length])
  }
  // Step, result code, messages so far. Accepting posts nothing, and neither does a refused step.
  expect(codes).toEqual([
    ['give', 200, 1],
    ['give again', 500, 1],
    ['revoke', 200, 2],
    ['accept too late', 500, 2],
    ['give anew', 200, 3],
    ['accept', 200, 3],
    ['accept again', 200, 3],
    ['revoke too late', 500, 3],
  ])
  expect(cards.get(card?.cabinetId ?? 0)?.userId).toBe(seller)
  const { list } = (await act('giftCardList', { pageNumber: 1, pageSize: 10, isReceive: 1 }, receiver)).data
  // `toMatchObject` also compares the length of arrays, so this proves that the refused attempts
  // left no record.
  expect(list).toMatchObject([{ orderStatus: 1, nickName: '林远' }, { orderStatus: 2 }])
})

test('a card in a pending gift cannot be used otherwise', async () => {
  const authenticNumber = [Number(cardsOf(collector).find(({ wareCabinetId }) => wareCabinetId)?.authenticNumber)]
  await act('updateResetGiftPassword', { code: '123456', newPassword: '246810' })
  await act('giftToSomebody', { authenticNumber, passWord: '246810', toUserID: seller, toUserPhoneTag: receiver })
  // A function, so that the same request can be sent before and after the revocation.
  const takeOut = () => act('withDrawOutMyWareCard', { authenticNumber, addressID: 1, transSportType: 0, type: 0 })
  expect(await takeOut()).toMatchObject({ resultCode: 500, message: '卡片已赠送' })
  await act('cancelYourselfCard', { orderNo: orderOf() })
  expect((await takeOut()).resultCode).toBe(200)
})
