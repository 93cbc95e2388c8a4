/*
 * Saves the address form against answered requests and a page that records its navigation, then
 * compares the pages opened and the requests sent. `openForm` prepares the form, while `beneath`
 * sets the pages below it, which the mocked `openPages` reports. That variable is shared by the
 * tests, so one that replaces it has to put it back. The last test calls the draft functions
 * directly.
 */
import { expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { orderApi, type AddressChange } from '@/serve/order'
import { userApi, type ShippingAddress } from '@/serve/user'
import { answer, fail, noReply, type Answer } from '@/test-answers'
import { fillPlace, findPhoneFault, pickRegion, readDraft, toSend } from './draft'
import { useAddressForm, type AddressFormQuery } from './useAddressForm'

/**
 * From the bottom of the stack to the page just below the form. Going back 2 from the form
 * therefore reaches `order`, and 3 the chat.
 */
let beneath = ['message/chat', 'order', 'list']

// Vitest moves this call above the imports. That works because `beneath` is read when `openPages`
// is called, not when the mock is created, which also lets a test change the stack later.
vi.mock('@/platform/pages', async (load) => ({
  ...(await load<object>()),
  openPages: () => [...beneath, 'form'].map((name) => ({ route: `pages/${name}/index`, fullPath: `/pages/${name}/index?orderNo=88` })),
}))

const stored: ShippingAddress = {
  addressId: 7,
  userName: '林远',
  userPhone: '13800000001',
  countryCode: 852,
  provinceName: '广东省',
  cityName: '深圳市',
  regionName: '南山区',
  detailAddress: '科技园 1 号',
  defaultFlag: 0,
}
/**
 * `addressId` differs from the 7 of `stored`, so a 7 in the order change must come from the
 * address just saved.
 */
const edit = { orderNo: '88', userId: 5, addressId: 1, diliveryType: 0 } as const

function openForm(query: AddressFormQuery) {
  // This sets the stored address for the form. A test that needs another one must answer
  // `getAddressDetail` again after `openForm`.
  answer(userApi.getAddressDetail, stored)
  const went: unknown[][] = []
  // Logs the name and arguments of a call in `went`, so that the order of calls across `back`,
  // `replace` and the opener can be compared too.
  const move = (name: string) => vi.fn(async (...to: unknown[]) => void went.push([name, ...to]))
  const page = { back: move('back'), replace: move('replace'), opener: { emit: move('tell') } }
  const form = useAddressForm(page as unknown as Parameters<typeof useAddressForm>[0], query)
  // Fills the existing draft object in place, so that new addresses are complete as well and
  // `save` has something valid to send.
  Object.assign(form.draft, readDraft(stored))
  return { ...form, went }
}

// The default stack has no payment page, so the rows for unpaid orders that need one expect
// `replace`. The row with `orderNo` 0 was opened from a page that is told about the address
// instead.
test.each<[string, AddressFormQuery, unknown[][]]>([
  ['a new address', {}, [['back']]],
  ['a new address for an order', { orderNo: '88' }, [['replace', '/pages/order/creatOrder/index', { orderNo: '88', addressId: 7 }]]],
  [
    'a new address for several orders',
    { orderNo: '88', payOrderList: true },
    [['replace', '/pages/order/payOrderList/index', { addressId: 7 }]],
  ],
  ['a changed address', { data: stored }, [['tell', 'updateAddress', 7], ['back']]],
  [
    'a corrected address of an unpaid order',
    { data: stored, orderNo: '88' },
    [['replace', '/pages/order/creatOrder/index', { orderNo: '88' }]],
  ],
  [
    'a corrected address of several unpaid orders',
    { data: stored, orderNo: 0, payOrderList: true },
    [
      ['tell', 'updateAddress', 7],
      ['back', 1],
    ],
  ],
  ['a proposal', { orderNo: '88', edit, isNoFromChat: 1 }, [['back', 2]]],
  ['a proposal from a chat', { orderNo: '88', edit }, [['back', 3]]],
])('saving %s opens the right page', async (_, query, ways) => {
  answer(userApi.addAddress, stored)
  answer(userApi.updateAddress)
  const changes = answer(orderApi.postChgAddressCard)
  const { save, went } = openForm(query)
  await save()
  expect(went).toEqual(ways)
  // An `orderNo` of 0 is falsy: correcting the address for several orders changes no single order.
  // The empty array then also proves that no order change was sent, since array lengths must
  // match.
  const isCorrection = query.data && query.orderNo
  expect(changes).toMatchObject(query.edit || isCorrection ? [{ orderNo: '88', addressId: 7, ...(query.edit && { isConfirm: 0 }) }] : [])
})

// Here the payment page is already below the form. It is told the address and reached by going
// back, and the depth counts the pages from the form: 2 with `list` in between, otherwise 1.
test.each<[string, string[], AddressFormQuery, number]>([
  ['a new address', ['order/creatOrder', 'list'], { orderNo: '88' }, 2],
  ['a new address for several orders', ['order/payOrderList', 'list'], { orderNo: '88', payOrderList: true }, 2],
  ['a completed address', ['order/creatOrder'], { data: stored, orderNo: '88' }, 1],
])('%s returns to the open payment page, which keeps its choices', async (_, pages, query, depth) => {
  const before = beneath
  beneath = pages
  answer(userApi.addAddress, stored)
  answer(userApi.updateAddress)
  answer(orderApi.postChgAddressCard)
  const { save, went } = openForm(query)
  await save()
  // Restored before the expectation, so that a mismatch doesn't leave this stack to the following
  // tests.
  beneath = before
  expect(went).toEqual([
    ['tell', 'updateAddress', 7],
    ['back', depth],
  ])
})

test('a new address is created once, even if the response is lost or the proposal is refused', async () => {
  const added = answer(userApi.addAddress, noReply)
  // The lost response is made up for by finding the new address in the list. Address 3 differs in
  // its name alone and must not be taken for it.
  answer(userApi.getAddressList, [{ ...stored, addressId: 3, userName: '别人' }, stored] as Answer<ShippingAddress[]>)
  const updated = answer(userApi.updateAddress)
  // The first order change is refused, the second accepted.
  const replies = [fail(500, '订单已发货，无法修改地址'), undefined]
  const changes: AddressChange[] = answer(orderApi.postChgAddressCard, () => replies.shift())
  const { save, went } = openForm({ orderNo: '88', edit, isNoFromChat: 1 })
  await save()
  expect([dialogs.toast?.text, went]).toEqual(['订单已发货，无法修改地址', []])
  await save()
  // The second `save` updates address 7 instead of adding another one, and both order changes name
  // it. The form closes only after the accepted one.
  expect([added.length, updated.length, changes.map(({ addressId }) => addressId), went]).toEqual([1, 1, [7, 7], [['back', 2]]])
})

test('a changed street is saved with its own city, even if another phone has changed the city', async () => {
  const sent = answer(userApi.updateAddress)
  const { draft, save } = openForm({ data: stored })
  // Another phone has changed the name and the whole place in the meantime.
  answer(userApi.getAddressDetail, {
    ...stored,
    userName: '晚风',
    provinceName: '浙江省',
    cityName: '杭州市',
    regionName: '西湖区',
    detailAddress: '灵隐路 2 号',
  })
  draft.detailAddress = '科技园 3 号'
  await save()
  // The name wasn't edited here, so the newer one is kept. The street was, and it brings along the
  // city and district of its group.
  expect(sent).toMatchObject([{ userName: '晚风', cityName: '深圳市', regionName: '南山区', detailAddress: '科技园 3 号' }])
})

test('the draft stores regions from the region sheet and from the map', () => {
  const draft = readDraft({ ...stored, countryCode: 49 })
  // Calling code 49 isn't accepted and falls back to 86.
  expect(draft).toMatchObject({ countryCode: 86, address: '广东省深圳市南山区' })
  pickRegion(draft, [{ name: '北京市' }, { name: '东城区' }])
  // A path of two names leaves the province empty, whereas the same place read from map text fills
  // province and city and leaves the district empty.
  expect(draft).toMatchObject({ provinceName: '', cityName: '北京市', regionName: '东城区', address: '北京市东城区' })
  fillPlace(draft, '北京市东城区王府井大街1号')
  expect(draft).toMatchObject({ provinceName: '北京市', cityName: '东城区', regionName: '', detailAddress: '王府井大街1号' })
  fillPlace(draft, '广东省')
  // With a province alone, `cityName` is empty and `toSend` uses the whole region text in its
  // place.
  expect(toSend(draft)).toMatchObject({ provinceName: '广东省', cityName: '广东省' })
  // The first number fails by its second digit, which must be 3 to 9, and the second has ten
  // digits instead of eleven.
  expect(['12800000000', '1380000000', '13800000001'].map(findPhoneFault)).toEqual(['手机号格式不正确', '手机号格式不正确', undefined])
})
