import { readAspectRatio } from '@/platform/drawing'
import type { NotesItem } from '@/serve/card'
import { thumbnail } from '@/utils/images'

/** Width divided by height, by picture URL. Never changed afterwards, so that shown rows don't move. */
const aspectRatios = new Map<string, number>()

/** A picture that takes longer gets a square. */
const measureTimeoutMs = 1500

export const coverAspectRatio = (cover: string) => aspectRatios.get(cover) ?? 1

/** Measures the covers before their posts are shown, so that rows don't move when the pictures load. */
export async function measureCovers(posts: readonly NotesItem[]) {
  const isNew = (cover: string) => cover !== '' && !aspectRatios.has(cover)
  const covers = posts.map(({ converImgs }) => thumbnail(converImgs)).filter(isNew)
  await Promise.all(covers.map(async (cover) => aspectRatios.set(cover, (await readAspectRatio(cover, measureTimeoutMs)) ?? 1)))
}
