import { encode } from 'uqr'
import { loadPicture } from '@/platform/media'

// Helpers for drawing posters. All sizes are in rpx.

interface Box {
  left: number
  top: number
  width: number
  height: number
}

export type Pen = CanvasRenderingContext2D

/** Draws a whole picture in the middle of a box. Returns false, and leaves the box empty, when the picture doesn't load. */
export async function drawWhole(pen: Pen, address: string, { left, top, width, height }: Box): Promise<boolean> {
  const picture = await loadPicture(address)
  if (!picture) return false
  const scale = Math.min(width / picture.naturalWidth, height / picture.naturalHeight)
  const [drawnWidth, drawnHeight] = [picture.naturalWidth * scale, picture.naturalHeight * scale]
  pen.drawImage(picture, left + (width - drawnWidth) / 2, top + (height - drawnHeight) / 2, drawnWidth, drawnHeight)
  return true
}

interface CodeLook {
  margin?: number
  /** Up to a quarter of the code can be covered. */
  isStrong?: boolean
}

/** Draws a QR code with a white margin, which keeps it readable on any background. */
export function drawCode(
  pen: Pen,
  text: string,
  { left, top, width }: Omit<Box, 'height'>,
  { margin = 3, isStrong = false }: CodeLook = {},
) {
  const { data, size } = encode(text, { border: 0, ecc: isStrong ? 'Q' : 'L' })
  pen.fillStyle = '#fff'
  pen.fillRect(left - margin, top - margin, width + 2 * margin, width + 2 * margin)
  pen.fillStyle = '#000'
  const dot = width / size
  // Fill all dots as one shape: separate shapes leave hairlines that confuse scanners.
  pen.beginPath()
  for (const [y, row] of data.entries())
    for (const [x, isDark] of row.entries()) if (isDark) pen.rect(left + x * dot, top + y * dot, dot, dot)
  pen.fill()
}

/** Cuts text that is too wide and adds "…". */
export function shorten(pen: Pen, text: string, width: number): string {
  if (pen.measureText(text).width <= width) return text
  const letters = [...text]
  while (letters.length && pen.measureText(`${letters.join('')}…`).width > width) letters.pop()
  return `${letters.join('')}…`
}
