import { expect, test } from 'vitest'
import { settings } from '@/settings'
import { getShareLink } from './sharing'

const picture = 'https://oss.example.com/%E5%8D%A1.jpg'

test.each([
  [
    'a title is written so that it arrives whole',
    { shareType: 'card', url: 'cabinetShare.html', urlParams: '?data=%7B%7D' },
    '/cabinetShare.html?data=%7B%7D&title=100%25 银折 %26 %231 %2B&desc=&shareIcon=https://oss.example.com/卡.jpg',
  ],
  [
    'a page that needs nothing gets nothing',
    { shareType: 'auction', url: 'auctionShare.html', urlParams: '?auctionItemId=5', notParams: true },
    '/auctionShare.html?auctionItemId=5',
  ],
  ['cards are shared on a page of their own', { shareType: 'card', notParams: true }, '/cardShare.html'],
])('%s', (_, options, link) => {
  expect(getShareLink({ title: '100% 银折 & #1 +' }, picture, options)).toBe(settings.siteBase + link)
})
