/*
 * Answers requests about people from in-memory state that sits on top of the shared accounts.
 * Relations such as follows and favourite contacts are sets of "who whom" strings, so one
 * direction is one entry and mutual following needs two. Handlers that act for the caller take the
 * id from `requireUser`, never from the request data. Two flows span several requests: signing a
 * contract and the face check first give out a URL or id, then a post to a sandbox path records
 * the outcome, and later reads of the profile reflect it.
 */
import { orderApi } from '@/serve/order'
import { verified } from '@/serve/records/user'
import { userApi, type FollowEntry, type FollowState, type WelcomeWord } from '@/serve/user'
import { accounts, broker, collector, memberIds, requireUser, seller } from '../accounts'
import { act, answer, cutPage, fail, succeed, state } from '../answer'
import { cardsOf } from '../cabinets'
import { announcePerson, postText, setBlacklist } from '../chat'
import { describePerson, fansOf, follows, pairsOf, profileOf } from '../people'
import { findShop } from '../shops'

// Profiles, followers, favourite contacts, greetings, identity.

/** Favourite contacts as "userId contactId". */
const contacts = state(() => new Set([`${collector} ${seller}`]))

/**
 * Each pair reads follower first, so this filters on the first id and keeps the second. `fansOf`
 * serves the opposite direction.
 */
const followedBy = (userId: number) =>
  pairsOf(follows)
    .filter(([who]) => who === userId)
    .map(([, whom]) => whom)

/**
 * Serves both `follows` and `contacts`. The order of the ids in the key matters: "5 9" and "9 5"
 * are different relations. Adding twice or removing a missing entry changes nothing, because the
 * relation is a set.
 */
function setRelation(relation: Set<string>, who: number, whom: number, on: boolean) {
  // Checked for removals too, and before either change, so an unknown target never gets into a
  // relation.
  if (!accounts.has(whom)) fail(500, '用户不存在')
  if (on) relation.add(`${who} ${whom}`)
  else relation.delete(`${who} ${whom}`)
}

/** Signed contracts as "contract userId". The client asks for them if `openFascUserBuyer` or `needSignOfferContract` is "1". */
const signed = state(() => new Set<string>())
/**
 * An empty string tells the caller that nothing is left to sign. The query names `user` and
 * `contract` must match the parameters read by the POST handler below, which rebuilds the same
 * key. For user 7 and "offer", both sides use "offer 7".
 */
const signAt = ({ origin }: { origin: string }, contract: 'auction' | 'offer', userId: number) =>
  signed.has(`${contract} ${userId}`) ? '' : `${origin}/sandbox/sign?user=${userId}&contract=${contract}`
answer(userApi.verifyFascUrl, (request) => signAt(request, 'auction', requireUser(request).userId))
answer(userApi.verifyQuotecUrl, (request) => signAt(request, 'offer', requireUser(request).userId))
// `void` discards the set that `add` returns, so the handler answers with nothing.
answer({ method: 'POST', path: '/sandbox/sign' }, ({ params }) => void signed.add(`${params.contract} ${params.user}`))

// An unknown user gives an empty object rather than a failure. The fields in `own` concern
// identity, contracts and profit, and are sent only when viewers ask for their own profile.
answer(userApi.getOtherUserInfo, ({ params, userId: viewerId }) => {
  const account = accounts.get(Number(params.userId))
  if (!account) return {}
  const { userId, introduction } = account
  const own = {
    certifyStatus: account.identityVerified ? verified : 0,
    actorOpenId: signed.has(`auction ${userId}`) ? 'sandbox' : undefined,
    isSignOfferContract: signed.has(`offer ${userId}`),
    lockAgentProfit: userId === broker ? 1 : 0,
  }
  // Later spreads overwrite earlier ones with the same key, so the order matters. `following`
  // counts the people this user follows, `follows` counts their fans, and `isFollow` is about the
  // viewer following this user. For other viewers the last spread is `false`, which adds no
  // fields.
  return {
    ...profileOf(userId),
    ...describePerson(userId),
    introduceSign: introduction,
    cardSocietyInfo: findShop(userId),
    following: followedBy(userId).length,
    follows: fansOf(userId).length,
    isFollow: follows.has(`${viewerId} ${userId}`),
    ...(viewerId === userId && own),
  }
})

/**
 * Repeated names are intended entries: each one is returned separately, so three equal names
 * arrive as three items.
 */
