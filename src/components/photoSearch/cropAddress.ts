import type { CardDetection } from '@/serve/card'

interface Size {
  width: number
  height: number
}

/** The address of a photo cropped to its card. The picture store does the cropping. `bbox` holds fractions of the size. */
export function cropAddress(
  address: string,
  [left, top, right, bottom]: NonNullable<CardDetection['bbox']>,
  { width, height }: Size,
): string {
  const [x, y, w, h] = [left * width, top * height, (right - left) * width, (bottom - top) * height].map(Math.ceil)
  return `${address}?x-oss-process=image/crop,x_${x},y_${y},w_${w},h_${h}`
}
