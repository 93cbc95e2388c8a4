/*
 * Checks which advert texts `readHomeAdvert` accepts, and what it reads from them.
 */
import { expect, test } from 'vitest'
import { readHomeAdvert } from './homeAdverts'

/**
 * The keys are the accepted values of `showPage`; an inherited name such as "toString" doesn't
 * count. With 3 recorded for seen.png, a `popFrequency` of 4 is still due.
 */
const noneShown = { tabHome: { 'seen.png': { popFrequency: 3 } }, tabGroup: {}, tabP2P: {}, tabMy: {}, marginWallet: {}, wallet: {} }

test.each([
  ['\na.png?data={"popMode":2,"adEvent":"/pages/auction/index?auctionItemId=5"}', 'tabHome a.png /pages/auction/index?auctionItemId=5'],
  [`b.png?data=${encodeURIComponent('{"popMode":0,"showPage":"wallet","startTime":100,"endTime":100}')}`, 'wallet b.png '],
  ['seen.png?data={"popMode":0,"popFrequency":4}', 'tabHome seen.png '],
  ['seen.png?data={"popMode":0,"popFrequency":3}', undefined],
  ['a.png?data={"endTime":99}', undefined],
  ['a.png?data={"startTime":101}', undefined],
  ['a.png?data={"showDevices":"android"}', undefined],
  ['a.png?data={"showPage":"toString"}', undefined],
  ['a.png?data={broken}', undefined],
  ['a.png', undefined],
  ['?data={}', undefined],
])('%s', (text, expected) => {
  // 100,999 ms round down to second 100: start and end at 100 both match, while an end at 99 has
  // passed.
  const advert = readHomeAdvert(text, noneShown, 100_999, 'ios')
  expect(advert && `${advert.route} ${advert.pathname} ${advert.adEvent}`).toBe(expected)
})