const impressions: Record<number, string[]> = {
  [seller]: ['发货快', '包装仔细', '发货快', '描述相符', '发货快', '沟通顺畅'],
  [broker]: ['专业', '回复及时', '专业'],
}
answer(userApi.getImpressionList, ({ params }) => (impressions[Number(params.userId)] ?? []).map((impressionName) => ({ impressionName })))

/**
 * A star value of 0 makes an evaluation bad; every other value counts as good. The text may be
 * empty.
 */
const evaluations: Record<number, [author: string, star: number, text: string][]> = {
  [seller]: [
    ['林远', 5, '卡片和描述一致，包得很严实。'],
    ['周经纪', 5, ''],
    ['晚风', 0, '晚了两天才发货。'],
    ...memberIds.flatMap((id, i): [string, number, string][] => {
      const author = describePerson(id)?.nickName ?? ''
      // Each member contributes two evaluations. The first always has 5 stars and cycles through
      // three texts, one of them empty. The second has 0 stars when `i` is a multiple of 5 and 1
      // star otherwise, so members 0 and 5 supply bad evaluations.
      return [
        [author, 5, ['卡况比照片还好。', '', '第三次买了，包装一直很用心，卡砖外面还套了气泡袋，快递也走得快。'][i % 3] ?? ''],
        [author, Number(i % 5 > 0), '沟通顺畅。'],
      ]
    }),
  ],
  [broker]: [['林远', 5, '流程清楚，价格拍得不错。']],
}
// `isFiveStar` has three cases: undefined means no filter, true selects good ones and false
// selects bad ones. The good and bad counts cover the full list whatever the filter, while `total`
// and the page follow it. For the broker, who has one good evaluation, false gives a total of 0
// but still a good count of 1.
answer(userApi.userevaluate, ({ data }) => {
  const { userID, isFiveStar } = data
  const all = (evaluations[Number(userID)] ?? []).map(([nickName, voteStar, voteInfo]) => ({ nickName, voteStar, voteInfo }))
  const good = all.filter(({ voteStar }) => voteStar)
  const bad = all.filter(({ voteStar }) => !voteStar)
  const chosen = isFiveStar === undefined ? all : isFiveStar ? good : bad
  return {
    total: chosen.length,
    goodEvaluateCount: good.length,
    badEvaluateCount: bad.length,
    orderVoteEvaluateInfoList: cutPage(chosen, data),
  }
})

// Derived from the id, so that users differ without a stored login time. An id with remainder 3
// gives a time 3 × 1800 = 5400 seconds ago; remainder 0 gives the present.
answer(userApi.getLastLogin, ({ now, params }) => Math.floor(now / 1000) - (Number(params.userId) % 7) * 1800)

/**
 * Toggles rather than sets: the current relation is read first and then inverted, so two calls
 * restore the start. The fans are counted after the change, so the returned number already
 * includes it.
 */
function switchFollow(who: number, whom: number): FollowState {
  const isFollow = !follows.has(`${who} ${whom}`)
  setRelation(follows, who, whom, isFollow)
  return { isFollow, follows: fansOf(whom).length }
}

answer(userApi.follow, (request) => switchFollow(requireUser(request).userId, Number(request.data.followingUserID)))
act<{ whom: number }>('follow', ({ userId, data }) => switchFollow(userId, data.whom))

/** In these lists `isFollow` means that both users follow each other. */
function listPeople(ids: number[], me: number, isMutual: (userId: number) => boolean): FollowEntry[] {
  // Drops the user's own id and ids that `describePerson` doesn't know, so the result can be
  // shorter than `ids`.
  const people = ids.flatMap((id) => (id === me ? [] : (describePerson(id) ?? [])))
  // `cabinetCount` leaves out cards whose `switchSt` is 0, the hidden ones.
  return people.map((person) => ({
    ...person,
    followsCount: fansOf(person.userId).length,
    cabinetCount: cardsOf(person.userId).filter(({ switchSt }) => switchSt).length,
    isFollow: isMutual(person.userId),
  }))
}

// Everyone in this list is already followed by the user, so only the opposite direction has to be
// looked up for mutual following.
answer(userApi.getAttentionList, (request) => {
  const { userId: me } = requireUser(request)
  return cutPage(
    listPeople(followedBy(me), me, (userId) => follows.has(`${userId} ${me}`)),
    request.data,
  )
})
// The mirror case of the list above: these people already follow the user, so the check is whether
// the user follows them back.
answer(userApi.getFollowsList, (request) => {
  const { userId: me } = requireUser(request)
  return cutPage(
    listPeople(fansOf(me), me, (userId) => follows.has(`${me} ${userId}`)),
    request.data,
  )
})

