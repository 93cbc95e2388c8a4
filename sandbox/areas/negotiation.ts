/*
 * Passes trade plan requests of the signed-in user, and scripted actions of other users, to the
 * same plan functions, so both work on the same plans. It also supplies what a chat shows about
 * the other user.
 */
import { orderApi } from '@/serve/order'
import { requireUser } from '../accounts'
import { act, answer } from '../answer'
import { canSee, cardsOf } from '../cabinets'
import { closePlan, findPlan, propose, submitPlan, type Proposal } from '../plans'

// Trade plans between two users in a chat, and data that chats load about the other user.

answer(orderApi.getCardBargainDetail, (request) =>
  findPlan(requireUser(request).userId, Number(request.data.oppUserId), request.data.negociationId),
)
answer(orderApi.postNegociation, (request) => propose(requireUser(request).userId, request.data))
answer(orderApi.delNegociation, (request) => closePlan(requireUser(request).userId, Number(request.data.userId)))

// The action's `to` becomes `oppUserId`, the name that `propose` expects.
act<Omit<Proposal, 'oppUserId'> & { to: number }>('propose trade', ({ userId, data: { to, ...proposal } }) =>
  propose(userId, { ...proposal, oppUserId: to }),
)
act<{ to: number }>('close trade', ({ userId, data: { to } }) => closePlan(userId, to))
// The caller needs no plan id: it is looked up from the two users, and is 0 if they have no plan.
act<{ to: number }>('confirm trade', ({ userId, data: { to } }) => submitPlan(userId, findPlan(userId, to)?.negociationId ?? 0))

answer(orderApi.isCanSendRTCV2, () => ({ isCanSendVideo: false, appVersion: '1.5.0' }))
// Each user gets the first pictures of up to three cards that the asking user may see, joined by
// commas.
answer(orderApi.postTargetConversationInfo, (request) => ({
  conversationList: request.data.UserIdList.map((toUserId) => ({
    toUserId,
    cabinetImg: cardsOf(toUserId)
      .filter((card) => canSee(card, request.userId))
      .slice(0, 3)
      .map(({ imgs }) => imgs?.split(',')[0])
      .join(),
  })),
}))
