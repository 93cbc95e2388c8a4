/*
 * Checks when `useTabSearch` takes over the typed text and counts a search, using a real tab ref
 * and filter.
 */
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { createFilter } from './createFilter'
import { useTabSearch } from './useTabSearch'

test('typed text is applied only by a search, a filter or another tab', () => {
  const tab = ref(0)
  const filter = createFilter(() => ({ rookie: false }))
  const search = useTabSearch({ tab, filter })
  const state = () => [search.searched, search.searchCount]

  search.text = ' 库里 '
  expect(state()).toEqual(['', 0])
  filter.apply()
  expect(state()).toEqual(['库里', 1])
  search.search()
  expect(state()).toEqual(['库里', 2])
  // Trimmed, the text equals the last searched one, so this change of tab adds no search.
  tab.value = 1
  expect(state()).toEqual(['库里', 2])
  search.text = ''
  tab.value = 0
  expect(state()).toEqual(['', 3])
})
