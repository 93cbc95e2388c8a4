/*
 * Compares whole links from getShareLink, so a change in order, encoding or default page shows up.
 */
import { expect, test } from 'vitest'
import { settings } from '@/settings'
import { getShareLink } from './sharing'

const picture = 'https://oss.example.com/%E5%8D%A1.jpg'

// In the title only %, &, # and + are escaped: 100% becomes 100%25, while spaces and Chinese
// characters stay. The missing summary still leaves an empty desc.
test.each([
  [
    'special characters in the title are encoded',
    { shareType: 'card', url: 'cabinetShare.html', urlParams: '?data=%7B%7D' },
    '/cabinetShare.html?data=%7B%7D&title=100%25 银折 %26 %231 %2B&desc=&shareIcon=https://oss.example.com/卡.jpg',
  ],
  [
    'notParams leaves out title, summary and icon',
    { shareType: 'auction', url: 'auctionShare.html', urlParams: '?auctionItemId=5', notParams: true },
    '/auctionShare.html?auctionItemId=5',
  ],
  ['cards have their own share page', { shareType: 'card', notParams: true }, '/cardShare.html'],
])('%s', (_, options, link) => {
  expect(getShareLink({ title: '100% 银折 & #1 +' }, picture, options)).toBe(settings.siteBase + link)
})
