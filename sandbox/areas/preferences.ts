import { userApi, type SavedSearch, type ShippingAddress, type UserLabel, type UserLabelsUpdate } from '@/serve/user'
import { broker, collector, requireUser, seller } from '../accounts'
import { answer, fail, state } from '../answer'
import { players, sports } from '../sports'

// What users tell about themselves: what they collect, what they search for, where they live.

const labels = state(
  () =>
    new Map<number, UserLabelsUpdate>([
      [collector, { sportLabels: ['1'], playerLabels: ['1001', '1003'], rookie: 10001, comment: '主收新秀签字' }],
      [seller, { sportLabels: ['1', '2'] }],
      [broker, { sportLabels: ['1'] }],
    ]),
)

const choices: [kind: string, field: 'rookie' | 'auto' | 'garded' | 'memorabilia', yes: string, no: string][] = [
  ['新秀', 'rookie', '仅新秀', '非新秀'],
  ['签字', 'auto', '签字', '非签字'],
  ['评级', 'garded', '评级卡', '非评级卡'],
  ['球衣', 'memorabilia', '仅球衣', '非球衣'],
]

/** Without `userLabels` the client asks a new user for preferences. */
function describeLabels(userId: number) {
  const chosen = labels.get(userId)
  if (!chosen) return {}
  const userLabels: UserLabel[] = [
    ...sports.filter(({ id }) => chosen.sportLabels?.includes(String(id))).map(({ id, name, ename }) => ({ id, name: `运动类型:${name}/${ename}`, code: id })),
    ...players.filter(({ id }) => chosen.playerLabels?.includes(String(id))).map(({ id, cname, name }) => ({ id, name: `球员:${cname}/${name}`, code: id })),
    ...choices.flatMap(([kind, field, yes, no]) => {
      const id = chosen[field]
      return id ? { id, name: `${kind}:${['全部', yes, no][id % 10] ?? '全部'}` } : []
    }),
  ]
  return { userLabels, comment: chosen.comment ?? '' }
}

answer(userApi.userLabel, (asked) => {
  const { userId } = requireUser(asked)
  labels.set(userId, { ...labels.get(userId), ...asked.data })
})
answer(userApi.getUserLabel, (asked) => describeLabels(requireUser(asked).userId))
answer(userApi.getOtherUserLabel, ({ params }) => describeLabels(Number(params.userId)))

answer(userApi.getHotPlayers, ({ data, origin }) => {
  const chosen = Object.values(data).map(Number)
  return { hotPlayer: players.filter(({ sportId }) => chosen.includes(sportId)).map((player) => ({ ...player, img: `${origin}/oss/${player.img}` })) }
})

const settings = state(() => new Map<number, string>())

answer(userApi.getUserPersonalConfig, (asked) => ({ jsonData: settings.get(requireUser(asked).userId) ?? '' }))
answer(userApi.setUserPersonalConfig, (asked) => {
  settings.set(requireUser(asked).userId, asked.data.jsonData ?? '')
})

/** Numbers new searches and addresses. */
const ids = state(() => ({ last: 2 }))

function rowsOf<Row>(all: Map<number, Row[]>, userId: number): Row[] {
  const rows = all.get(userId) ?? []
  all.set(userId, rows)
  return rows
}

const searches = state(() => new Map<number, SavedSearch[]>())
const maxNotices = 10

answer(userApi.getUserSubSearchTag, (asked) => rowsOf(searches, requireUser(asked).userId))
answer(userApi.postUserSaveSearchTag, (asked) => {
  const { jsonData, searchTag, noticeTimestamp } = asked.data
  const search = { id: (ids.last += 1), jsonData, searchTag, noticeFlag: 0, pushMinutes: noticeTimestamp }
  rowsOf(searches, requireUser(asked).userId).push(search)
  return search
})
answer(userApi.putUserSaveSearchTagNotice, (asked) => {
  const { id, noticeFlag, noticeTimestamp } = asked.data
  const mine = rowsOf(searches, requireUser(asked).userId)
  const search = mine.find((other) => other.id === id) ?? fail(500, '搜索不存在')
  const others = mine.filter((other) => other !== search && other.noticeFlag === 1)
  if (noticeFlag === 1 && others.length >= maxNotices) fail(500, `最多同时订阅${maxNotices}条`)
  Object.assign(search, { noticeFlag, pushMinutes: noticeTimestamp ?? search.pushMinutes })
})
answer(userApi.delUserSaveSearchTag, (asked) => {
  const { userId } = requireUser(asked)
  searches.set(userId, rowsOf(searches, userId).filter(({ id }) => !asked.data.ids.includes(id)))
})

const shanghai = { provinceName: '', cityName: '上海市', regionName: '徐汇区', detailAddress: '漕溪北路 88 号 1203 室' }
const xiamen = { provinceName: '福建省', cityName: '厦门市', regionName: '思明区', detailAddress: '环岛路 18 号' }

const addresses = state(
  () =>
    new Map<number, ShippingAddress[]>([
      [collector, [{ addressId: 1, userName: '林远', userPhone: '13800000001', countryCode: 86, ...shanghai, defaultFlag: 1 }]],
      [seller, [{ addressId: 2, userName: '晨光卡社', userPhone: '13800000002', countryCode: 86, ...xiamen, defaultFlag: 1 }]],
    ]),
)

/** Another user's address is none. */
function findAddress(userId: number, addressId: number | string | undefined): ShippingAddress {
  return rowsOf(addresses, userId).find((address) => address.addressId === Number(addressId)) ?? fail(404, '地址不存在')
}

function keepOneDefault(userId: number, chosen: ShippingAddress) {
  if (chosen.defaultFlag !== 1) return
  for (const address of rowsOf(addresses, userId)) if (address !== chosen) address.defaultFlag = 0
}

answer(userApi.getAddressList, (asked) => rowsOf(addresses, requireUser(asked).userId))
answer(userApi.getDefaultAddress, (asked) => rowsOf(addresses, requireUser(asked).userId).find(({ defaultFlag }) => defaultFlag === 1) ?? null)
answer(userApi.getAddressDetail, (asked) => findAddress(requireUser(asked).userId, asked.params.addressId))
answer(userApi.addAddress, (asked) => {
  const { userId } = requireUser(asked)
  const address = { ...asked.data, addressId: (ids.last += 1) }
  rowsOf(addresses, userId).push(address)
  keepOneDefault(userId, address)
  return address
})
answer(userApi.updateAddress, (asked) => {
  const { userId } = requireUser(asked)
  const { isResolve: _, ...changes } = asked.data
  const address = findAddress(userId, changes.addressId)
  if (!changes.cityName) fail(500, '请完善省市区信息')
  Object.assign(address, changes, { addressId: address.addressId })
  keepOneDefault(userId, address)
})
answer(userApi.deleteAddress, (asked) => {
  const { userId } = requireUser(asked)
  const address = findAddress(userId, asked.params.addressId)
  addresses.set(userId, rowsOf(addresses, userId).filter((other) => other !== address))
})
