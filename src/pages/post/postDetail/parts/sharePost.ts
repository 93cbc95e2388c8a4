/*
 * Requests the share text for a post and, once `tellOutcome` accepts the reply, passes it in a web
 * link to `shareWithLog`.
 */
import { userApi } from '@/serve/user'
import type { NotesItem } from '@/serve/card'
import { tellOutcome } from '@/services/outcome'
import { shareWithLog } from '@/services/sharing'
import { getOssImgurl } from '@/utils/images'

/** Shares a link to the post's page on the product's web site. */
export async function sharePost({ notesId, notesTitle, converImgs }: NotesItem) {
  // Kept as a promise, so that `tellOutcome` and the later `await` use the same single request.
  const reply = userApi.shareNotetoWx({ notesId })
  if (!(await tellOutcome(reply))) return
  const text = (await reply)?.data ?? ''
  shareWithLog(
    { title: notesTitle || 'Tessaro资讯', imageUrl: getOssImgurl(converImgs) },
    {
      url: 'nnotesInfo.html',
      urlParams: `?url=${encodeURIComponent(text)}&notesId=${notesId}`,
      shareType: 'poster',
      json: JSON.stringify({ notesId }),
    },
  )
}
