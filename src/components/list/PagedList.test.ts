/*
 * Mounts a PagedList in which two rows throw, one in the slot function itself and one in a child
 * component, and follows the text of the rows until their records are replaced. console.error is
 * mocked, so that the calls to it can be compared.
 */
import { createApp, h, nextTick, shallowReactive } from 'vue'
import { expect, test, vi } from 'vitest'
import PagedList from './PagedList.vue'

interface Row {
  name: string
  owner?: { name: string }
}

/** Throws for a row without an owner. */
const Card = ({ row }: { row: Row }) => h('button', { onClick: () => fail() }, row.owner?.name ?? fail())
const fail = (): string => {
  throw new Error('a fault of the row')
}

test('a row that fails to render shows an error until its record changes; a failed tap changes nothing', async () => {
  const reported = vi.spyOn(console, 'error').mockReturnValue()
  const whole = (name: string): Row => ({ name, owner: { name } })
  const list = shallowReactive({
    rows: [whole('a'), { name: 'slot' }, { name: 'child' }, whole('b')],
    keys: [1, 2, 3, 4],
    state: 'end' as const,
    outdated: false,
    refusal: '',
    loadMore: async () => true,
    refresh: async () => true,
  })
  const place = document.createElement('div')
  const app = createApp(() =>
    h(PagedList<Row>, { list }, { default: ({ row }: { row: Row }) => (row.name === 'slot' && !row.owner ? fail() : h(Card, { row })) }),
  )
  // Errors that get past the rows go to the mocked console too.
  app.config.errorHandler = (error) => console.error(error)
  app.mount(place)
  const texts = () => [...place.querySelectorAll('article, [role=article]')].map(({ textContent }) => textContent)
  await nextTick()
  expect(texts()).toEqual(['a', '这条内容无法显示', '这条内容无法显示', 'b'])
  expect(reported.mock.calls.map(([, about]) => about)).toEqual([{ part: 'row' }, { part: 'row' }])

  // The keys stay 1 to 4, so it is the new records that must make the two broken rows render
  // again.
  list.rows = [whole('a'), whole('slot'), whole('child'), whole('b')]
  await nextTick()
  // The handler throws in the first row, which must keep its text instead of showing the note.
  place.querySelector('button')?.click()
  await nextTick()
  expect(texts()).toEqual(['a', 'slot', 'child', 'b'])
  app.unmount()
})
