/*
 * Checks that a shown address reveals its real host: lookalike letters encoded, a misleading user
 * part dropped, an address without host unchanged.
 */
import { expect, test } from 'vitest'
import { showAddress } from './webAddress'

test.each([
  ['https://а.cn/x?y=https://b.cn', 'https://xn--80a.cn/x?y=https://b.cn'],
  ['https://bank.cn@evil.cn/login', 'https://evil.cn/login'],
  ['HTTPS://A.cn', 'https://a.cn'],
  ['https://a.cn:8080/%E5%8D%A1', 'https://a.cn:8080/%E5%8D%A1'],
  ['https://', 'https://'],
])('%s is shown as %s', (address, shown) => expect(showAddress(address)).toBe(shown))