answer(userApi.blackTargetUser, (request) => {
  const { black, toUserId } = request.data
  const { userId } = requireUser(request)
  // Comes before `setBlacklist`, so a refused request leaves the blacklist untouched.
  if (!accounts.has(toUserId)) fail(500, '用户不存在')
  setBlacklist(userId, toUserId, black)
  return succeed(black ? '已加入黑名单' : '已移出黑名单')
})

answer(userApi.getUserTmpFriendsList, (request) => {
  const { userId: me } = requireUser(request)
  const mine = pairsOf(contacts).filter(([who]) => who === me)
  return { userFavoriteUserListInfo: cutPage(mine, request.data).map(([, userId]) => ({ userId })) }
})
answer(userApi.setUserTmpFriends, (request) => setRelation(contacts, requireUser(request).userId, request.data.toUserId, true))
answer(userApi.deleteUserTmpFriends, (request) => setRelation(contacts, requireUser(request).userId, request.data.toUserId, false))

answer(userApi.userInfoUpdateProfile, (request) => {
  const account = requireUser(request)
  const { userParam } = request.data
  // The `in` checks tell a missing field from an empty one: a missing field keeps the old value,
  // while an empty introduction clears it.
  if ('avatar_oss' in userParam) account.avatar = userParam.avatar_oss
  if ('introduce_sign' in userParam) account.introduction = userParam.introduce_sign
  if ('nick_name' in userParam) {
    // The account itself is excluded, so that sending the current nickname again isn't refused as
    // taken.
    const taken = [...accounts.values()].some((other) => other !== account && other.nickName === userParam.nick_name)
    if (taken) fail(500, '该昵称已被使用')
    account.nickName = userParam.nick_name
    account.changeNameCount = 0
  }
  // Must follow the assignments, so that the announcement is made with the account already
  // changed.
  announcePerson(account.userId)
})

/** Greetings by "userId wordType". */
const greetings = state(
  () =>
    new Map<string, WelcomeWord>([
      [`${seller} 0`, { chatType: 0, chatContent: '你好，欢迎来到晨光卡社！' }],
      [`${broker} 0`, { chatType: 0, chatContent: '您好，想送拍还是送评？' }],
    ]),
)

answer(userApi.getWelcomeWord, (request) => {
  const { userId } = requireUser(request)
  // The space after the id is part of the prefix. Without it, user 1 would also get the greetings
  // stored under "12 0".
  return [...greetings].filter(([key]) => key.startsWith(`${userId} `)).map(([, word]) => word)
})
// There is one greeting for each user and word type, so saving again replaces the earlier one.
answer(userApi.setWelcomeWord, (request) => {
  const { wordContent, wordType } = request.data
  greetings.set(`${requireUser(request).userId} ${wordType}`, { chatType: wordType, chatContent: wordContent })
})

/** Called when a user opens a chat for the first time: sends the other user's greeting. */
answer(orderApi.talkWithCustomer, (request) => {
  const host = Number(request.data.userId)
  // Only a greeting of word type 0 is sent here. It goes from the host to the user who opened the
  // chat, and a host without one sends nothing.
  const word = greetings.get(`${host} 0`)
  if (word) postText(host, requireUser(request).userId, word.chatContent)
})

/** User ids by the id of a pending face check. Name and identity number aren't stored. */
const faceChecks = state(() => new Map<string, number>())

// The random id ties the pending check to this user, which lets the POST handler below find the
// account from the id alone.
answer(userApi.getCertifyId, (request) => {
  const { userId } = requireUser(request)
  if (!request.data.realName || !request.data.idCard) fail(500, '请填写姓名和身份证号')
  const id = crypto.randomUUID()
  faceChecks.set(id, userId)
  return id
})
// A missing or unknown id falls back to user id 0. If that finds no account, nothing changes and
// the request still succeeds.
answer({ method: 'POST', path: '/sandbox/face' }, ({ params: { id = '' } }) => {
  const account = accounts.get(faceChecks.get(id) ?? 0)
  if (account) account.identityVerified = true
})
answer(userApi.getCertifyResult, (request) => ({ code: requireUser(request).identityVerified ? verified : 1 }))

answer(userApi.getShareResult, () => null)
