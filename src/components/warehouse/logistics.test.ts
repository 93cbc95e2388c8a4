/*
 * Describes parcels from full, malformed and empty replies: a numeric tracking number becomes
 * text, and an unreadable or absent history becomes an empty list.
 */
import { expect, test } from 'vitest'
import { describeLogistics } from './logistics'

const track = [{ ftime: '2026-12-20 08:00:00', context: '已签收' }]

test.each([
  [{ trackNumber: 'SF1', jsonData: JSON.stringify(track), thirdState: '3' }, ['顺丰快递', 'SF1', track]],
  [{ trackNumber: 8830, jsonData: '{oops' }, ['快递信息', '8830', []]],
  [{}, ['快递信息', '', []]],
])('a parcel from %j', (reply, described) => {
  const { logisticsCompany, trackingNumber, jsonData } = describeLogistics(reply)
  expect([logisticsCompany, trackingNumber, jsonData]).toEqual(described)
})
