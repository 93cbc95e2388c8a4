import type { MessageAttach } from '@/platform/im'

const maxSide = 180
const minSide = 72

/** The space reserved for a picture before it loads. Very tall or wide pictures are cropped. */
export function pictureBox({ w, h }: Pick<MessageAttach, 'w' | 'h'>): { width: string; height: string } {
  if (!w || !h) return { width: '132px', height: '132px' }
  const scale = Math.min(1, maxSide / Math.max(w, h))
  const fit = (length: number) => `${Math.round(Math.max(minSide, length * scale))}px`
  return { width: fit(w), height: fit(h) }
}
