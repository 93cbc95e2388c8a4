import { cardApi, type NotesItem } from '@/serve/card'
import { askQuietly } from '@/utils/request'
import { createSwitch } from './createSwitch'

/** Whether the user likes a post, and how many do. */
export type Praise = Pick<NotesItem, 'isLike' | 'notesLikeCount'>

/** Likes a post, or no longer. */
export const switchPraise = createSwitch<Praise, Praise>({
  async send(notesId, { isLike = false, notesLikeCount = 0 }) {
    const reply = await cardApi.praiseNotes({ notesId })
    if (reply?.resultCode !== 200) return reply && { ...reply, data: undefined }
    const step = isLike ? -1 : 1
    const count = reply.data ?? notesLikeCount + step
    // Not the way it should go: the user may have switched it on another phone before. How it stands now is looked up.
    if ((count - notesLikeCount) * step <= 0) return { ...reply, data: undefined }
    return { ...reply, data: { isLike: !isLike, notesLikeCount: Math.max(0, count) } }
  },
  async read(notesId) {
    const reply = await askQuietly(() => cardApi.getNotesDetail(notesId))
    const { isLike = false, notesLikeCount = 0 } = reply?.data ?? {}
    return reply && { ...reply, data: { isLike, notesLikeCount } }
  },
})
