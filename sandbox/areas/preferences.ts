/*
 * Keeps three kinds of per-user data in maps by user id: preference labels, a settings string and
 * saved searches. Labels are stored as the client sends them and turned into display texts only on
 * reading, by matching them with the sport and player catalogues. Settings and search conditions
 * stay opaque JSON strings that are never parsed here. Saved searches also carry a notice flag,
 * and the number of active notices per user is limited.
 */
import type { AuctionSearchBody } from '@/serve/auction'
import { userApi, type SavedSearch, type UserLabel, type UserLabelsUpdate } from '@/serve/user'
import { broker, collector, requireUser, seller } from '../accounts'
import { answer, fail, nextId, state, getOrCreate } from '../answer'
import { players, sports } from '../sports'

// The users' collecting preferences, settings and saved searches.

const labels = state(
  () =>
    new Map<number, UserLabelsUpdate>([
      [collector, { sportLabels: ['1'], playerLabels: ['1001', '1003'], rookie: 10001, comment: '主收新秀签字' }],
      [seller, { sportLabels: ['1', '2'] }],
      [broker, { sportLabels: ['1'] }],
    ]),
)

/**
 * Texts for the choice fields of the labels. The last decimal digit of a stored value selects
 * between "all", `yes` and `no`, as `describeLabels` shows.
 */
const choices: [kind: string, field: 'rookie' | 'auto' | 'garded' | 'memorabilia', yes: string, no: string][] = [
  ['新秀', 'rookie', '仅新秀', '非新秀'],
  ['签字', 'auto', '签字', '非签字'],
  ['评级', 'garded', '评级卡', '非评级卡'],
  ['球衣', 'memorabilia', '仅球衣', '非球衣'],
]

/** Without `userLabels`, the client asks the user for their preferences. */
function describeLabels(userId: number) {
  const chosen = labels.get(userId)
  if (!chosen) return {}
  // Sports come first, then players, then choices. Within the first two the order is that of the
  // catalogue, not of the user's selection. Stored labels are strings, hence `String(id)`.
  const userLabels: UserLabel[] = [
    ...sports
      .filter(({ id }) => chosen.sportLabels?.includes(String(id)))
      .map(({ id, name, ename }) => ({ id, name: `运动类型:${name}/${ename}`, code: id })),
    ...players
      .filter(({ id }) => chosen.playerLabels?.includes(String(id)))
      .map(({ id, cname, name }) => ({ id, name: `球员:${cname}/${name}`, code: id })),
    ...choices.flatMap(([kind, field, yes, no]) => {
      // A missing or zero value yields no label. For `rookie` 10001, the remainder 1 picks `yes`
      // and gives "新秀:仅新秀". A last digit above 2 falls back to "全部".
      const id = chosen[field]
      return id ? { id, name: `${kind}:${['全部', yes, no][id % 10] ?? '全部'}` } : []
    }),
  ]
  return { userLabels, comment: chosen.comment ?? '' }
}

answer(userApi.userLabel, (request) => {
  const { userId } = requireUser(request)
  // Fields missing from the request keep their old value, but a list that is sent replaces the old
  // list as a whole. For a first-time user the spread of undefined adds nothing.
  labels.set(userId, { ...labels.get(userId), ...request.data })
})
answer(userApi.getUserLabel, (request) => describeLabels(requireUser(request).userId))
answer(userApi.getOtherUserLabel, ({ params }) => describeLabels(Number(params.userId)))

answer(userApi.getHotPlayers, ({ data, origin }) => {
  // Only the values of the body count, whatever their keys, and each is read as a sport id.
  const chosen = Object.values(data).map(Number)
  return {
    hotPlayer: players
      .filter(({ sportId }) => chosen.includes(sportId))
      .map((player) => ({ ...player, img: `${origin}/oss/${player.img}` })),
  }
})

const settings = state(() => new Map<number, string>())

answer(userApi.getUserPersonalConfig, (request) => ({ jsonData: settings.get(requireUser(request).userId) ?? '' }))
answer(userApi.setUserPersonalConfig, (request) => {
  settings.set(requireUser(request).userId, request.data.jsonData ?? '')
})

const savedSearch = (id: number, search: Partial<AuctionSearchBody>, noticeFlag = 0, pushMinutes = 0): SavedSearch => ({
  id,
  jsonData: JSON.stringify(search),
  searchTag: 0,
  noticeFlag,
  pushMinutes,
})
const searches = state(
  () =>
    new Map([
      [
        seller,
        [
          savedSearch(701, { keyword: 'Kestrel 签字', cardType: '篮球', sign: 1, priceMin: 100, priceMax: 500 }, 1, 540),
          savedSearch(702, { keyword: 'Lumora Prime', rc: 1 }),
          savedSearch(703, { keyword: '2024 Verdane Heritage Court Green Scale 限量编号平行卡', isGrade: 1, aiPriceMin: 100 }, 1),
        ],
      ],
    ]),
)
/**
 * Adding a search pushes onto the returned array, so this must hand out the array held in the map
 * and not a copy.
 */
const searchesOf = (userId: number) => getOrCreate(searches, userId, () => [])
const maxNotices = 10

answer(userApi.getUserSubSearchTag, (request) => searchesOf(requireUser(request).userId))
answer(userApi.postUserSaveSearchTag, (request) => {
  const { jsonData, searchTag, noticeTimestamp } = request.data
  const search = { id: nextId(), jsonData, searchTag, noticeFlag: 0, pushMinutes: noticeTimestamp }
  searchesOf(requireUser(request).userId).push(search)
  return search
})
answer(userApi.putUserSaveSearchTagNotice, (request) => {
  const { id, noticeFlag, noticeTimestamp } = request.data
  const mine = searchesOf(requireUser(request).userId)
  const search = mine.find((other) => other.id === id) ?? fail(500, '搜索不存在')
  // The search being changed isn't counted, so one that is already on can be saved again at the
  // limit. With 9 others on it can be switched on; with 10 it is refused. Switching off is never
  // limited.
  const others = mine.filter((other) => other !== search && other.noticeFlag === 1)
  if (noticeFlag === 1 && others.length >= maxNotices) fail(500, `最多同时订阅${maxNotices}条`)
  // Changes the stored search in place. Without a new time the old `pushMinutes` stays, while an
  // explicit 0 is kept as 0.
  Object.assign(search, { noticeFlag, pushMinutes: noticeTimestamp ?? search.pushMinutes })
})
answer(userApi.delUserSaveSearchTag, (request) => {
  const { userId } = requireUser(request)
  // Filters the user's own list only, so ids of other users' searches or unknown ids have no
  // effect.
  searches.set(
    userId,
    searchesOf(userId).filter(({ id }) => !request.data.ids.includes(id)),
  )
})
