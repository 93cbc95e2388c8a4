/*
 * Joins the search state to a paged list of users, 20 per page. The list's query is the search
 * count, not the text, and its `when` condition fails while the searched text is empty.
 */
import { usePagedList } from '@/components/list/usePagedList'
import { useTabSearch } from '@/components/list/useTabSearch'
import { cardApi, type FoundUser } from '@/serve/card'

/** Searches people by name. */
export function usePeopleSearch() {
  const search = useTabSearch()
  const found = usePagedList({
    size: 20,
    load: (pageNumber, pageSize, loadOptions) => cardApi.searchUser({ page: pageNumber, pageSize, keyword: search.searched }, loadOptions),
    rows: ({ usersNickNameList }) => usersNickNameList,
    keyOf: ({ userId }: FoundUser) => userId,
    query: () => search.searchCount,
    when: () => search.searched !== '',
  })
  return { search, found }
}
