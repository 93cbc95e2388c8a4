// A poster of auctioned cards. The app stores what stands on it, and the web page behind its link draws the same from that.

/** All that leaves the app of a card. */
export interface PosterCard {
  auctionItemId: number
  /** Address. */
  img: string
  title: string
  /** Yuan. */
  price: number | string
}

/** How posters of many cards look. Colours and addresses. */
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

/** As it is stored. The first two are empty where the app's own looks serve. */
export interface PosterShareData {
  /** Backgrounds for one to four cards. */
  posterBacs: string[]
  posterMultiBacsInfo: GridLook[]
  shareItems: PosterCard[]
}

const picture = (name: string) => `/static/image/${name}.png`

const ownBacks = ['posterBac', 'posterBac1', 'posterBac2', 'posterBac3'].map(picture)

const ownGrids = (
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

/** More cards than have a place of their own stand in a grid. */
export const isGrid = ({ shareItems }: Pick<PosterShareData, 'shareItems'>) => shareItems.length > 4

/** The backgrounds to choose from. */
export function templatesOf(data: PosterShareData): string[] {
  if (isGrid(data)) return (data.posterMultiBacsInfo.length ? data.posterMultiBacsInfo : ownGrids).map(({ backImg }) => backImg)
  return data.posterBacs.length ? data.posterBacs : ownBacks
}

const plain = { titleColor: '#31D8D9', backgroundColor: '#000', btnBacColor: '#31D8D9', btnColor: '#000', priceColor: '#000' }

/** Beyond the last one they begin anew. */
const pick = <Look>(looks: readonly Look[], index: number) => looks[index % looks.length]

export function gridLook({ posterMultiBacsInfo }: Pick<PosterShareData, 'posterMultiBacsInfo'>, index: number): GridLook {
  const given = pick(posterMultiBacsInfo, index)
  if (!given) return pick(ownGrids, index) as GridLook
  const chosen = Object.fromEntries(Object.entries(given).filter(([, value]) => value))
  return { ...plain, ...chosen, backImg: given.backImg }
}

export const backOf = (data: PosterShareData, index: number) => pick(templatesOf(data), index) ?? ''

/** What lies over the background, by the number of cards. */
export const pendantOf = ({ shareItems }: Pick<PosterShareData, 'shareItems'>) => picture(`posterBacPendant${shareItems.length - 1 || ''}`)

/** On the app's own dark backgrounds, and on those that nobody knows here, the title is white. */
export const hasDarkBack = (data: PosterShareData, index: number) => data.posterBacs.length > 0 || index % ownBacks.length < 2

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)
const listOf = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : [])
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

/** A stored poster: JSON text within JSON text, in UTF-16. Nothing when it is none. */
export function readPoster(stored: ArrayBuffer): PosterShareData | undefined {
  let value: unknown = new TextDecoder('utf-16le').decode(stored)
  try {
    // oxlint-disable-next-line no-restricted-properties -- read below: the page behind a shared poster takes as little code as it can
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
