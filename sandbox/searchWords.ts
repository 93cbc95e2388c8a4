/*
 * Keeps a short list of keywords for each user. A search puts its keyword at the front, and the
 * user can remove one entry or clear the list; each change stores a new array.
 */
import type { SearchTag } from '@/serve/card'
import { collector } from './accounts'
import { state, getOrCreate } from './answer'

// The users' search history, newest first. Search handlers add to it.

const maxWords = 12
const searchWords = state(
  () =>
    new Map<number, SearchTag[]>([
      [
        collector,
        [
          { id: 12, Tag: '篮球 PSA 10' },
          { id: 11, Tag: '新秀' },
        ],
      ],
    ]),
)

export const wordsOf = (userId: number) => getOrCreate(searchWords, userId, () => [])

export function rememberWords(
  { userId }: { userId: number },
  { keyword = '', page, pageNumber = page }: { keyword?: string | string[]; page?: number; pageNumber?: number },
) {
  const words = String(keyword).trim()
  // Further result pages, and requests without a page number, add nothing.
  if (!userId || !words || pageNumber !== 1) return
  const others = wordsOf(userId).filter(({ Tag }) => Tag !== words)
  // A repeated keyword moves to the front with a new id: others with ids 12 and 11 give 13.
  searchWords.set(userId, [{ id: Math.max(10, ...others.map(({ id }) => id)) + 1, Tag: words }, ...others].slice(0, maxWords))
}

/** Removes an entry, or the whole history if `id` is 0. */
export function forgetWords(userId: number, id: number) {
  searchWords.set(userId, id ? wordsOf(userId).filter((words) => words.id !== id) : [])
}
