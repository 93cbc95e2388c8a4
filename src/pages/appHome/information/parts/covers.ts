import { readAspectRatio } from '@/platform/drawing'
import type { NotesItem } from '@/serve/card'
import { thumbnail } from '@/utils/images'

/** Width divided by height, by picture address. Never changed afterwards, so that shown rows don't move. */
const shapes = new Map<string, number>()

/** A picture that takes longer gets a square. */
const patience = 1500

export const coverShape = (cover: string) => shapes.get(cover) ?? 1

/** Measures the covers before their posts are shown, so that rows don't move when the pictures load. */
export async function learnCovers(posts: readonly NotesItem[]) {
  const isNew = (cover: string) => cover !== '' && !shapes.has(cover)
  const covers = posts.map(({ converImgs }) => thumbnail(converImgs)).filter(isNew)
  await Promise.all(covers.map(async (cover) => shapes.set(cover, (await readAspectRatio(cover, patience)) ?? 1)))
}
