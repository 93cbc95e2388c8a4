import { cardApi, type NotesItem } from '@/serve/card'
import { pageOptions } from '@/serve/request'
import { createSwitch } from './createSwitch'

/** Whether the user likes a post, and its number of likes. */
export type Praise = Pick<NotesItem, 'isLike' | 'notesLikeCount'>

/** Likes or unlikes a post. */
export const switchPraise = createSwitch<Praise>({
  async send(notesId) {
    const reply = await cardApi.praiseNotes({ notesId })
    // The response contains only the number of likes, which other users change too.
    return reply && { ...reply, data: undefined }
  },
  async read(notesId) {
    const reply = await cardApi.getNotesDetail(notesId, pageOptions)
    const post = reply?.data
    return reply && { ...reply, data: post && { isLike: post.isLike ?? false, notesLikeCount: post.notesLikeCount ?? 0 } }
  },
  isOn: ({ isLike = false }) => isLike,
})
