import { shapeOf } from '@/platform/drawing'
import type { NotesItem } from '@/serve/card'
import { thumbnail } from '@/utils/images'

/** Width by height. What has taken its place keeps it. */
const shapes = new Map<string, number>()

/** ms; what takes longer stands in a square. */
const patience = 1500

export const coverShape = (cover: string) => shapes.get(cover) ?? 1

/** Posts come once the shapes of their covers are known: none moves under a finger when the pictures arrive. */
export async function learnCovers(posts: readonly NotesItem[]) {
  const isNew = (cover: string) => cover !== '' && !shapes.has(cover)
  const covers = posts.map(({ converImgs }) => thumbnail(converImgs)).filter(isNew)
  await Promise.all(covers.map(async (cover) => shapes.set(cover, (await shapeOf(cover, patience)) ?? 1)))
}
