import { systemInfo } from '@/platform/system'
import { appConfig } from '@/settings'

// The backend identifies pictures by object key, full URL or catalogue card id. The picture store resizes a picture when its URL
// contains `x-oss-process`.

const processed = 'x-oss-process'

/** Also true for a bare file name, which looks like a host name. */
export const isUrl = (text: string) => /^(https?:\/\/)?[\w.-]+\.[a-z]{2,6}(\/[\w.-]*)*$/i.test(text)

export function encodeChineseInUrl(text: string): string {
  return text.replace(/[\u4e00-\u9fa5]+/g, encodeURIComponent)
}

/** True for files on the phone, which the picture store can't resize. */
const isLocal = (address: string) => /^(blob|data):/i.test(address)
/** True for URLs that need no base URL. */
const isAbsolute = (address: string) => isLocal(address) || /^https?:\/\//i.test(address)

/** False for pictures on other servers: loading a picture would reveal the user's IP address to that server. */
export const isOwnPicture = (address = '') => !/^https?:/i.test(address) || address.startsWith(`${appConfig.oss}/`)

function chooseSuffix(address: string, suffix: string, formatOnly: boolean): string {
  if (address.includes('image/resize')) return ''
  if (address.includes(processed)) return formatOnly ? '%2Cimage/format%2Cjpg' : '%2Cimage/resize%2Cw_500%2Cm_lfit'
  return suffix || `?${processed}=image/${formatOnly ? '' : 'resize%2Cw_350%2Cm_lfit/'}format%2Cjpg`
}

/**
 * Returns the URL of a picture. `size`: true requests a thumbnail 350 pixels wide; a text is used in place of `suffix`.
 * `suffix`: query for the picture store. `formatOnly`: keeps the size and requests a JPEG.
 */
export function getOssImgurl(
  address: string | null | undefined,
  size: boolean | string = false,
  suffix = '',
  formatOnly: unknown = false,
): string {
  if (!address) return ''
  const base = appConfig.oss
  if (!address.includes(base) && (isAbsolute(address) || isUrl(address))) return address
  const own = typeof size === 'string' ? size : suffix
  const ending = size ? chooseSuffix(address, own, Boolean(formatOnly)) : ''
  const encoded = encodeChineseInUrl(address)
  return encoded.startsWith(base) || isUrl(encoded) ? encoded + ending : `${base}/${encoded}${ending}`
}

/** 350 pixels wide, for lists. */
export const thumbnail = (key: string | null | undefined) => getOssImgurl(key, true)

/** The picture in its original size, converted to JPEG. `getOssImgurl` alone returns the uploaded file. */
export const largePicture = (key: string | null | undefined) => getOssImgurl(key, true, '', true)

/** 750 pixels wide, as WebP. Kept small because the cards below load at the same time. */
export const bannerPicture = (address: string) => getOssImgurl(address, `?${processed}=image/resize,w_750,m_lfit/format,webp`)

/** Splits a record's pictures (object keys or URLs, comma-separated). */
export const picturesOf = (imgs: string | null | undefined) => (imgs ?? '').split(',').filter(Boolean)

/** The file name of a catalogue card's picture, without ".jpg". */
export const cardPriceImageName = (cardId: string) => encodeURIComponent(cardId) || 'empty'

/** The first entry of a comma-separated list. A query inside an entry may contain commas too. */
const firstOf = (list: string) => list.split(list.includes('?') ? /,(?=https?:|userUpImage)/ : ',')[0] ?? ''

function locateCardImage(entry: string): string {
  const { oss, ossCardPrice } = appConfig
  if (isAbsolute(entry)) return entry
  if (entry.startsWith('userUpImage')) return `${oss}/${entry}`
  if (entry.includes('all_cardset_item')) return `${ossCardPrice}/${entry}`
  return `${ossCardPrice}/all_cardset_item/${cardPriceImageName(entry)}.jpg`
}

/**
 * Returns the URL of a catalogue card's picture; of the first one when `value` is a comma-separated list.
 * `height` in rpx requests a sharpened picture of that height instead of the 180 × 240 thumbnail.
 */
export function getCardImageUrl(value: string | number | null | undefined, size = true, height = 0): string {
  const text = String(value ?? '')
  if (isLocal(text)) return text
  const entry = firstOf(text)
  const address = locateCardImage(entry)
  if (!size || entry.includes('image/resize')) return address
  const pixels = Math.floor((height * systemInfo().windowWidth) / 750)
  const steps = height
    ? `image/resize,h_${pixels},m_lfit,image/format,jpg,image/sharpen,200`
    : 'image/resize,m_fill,h_240,w_180,image/format,jpg'
  const separator = entry.includes(processed) ? ',' : `${entry.includes('?') ? '&' : '?'}${processed}=`
  return address + separator + steps
}
