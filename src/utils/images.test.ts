/*
 * Checks the URLs that the picture helpers build from object keys, full URLs and card ids.
 * Expected values are written out in full, because separators and encoding (`,` or `%2C`, `?` or
 * `&`) differ between `getOssImgurl` and `getCardImageUrl`.
 */
import { expect, test, vi } from 'vitest'
import { appConfig } from '@/settings'
import { getCardImageUrl, getOssImgurl, largePicture, thumbnail } from './images'

vi.mock('@/platform/media', () => ({ previewImages: vi.fn() }))
// At this width 2 rpx are 1 pixel, so a height of 800 gives `h_400` below.
vi.mock('@/platform/system', () => ({ systemInfo: () => ({ windowWidth: 375 }) }))

const { oss, ossCardPrice: cards } = appConfig
/**
 * The `userUpImage` prefix makes `getCardImageUrl` use the `oss` base instead of the card base.
 */
const key = 'userUpImage/uploads/2024-08-12/a.jpg'

// `a.jpg` comes back unchanged because it passes for a host name. In the crop case with a trailing
// key, the list is cut only at the comma before `userUpImage`; the commas inside the query stay.
test.each([
  [getOssImgurl(key), `${oss}/${key}`],
  [thumbnail(key), `${oss}/${key}?x-oss-process=image/resize%2Cw_350%2Cm_lfit/format%2Cjpg`],
  [largePicture(key), `${oss}/${key}?x-oss-process=image/format%2Cjpg`],
  [getOssImgurl(key, '?x-oss-process=image/crop,x_1'), `${oss}/${key}?x-oss-process=image/crop,x_1`],
  [
    getOssImgurl(`${oss}/${key}?x-oss-process=image/crop,x_1`, true),
    `${oss}/${key}?x-oss-process=image/crop,x_1%2Cimage/resize%2Cw_500%2Cm_lfit`,
  ],
  [getOssImgurl(`${oss}/${key}?x-oss-process=image/resize,w_9`, true), `${oss}/${key}?x-oss-process=image/resize,w_9`],
  [getOssImgurl('https://elsewhere.example/a.jpg?b=1', true), 'https://elsewhere.example/a.jpg?b=1'],
  [getOssImgurl('a.jpg', true), 'a.jpg'],
  [getOssImgurl('userUpImage/卡 1.jpg'), `${oss}/userUpImage/%E5%8D%A1 1.jpg`],
  [getOssImgurl(undefined, true), ''],
  [getCardImageUrl('123,456'), `${cards}/all_cardset_item/123.jpg?x-oss-process=image/resize,m_fill,h_240,w_180,image/format,jpg`],
  [getCardImageUrl('empty', false), `${cards}/all_cardset_item/empty.jpg`],
  [getCardImageUrl(key, true, 800), `${oss}/${key}?x-oss-process=image/resize,h_400,m_lfit,image/format,jpg,image/sharpen,200`],
  [getCardImageUrl('https://elsewhere.example/a.jpg,https://elsewhere.example/b.jpg', false), 'https://elsewhere.example/a.jpg'],
  [
    getCardImageUrl('https://elsewhere.example/a.jpg?v=1', true, 800),
    'https://elsewhere.example/a.jpg?v=1&x-oss-process=image/resize,h_400,m_lfit,image/format,jpg,image/sharpen,200',
  ],
  [
    getCardImageUrl(`${oss}/${key}?x-oss-process=image/crop,x_1,y_2,${key}`),
    `${oss}/${key}?x-oss-process=image/crop,x_1,y_2,image/resize,m_fill,h_240,w_180,image/format,jpg`,
  ],
  [getCardImageUrl('data:image/png;base64,iVBORw0KGgo='), 'data:image/png;base64,iVBORw0KGgo='],
])('%#: %s', (found, expected) => {
  expect(found).toBe(expected)
})
