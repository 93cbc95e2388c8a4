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
    const count = reply.data ?? notesLikeCount + (isLike ? -1 : 1)
    return { ...reply, data: { isLike: !isLike, notesLikeCount: Math.max(0, count) } }
  },
  async read(notesId) {
    const reply = await askQuietly(() => cardApi.getNotesDetail(notesId))
    const { isLike = false, notesLikeCount = 0 } = reply?.data ?? {}
    return reply && { ...reply, data: { isLike, notesLikeCount } }
  },
})
