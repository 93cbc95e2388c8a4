/*
 * Checks which texts pass as phone numbers and that map links carry a place unaltered.
 */
import { expect, test } from 'vitest'
import { mapAddress, readPhoneNumber } from './otherApps'

// One bad character rejects the whole text: "138+0" fails because a plus may only lead.
test.each([
  ['+86 138-0000-0002', '+8613800000002'],
  ['(0592) 5550123', '05925550123'],
  ['**21*13900000000#', undefined],
  ['13800000002;13900000000', undefined],
  ['138+0', undefined],
  ['', undefined],
  [undefined, undefined],
])('the phone number in "%s" is %s', (text, number) => expect(readPhoneNumber(text)).toBe(number))

test('an address with special characters stays one value of the link', () => {
  // Unencoded, "&" would start another parameter and "#" would cut off the rest as a fragment.
  const place = '福建省 环岛路18号&dev=1#a'
  const links = [mapAddress('baidu', place, 'ios'), mapAddress('amap', place, 'android'), mapAddress('amap', place, 'ios')].map(
    (link) => new URL(link),
  )
  expect(
    links.map(({ protocol, searchParams }) => [
      protocol,
      searchParams.get('address') ?? searchParams.get('keywords') ?? searchParams.get('name'),
    ]),
  ).toEqual([
    ['baidumap:', place],
    ['androidamap:', place],
    ['iosamap:', place],
  ])
})
