import { useRecord } from '@/components/page/useRecord'
import { cardApi } from '@/serve/card'
import { readNumber } from '@/utils/query'

/** The post with the id from a page's query; `missing` without an id. */
export function usePost(id: unknown) {
  const notesId = readNumber(id) ?? 0
  return useRecord({
    load: (loadOptions) => (notesId ? cardApi.getNotesDetail(notesId, loadOptions) : Promise.resolve({ resultCode: 200, message: '' })),
    read: (post) => post && { ...post, notesId },
  })
}
