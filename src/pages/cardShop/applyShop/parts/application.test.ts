/*
 * Follows an application from the stored record through the draft to what is sent, and checks how
 * `hasArrived` judges the record that is found after a lost response.
 */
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

test('unchanged fields are sent as stored, and a missing list of services as an empty text', () => {
  const draft = createDraft(stored)
  // The address names 北京市 once, although province and city both hold it.
  expect(createApplication(draft, 'licence.jpg')).toMatchObject({
    ...facts,
    address: '北京市东城区',
    shopProject: '篮球,旧分类',
    shopService: '',
    shopLicenceOss: 'licence.jpg',
  })
})

// Each change is laid over the sent fields with status 0, so `{}` means waiting for review.
test.each([
  ['is waiting for its review', {}, true],
  ['is already approved', { status: 1 }, true],
  ['is still refused', { status: 2 }, false],
  ['was sent by another phone', { shopName: '南山卡铺' }, false],
])('hasArrived, after a lost response, when the stored application %s', (_, change, arrived) => {
  const sent = createApplication(createDraft(stored), '')
  expect(hasArrived(sent, { ...sent, status: 0, ...change })).toBe(arrived)
})
