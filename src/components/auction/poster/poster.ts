// A poster of auctioned cards. The app stores this data, and the web page behind the shared link draws the poster from it.

/** The public data of a card. */
export interface PosterCard {
  auctionItemId: number
  /** URL. */
  img: string
  title: string
  /** Yuan. */
  price: number | string
}

/** Template for posters of more than four cards. Pictures are URLs. */
export interface GridLook {
  backImg: string
  top?: string
  bottom?: string
  titleColor?: string
  backgroundColor?: string
  btnBacColor?: string
  btnColor?: string
  priceColor?: string
}

/** The stored data. Without templates of the backend, the built-in ones are used. */
export interface PosterShareData {
  /** Backgrounds for one to four cards. */
  posterBacs: string[]
  posterMultiBacsInfo: GridLook[]
  shareItems: PosterCard[]
}

const picture = (name: string) => `/static/image/${name}.png`

const builtInBackgrounds = ['posterBac', 'posterBac1', 'posterBac2', 'posterBac3'].map(picture)

const builtInGrids = (
  [
    ['#31D8D9', '#000', '#31D8D9', '#000', '#fff'],
    ['#90F979', '#000', '#90F979', '#000', '#fff'],
    ['#6E5FFC', '#EFFDFE', '#6E5FFC', '#fff', '#000'],
    ['#000000', '#FFFFFF', '#000000', '#fff', '#000'],
  ] as const
).map(([titleColor, backgroundColor, btnBacColor, btnColor, priceColor], index): Required<GridLook> => ({
  backImg: picture(`posterMultiBac${index || ''}`),
  top: picture(`posterMultiPen${index + 1}Top`),
  bottom: picture(`posterMultiPen${index + 1}Bottom`),
  titleColor,
  backgroundColor,
  btnBacColor,
  btnColor,
  priceColor,
}))

export const isGrid = ({ shareItems }: Pick<PosterShareData, 'shareItems'>) => shareItems.length > 4

/** URLs of the backgrounds to choose from. */
export function templatesOf(data: PosterShareData): string[] {
  if (isGrid(data)) return (data.posterMultiBacsInfo.length ? data.posterMultiBacsInfo : builtInGrids).map(({ backImg }) => backImg)
  return data.posterBacs.length ? data.posterBacs : builtInBackgrounds
}

const defaultColours = { titleColor: '#31D8D9', backgroundColor: '#000', btnBacColor: '#31D8D9', btnColor: '#000', priceColor: '#000' }

/** The index wraps around. */
const pick = <Look>(looks: readonly Look[], index: number) => looks[index % looks.length]

export function gridLook({ posterMultiBacsInfo }: Pick<PosterShareData, 'posterMultiBacsInfo'>, index: number): GridLook {
  const given = pick(posterMultiBacsInfo, index)
  if (!given) return pick(builtInGrids, index) as GridLook
  const chosen = Object.fromEntries(Object.entries(given).filter(([, value]) => value))
  return { ...defaultColours, ...chosen, backImg: given.backImg }
}

export const backgroundOf = (data: PosterShareData, index: number) => pick(templatesOf(data), index) ?? ''

/** URL of the decoration over the background; there is one for each number of cards. */
export const decorationOf = ({ shareItems }: Pick<PosterShareData, 'shareItems'>) =>
  picture(`posterBacPendant${shareItems.length - 1 || ''}`)

/** Dark backgrounds get a white title. Backgrounds of the backend count as dark. */
export const hasDarkBack = (data: PosterShareData, index: number) => data.posterBacs.length > 0 || index % builtInBackgrounds.length < 2

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)
const listOf = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : [])
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

/** Decodes a stored poster: UTF-16 text, encoded as JSON more than once. Returns undefined for other data. */
export function readPoster(stored: ArrayBuffer): PosterShareData | undefined {
  let value: unknown = new TextDecoder('utf-16le').decode(stored)
  try {
    // oxlint-disable-next-line no-restricted-properties -- validated below: the page of a shared poster must stay small
    while (typeof value === 'string') value = JSON.parse(value)
  } catch {
    return undefined
  }
  if (!isRecord(value)) return undefined
  const shareItems = listOf(value.shareItems).map(({ auctionItemId, img, title, price }) => ({
    auctionItemId: Number(auctionItemId),
    img: textOf(img),
    title: textOf(title),
    price: textOf(price),
  }))
  const posterBacs = Array.isArray(value.posterBacs) ? value.posterBacs.map(textOf).filter(Boolean) : []
  return { shareItems, posterBacs, posterMultiBacsInfo: listOf(value.posterMultiBacsInfo) as unknown as GridLook[] }
}
