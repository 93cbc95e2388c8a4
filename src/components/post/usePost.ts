import { useRecord } from '@/components/page/useRecord'
import { cardApi } from '@/serve/card'
import { readNumber } from '@/utils/query'

/** The post that a page's query names; without an id there is none. */
export function usePost(id: unknown) {
  const notesId = readNumber(id) ?? 0
  return useRecord({
    load: (loadOptions) => (notesId ? cardApi.getNotesDetail(notesId, loadOptions) : Promise.resolve({ resultCode: 200, message: '' })),
    read: (post) => post && { ...post, notesId },
    // Its author may be followed on a page that covered this one.
  })
}
