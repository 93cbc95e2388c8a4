import type { MessageAttach } from '@/platform/im'

const most = 180
const least = 72

/** The space reserved for a picture before it loads. Very tall or wide pictures are cropped. */
export function pictureBox({ w, h }: Pick<MessageAttach, 'w' | 'h'>): { width: string; height: string } {
  if (!w || !h) return { width: '132px', height: '132px' }
  const scale = Math.min(1, most / Math.max(w, h))
  const fit = (length: number) => `${Math.round(Math.max(least, length * scale))}px`
  return { width: fit(w), height: fit(h) }
}
