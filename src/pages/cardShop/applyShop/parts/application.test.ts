import { expect, test } from 'vitest'
import { createApplication, createDraft, hasArrived } from './application'

const facts = {
  shopName: '晨光卡社',
  provinceName: '北京市',
  cityName: '北京市',
  regionName: '东城区',
  shopOpenTime: '10:00:00',
  status: 2,
}
const stored = { ...facts, ShopProject: '篮球,旧分类' }

test('what nobody touched is sent as it was stored, and no service as an empty text', () => {
  const draft = createDraft(stored)
  expect(createApplication(draft, 'licence.jpg')).toMatchObject({
    ...facts,
    address: '北京市东城区',
    shopProject: '篮球,旧分类',
    shopService: '',
    shopLicenceOss: 'licence.jpg',
  })
})

test.each([
  ['waits for its review', {}, true],
  ['was approved already', { status: 1 }, true],
  ['is still the refused one', { status: 2 }, false],
  ['is what another phone sent', { shopName: '南山卡铺' }, false],
])('an application without a reply has arrived, or not, when the stored one %s', (_, change, arrived) => {
  const sent = createApplication(createDraft(stored), '')
  expect(hasArrived(sent, { ...sent, status: 0, ...change })).toBe(arrived)
})
