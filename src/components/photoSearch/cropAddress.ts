import type { CardDetection } from '@/serve/card'

interface Size {
  width: number
  height: number
}

/** Of a stored photo, the part that shows its card: the store does the cutting. */
export function cropAddress(
  address: string,
  [left, top, right, bottom]: NonNullable<CardDetection['bbox']>,
  { width, height }: Size,
): string {
  const [x, y, w, h] = [left * width, top * height, (right - left) * width, (bottom - top) * height].map(Math.ceil)
  return `${address}?x-oss-process=image/crop,x_${x},y_${y},w_${w},h_${h}`
}
