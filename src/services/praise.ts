import { cardApi, type NotesItem } from '@/serve/card'
import { pageOptions } from '@/serve/request'
import { createSwitch } from './createSwitch'

/** Whether the user likes a post, and how many do. */
export type Praise = Pick<NotesItem, 'isLike' | 'notesLikeCount'>

/** Likes a post, or no longer. */
export const switchPraise = createSwitch<Praise>({
  async send(notesId) {
    const reply = await cardApi.praiseNotes({ notesId })
    // Its number doesn't tell which way it went: others like the post meanwhile.
    return reply && { ...reply, data: undefined }
  },
  async read(notesId) {
    const reply = await cardApi.getNotesDetail(notesId, pageOptions)
    const post = reply?.data
    return reply && { ...reply, data: post && { isLike: post.isLike ?? false, notesLikeCount: post.notesLikeCount ?? 0 } }
  },
  isOn: ({ isLike = false }) => isLike,
})
