/*
 * Describes every team in the shared chat state from the asking user's point of view and answers
 * the group lists with pages cut from that. It also shares a user's card album by posting one
 * custom message into each target team, where its members find it in the chat. Nothing is stored
 * here: lists are rebuilt on each request.
 */
import { cabinetApi } from '@/serve/cabinet'
import { orderApi, type CommunityGroup } from '@/serve/order'
import { userApi } from '@/serve/user'
import { MessageCode } from '@/utils/cardData'
import { requireUser } from '../accounts'
import { answer, cutPage } from '../answer'
import { cardsOf } from '../cabinets'
import { hasWords } from '../cards'
import { postCustomMessage } from '../chat'
import { chat, type Team } from '../chat/state'
import { describePerson } from '../people'

// Search for groups to join, and albums shared with groups.

function describeGroup({ record, members }: Team, viewer: number): CommunityGroup {
  // A team without `serverExt` is read as an empty object, so its `player` becomes an empty list
  // of names.
  const { players = [] } = JSON.parse(record.serverExt ?? '{}') as { players?: string[] }
  // The `groupId` is derived from the team's id: team 5000001 gets groupId 1001.
  const { teamId, name, avatar, intro, owner } = record
  return {
    groupId: Number(teamId) - 4_999_000,
    tid: Number(teamId),
    name,
    avatar,
    intro,
    memberCnt: members.size,
    joined: Number(members.has(String(viewer))),
    ownerId: Number(owner),
    player: players.join(','),
  }
}

const listGroups = (viewer: number) => [...chat.teams.values()].map((team) => describeGroup(team, viewer))

answer(orderApi.getRecommendGroup, ({ data, userId }) => cutPage(listGroups(userId), data))
answer(orderApi.mallGroup, ({ data, userId }) => {
  // The `tid` belongs to the searched text, so a group can also be found by its number.
  const isWanted = ({ name, intro = '', tid }: CommunityGroup) => hasWords(`${name} ${intro} ${tid}`, data.keyword.trim())
  return { items: cutPage(listGroups(userId).filter(isWanted), data) }
})
answer(cabinetApi.getGroupFeedback, () => undefined)

answer(userApi.shareUserInfo, (request) => {
  const { userId } = requireUser(request)
  const { shareUserId, targetTidS, cabinetGroupId } = request.data
  // Previews at most three cards whose `switchSt` is above 0, and passes on only their pictures.
  const cabinetList = cardsOf(Number(shareUserId))
    .filter(({ switchSt }) => switchSt > 0)
    .slice(0, 3)
    .map(({ imgs }) => ({ imgs }))
  const data = {
    jsonData: JSON.stringify({ ...describePerson(Number(shareUserId)), cabinetGroupId, cabinetList }),
    opActionList: [{ opMethod: 'add', msgID: '' }],
  }
  for (const to of targetTidS)
    postCustomMessage({ from: userId, to, scene: 'team', msgType: MessageCode.album, data, pushContent: '分享了交易卡册' })
})
