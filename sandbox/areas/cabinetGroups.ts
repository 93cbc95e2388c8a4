/*
 * Keeps named groups of card ids and answers the calls that list, search, change and rank them; it
 * also sends cards into chats and lists poster pictures. A group stores only ids, so its cards are
 * looked up afresh through findCards for whoever asks. Changes to a group go through ownGroup,
 * which lets only its owner pass.
 */
import { cabinetApi, type CabinetSearchBody } from '@/serve/cabinet'
import { cardApi } from '@/serve/card'
import { MessageCode } from '@/utils/cardData'
import { collector, requireUser, seller } from '../accounts'
import { answer, cutPage, fail, nextId, state, type ApiRequest } from '../answer'
import { cardsOf, describeCard, findCard, findCards } from '../cabinets'
import { postCustomMessage } from '../chat'
import { describePerson } from '../people'

// Groups of cards in cabinets, and cards shared in chats.

interface Group {
  id: number
  userId: number
  name: string
  cardIds: number[]
  /** Groups are sorted by rank, highest first. */
  rank: number
}

/**
 * The starting groups take every n-th suitable card: with 5, those at positions 0, 5, 10 and so
 * on. Ranks run down from 4 to 1, so the groups show in the order written here.
 */
const groups = state(() => {
  const names: [userId: number, name: string, every: number][] = [
    [collector, 'A&B 50%', 5],
    [collector, '篮球签字', 4],
    [collector, '送朋友', 9],
    [seller, '每晚上新', 3],
  ]
  return new Map(
    names.map(([userId, name, every], i) => {
      // The filter by switchSt comes first, so positions are counted among the suitable cards
      // only.
      const cardIds = cardsOf(userId)
        .filter(({ switchSt }) => [4, 6, 7].includes(switchSt))
        .filter((_, at) => at % every === 0)
        .map(({ cabinetId }) => cabinetId)
      return [i + 1, { id: i + 1, userId, name, cardIds, rank: names.length - i }] as const
    }),
  )
})

/**
 * A group of another user fails with the same message as one that doesn't exist.
 */
function ownGroup(id: number, userId: number): Group {
  const group = groups.get(id)
  return group?.userId === userId ? group : fail(500, '分组不存在')
}

/**
 * Undefined means that no group was asked for, while an empty list means that the group is unknown
 * or has no cards. getGroupDetail relies on the difference.
 */
const inGroup = ({ cabinetGroupID }: Partial<CabinetSearchBody>) =>
  cabinetGroupID ? (groups.get(cabinetGroupID)?.cardIds ?? []) : undefined

answer(cabinetApi.getGroup, ({ data, userId }) => {
  const owner = Number(data.targetUserId)
  return [...groups.values()]
    .filter((group) => group.userId === owner)
    .sort((a, b) => b.rank - a.rank)
    .map(({ id, name, cardIds }) => {
      // Cards that findCards doesn't return for this viewer are left out of both the count and the
      // preview, so cardCount can be lower than the number of stored ids.
      const cards = findCards({ userID: owner }, userId).filter(({ cabinetId }) => cardIds.includes(cabinetId))
      return { cabinetGroupID: id, userCabinetGroupName: name, cardCount: cards.length, threadCardList: cards.slice(0, 5) }
    })
})
answer(cabinetApi.getGroupDetail, ({ data, userId }: ApiRequest<Partial<CabinetSearchBody>>) => {
  const ids = inGroup(data)
  // Without a group all found cards pass; with an unknown group none do.
  const found = findCards(data, userId).filter(({ cabinetId }) => ids?.includes(cabinetId) ?? true)
  return { cardCabinet: cutPage(found, data).map((card) => describeCard(card, userId)), total: found.length }
})
answer(cabinetApi.tagsAllCardInfo, ({ data, userId }: ApiRequest<Partial<CabinetSearchBody>>) => {
  // Here the group only marks cards and doesn't filter them, so that a user can pick further ones.
  const ids = inGroup(data) ?? []
  return cutPage(findCards(data, userId), data).map((card) => ({ ...describeCard(card, userId), isInGroup: ids.includes(card.cabinetId) }))
})
answer(cabinetApi.addGroup, (request) => {
  const { cabinetGroupName: name, cabinetIds } = request.data
  const { userId } = requireUser(request)
  const id = nextId()
  // A new group goes to the top: with ranks 4, 3, 2 and 1 it gets 5. The highest rank is taken
  // over the groups of all users, and the 0 gives the first group rank 1 when there are none.
  groups.set(id, { id, userId, name, cardIds: [...cabinetIds], rank: 1 + Math.max(0, ...[...groups.values()].map(({ rank }) => rank)) })
})
answer(cabinetApi.updateGroup, (request) => {
  const { cabinetGroupID, cabinetGroupName, addCabinetIds = [], delCabinetIds = [] } = request.data
  const group = ownGroup(cabinetGroupID, requireUser(request).userId)
  group.name = cabinetGroupName ?? group.name
  // The Set drops ids that were already there. Removal comes last, so an id in both lists ends up
  // removed: [1, 2] plus [2, 3] minus [1] gives [2, 3].
  group.cardIds = [...new Set([...group.cardIds, ...addCabinetIds])].filter((id) => !delCabinetIds.includes(id))
})
// `void` keeps the boolean of Map.delete out of the answer.
answer(
  cabinetApi.deleteGroup,
  (request) => void groups.delete(ownGroup(Number(request.params.cabinetGroupID), requireUser(request).userId).id),
)
answer(cabinetApi.rankTags, (request) => {
  const { userId } = requireUser(request)
  // Object keys are strings, so they are converted to match the numeric keys of the map.
  for (const [id, rank] of Object.entries(request.data.groupInfo)) ownGroup(Number(id), userId).rank = rank
})

answer(cardApi.showCabientToUser, (request) => {
  const { userId } = requireUser(request)
  const { cabinetIds, content, targetUserIDS = [], targetTidS = [] } = request.data
  // The message carries the cards' details as they are now, not just their ids.
  const cardInfo = cabinetIds.split(',').map((id) => {
    const { cabinetId, userId: owner, title = '', rmbPrice = 0, imgs, switchSt } = findCard(id)
    const { avatarOss, nickName } = describePerson(owner) ?? {}
    return { cabinetId, userId: owner, title, rmbPrice, imgs, switchSt, avatarOss, nickName }
  })
  const message = {
    from: userId,
    msgType: MessageCode.cards,
    data: { cardInfo, opActionList: [{ opMethod: 'add' }] },
    pushContent: content,
  }
  // One message goes out per receiver. User ids become numbers, while team ids stay as they are
  // and need the scene 'team'.
  for (const id of targetUserIDS) postCustomMessage({ ...message, to: Number(id) })
  for (const id of targetTidS) postCustomMessage({ ...message, to: id, scene: 'team' })
})

answer(cardApi.getPlacard, ({ data }) => {
  if ('tagInfo' in data) return { placardList: [] }
  // Type 2 uses pictures 11 to 13 and the other types 1 to 3, with a different picture vector for
  // each set.
  const isCabinet = data.placardType === 2
  return {
    placardList: [1, 2, 3].map((number) => ({
      placardOss: `userUpImage/posters/${isCabinet ? number + 10 : number}.jpg`,
      placardPicVector: isCabinet ? '42,160,40,40' : '145,150,40,40',
    })),
  }
})
