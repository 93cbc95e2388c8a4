/*
 * Checks the way of a group's preferences into its record and back. A new group and a change store
 * the same choices as JSON, but differ in the separate fields beside it. Reading must return what
 * was stored, and fall back to empty preferences when the record is unusable.
 */
import { expect, test } from 'vitest'
import type { CardFilter } from '@/serve/card'
import { describeChange, describeNewGroup, readGroupPreference, type ChosenPreference } from './groupPreference'

/**
 * The last digit of an id decides the flag sent for a new group: 10001 gives 1 for `rc`, 20002
 * gives 0 for `auto`, and 50003 gives -1 for `patch`.
 */
const cardData: CardFilter = {
  year: '',
  brand: '',
  setName: '',
  cardSet: '',
  rc: { id: 10_001, name: '仅新秀' },
  psa: { id: 30_001, name: '评级卡' },
  auto: { id: 20_002, name: '非签字' },
  patch: { id: 50_003, name: '全部' },
}
const sport = { id: 1, name: '篮球', ename: 'Basketball', imgs: 'https://example.com/basketball.png', checked: true }
const players = [
  { id: 1001, cname: '姚明', name: 'Yao Ming', checked: true },
  { id: 1002, cname: '林书豪' },
]
const chosen: ChosenPreference = { sportList: [sport], playerList: players, cardData, comment: '只聊新秀' }
const founded = { name: '新秀群', avatar: 'https://example.com/a.jpg', joinMode: '1' } as const

test('a new group stores the chosen preferences, without the fields that only the form needs', () => {
  const body = describeNewGroup(founded, chosen)
  expect(body).toMatchObject({
    ...founded,
    beInviteMode: '1',
    intro: '只聊新秀',
    sportId: '1',
    playerIds: '1001,1002',
    player: '姚明/Yao Ming,林书豪',
    rc: 1,
    auto: 0,
    patch: -1,
    type: 0,
  })
  expect(JSON.parse(body?.jsonData ?? '')).toMatchObject({
    sportLabels: ['1'],
    playerLabels: ['1001', '1002'],
    rookie: 10_001,
    garded: 30_001,
    auto: 20_002,
    memorabilia: 50_003,
  })
  // The image address and the `checked` mark would only use up room in a record limited to 1024
  // characters.
  expect(body?.jsonData).not.toMatch(/example|checked/)
  // The comment comes from the group's own introduction, not from the copy in the JSON, so a later
  // edit wins.
  expect(readGroupPreference({ serverExt: body?.jsonData, intro: '改过的介绍' })).toEqual({
    sportList: [{ id: 1, name: '篮球', ename: 'Basketball' }],
    playerList: [
      { id: 1001, cname: '姚明', name: 'Yao Ming' },
      { id: 1002, cname: '林书豪' },
    ],
    cardData,
    comment: '改过的介绍',
  })
  expect(describeNewGroup(founded, { ...chosen, sportList: [] })?.sportId).toBe('')
})

test('a record has room for four players, but not for twelve', () => {
  // Each such player takes a little over 100 characters, because the id and the names are stored
  // more than once. Twelve therefore exceed 1024 by themselves.
  const many = (count: number) =>
    Array.from({ length: count }, (_, n) => ({ id: 100_000 + n, cname: '扬尼斯·阿德托昆博', name: 'Giannis Antetokounmpo' }))
  expect(describeNewGroup(founded, { ...chosen, playerList: many(4) })).toBeDefined()
  expect(describeNewGroup(founded, { ...chosen, playerList: many(12) })).toBeUndefined()
})

test('a change sends the choices in the record, and leaves its labels empty', () => {
  const { jsonData, ...body } = describeChange(5, chosen)
  // The four attributes are 1 whatever was chosen; the choice itself travels as option ids in
  // `jsonData`.
  expect(body).toEqual({ tid: 5, intro: '只聊新秀', sportId: '1', playerList: '1001,1002', rookie: 1, garded: 1, auto: 1, memorabilia: 1 })
  expect(JSON.parse(jsonData)).toMatchObject({ sportLabels: [], playerLabels: [], players: [], rookie: 10_001, comment: '只聊新秀' })
})

test.each([undefined, '', 'no json', 'null', '{"sportList":"篮球","playerList":[null],"cardData":{"rc":1}}'])(
  'a group whose record holds %s has no preferences',
  (serverExt) => {
    // The last record is valid JSON with values of the wrong types. They are read as missing, so
    // callers still get lists and an object.
    expect(readGroupPreference({ serverExt })).toEqual({ sportList: [], playerList: [], cardData: {}, comment: '' })
  },
)
