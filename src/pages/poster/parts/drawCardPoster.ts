import { drawCode, drawWhole, shorten, type Pen } from '@/components/poster/drawing'
import type { CabinetTotalInfo } from '@/serve/cabinet'
import { settings } from '@/settings'
import { formatThousands } from '@/utils/money'

/** A background, and the places of the cards and the QR code on it. */
export interface PosterBackground {
  url: string
  left: number
  top: number
  /** Distance of the QR code from the right and the bottom edge. */
  right: number
  bottom: number
}

export interface Poster {
  background: PosterBackground
  /** URLs of the cards' pictures. */
  cards: readonly string[]
  /** Owner and totals, for a poster of a cabinet. */
  cabinet?: CabinetTotalInfo
}

export const posterSize = { width: 539, height: 841 }
const codeWidth = 112

function drawCabinet(pen: Pen, { nickName = '', totalRmb, total }: CabinetTotalInfo) {
  pen.fillStyle = '#fff'
  pen.textBaseline = 'middle'
  const font = (size: number) => (pen.font = `600 ${size}px sans-serif`)
  font(38)
  const name = shorten(pen, nickName, 0.8 * (posterSize.width - 84))
  pen.fillText(name, 42, 95)
  const end = 42 + pen.measureText(name).width
  font(26)
  pen.fillText('的卡柜', end + 8, 98)
  font(40)
  // The maximum width keeps the amount off the QR code. An amount that is not a number is shown as received.
  pen.fillText(formatThousands(totalRmb ?? '') || String(totalRmb ?? ''), 182, posterSize.height - 139, 190)
  pen.fillText(String(total ?? ''), 182, posterSize.height - 72)
}

/** Returns false when a card's picture is missing. */
export async function drawCardPoster(pen: Pen, { background, cards, cabinet }: Poster): Promise<boolean> {
  const { width, height } = posterSize
  pen.fillStyle = '#121317'
  pen.fillRect(0, 0, width, height)
  if (background.url) await drawWhole(pen, background.url, { left: 0, top: 0, width, height })
  if (cabinet) drawCabinet(pen, cabinet)
  const box = cabinet ? { width: 456, height: 350 } : { width: 249, height: 400 }
  const shown = cards.slice(0, 2)
  // The cards of a cabinet are centred.
  const start = background.left + (cabinet ? (box.width - shown.length * 217 - (shown.length - 1) * 11) / 2 : (box.width - 217 - 11) / 2)
  Object.assign(pen, { shadowColor: 'rgb(0 0 0 / 45%)', shadowBlur: 36, shadowOffsetY: 12 })
  const drawn = await Promise.all(
    shown.map((address, i) => drawWhole(pen, address, { left: start + i * 228, top: background.top, width: 217, height: box.height })),
  )
  pen.shadowColor = 'transparent'
  drawCode(pen, `${settings.siteBase}/home`, {
    left: width - background.right - codeWidth,
    top: height - background.bottom - codeWidth,
    width: codeWidth,
  })
  return drawn.length > 0 && drawn.every(Boolean)
}
