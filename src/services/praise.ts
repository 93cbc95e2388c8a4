import { cardApi, type NotesItem } from '@/serve/card'
import { askQuietly } from '@/utils/request'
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
    const reply = await askQuietly(() => cardApi.getNotesDetail(notesId))
    const { isLike = false, notesLikeCount = 0 } = reply?.data ?? {}
    return reply && { ...reply, data: { isLike, notesLikeCount } }
  },
  isOn: ({ isLike = false }) => isLike,
})
