import { systemInfo } from '@/platform/system'
import { appConfig } from '@/settings'

// Pictures arrive as object keys, full addresses, or ids of catalogue cards. The store resizes what it
// serves when the address asks for it by `x-oss-process`.

const processed = 'x-oss-process'

/** Also true for a bare file name, which reads like a host. */
export const isUrl = (text: string) => /^(https?:\/\/)?[\w.-]+\.[a-z]{2,6}(\/[\w.-]*)*$/i.test(text)

export function encodeChineseInUrl(text: string): string {
  return text.replace(/[\u4e00-\u9fa5]+/g, encodeURIComponent)
}

/** A file on the phone, that no store can resize. */
const isLocal = (address: string) => /^(blob|data):/i.test(address)
/** Addresses that stand for themselves. */
const isAbsolute = (address: string) => isLocal(address) || /^https?:\/\//i.test(address)

/** Not one that somebody else keeps, and who would learn by it who looks, and where. */
export const isOwnPicture = (address = '') => !/^https?:/i.test(address) || address.startsWith(`${appConfig.oss}/`)

function chooseSuffix(address: string, suffix: string, formatOnly: boolean): string {
  if (address.includes('image/resize')) return ''
  if (address.includes(processed)) return formatOnly ? '%2Cimage/format%2Cjpg' : '%2Cimage/resize%2Cw_500%2Cm_lfit'
  return suffix || `?${processed}=image/${formatOnly ? '' : 'resize%2Cw_350%2Cm_lfit/'}format%2Cjpg`
}

/**
 * The address of a picture. `size` true asks for a thumbnail, 350 pixels wide; a text is a processing suffix
 * of the caller's own, and so is `suffix`. `formatOnly` keeps the size and asks for a JPEG.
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

/** For lists: 350 pixels wide. */
export const thumbnail = (key: string | null | undefined) => getOssImgurl(key, true)

/** In its own size, as a JPEG whatever was uploaded. `getOssImgurl` alone gives the upload itself. */
export const largePicture = (key: string | null | undefined) => getOssImgurl(key, true, '', true)

/** As wide as a phone's screen: the cards below wait for their pictures too. */
export const bannerPicture = (address: string) => getOssImgurl(address, `?${processed}=image/resize,w_750,m_lfit/format,webp`)

/** Keys or addresses of a record's pictures, which it holds as one text joined by commas. */
export const picturesOf = (imgs: string | null | undefined) => (imgs ?? '').split(',').filter(Boolean)

/** The file name of a catalogue card's picture, without ".jpg". */
export const cardPriceImageName = (cardId: string) => encodeURIComponent(cardId) || 'empty'

/** Of a list joined by commas. A query may hold commas of its own. */
const firstOf = (list: string) => list.split(list.includes('?') ? /,(?=https?:|userUpImage)/ : ',')[0] ?? ''

function locateCardImage(entry: string): string {
  const { oss, ossCardPrice } = appConfig
  if (isAbsolute(entry)) return entry
  if (entry.startsWith('userUpImage')) return `${oss}/${entry}`
  if (entry.includes('all_cardset_item')) return `${ossCardPrice}/${entry}`
  return `${ossCardPrice}/all_cardset_item/${cardPriceImageName(entry)}.jpg`
}

/**
 * The address of a catalogue card's picture, of the first one in a list joined by commas.
 * `height` in rpx gives a sharpened picture of that height instead of the 180 × 240 thumbnail.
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
  const joint = entry.includes(processed) ? ',' : `${entry.includes('?') ? '&' : '?'}${processed}=`
  return address + joint + steps
}
