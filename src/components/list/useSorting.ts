// oxlint-disable-next-line import/no-named-as-default -- its types know no other export
import Sortable from 'sortablejs'
import { watch, type ShallowRef } from 'vue'

/** Rows of an element that are dragged by their handles. `moved` puts them into their new order. */
export function useSorting(area: Readonly<ShallowRef<HTMLElement | null>>, handle: string, moved: (from: number, to: number) => void) {
  watch(area, (element, _, onCleanup) => {
    if (!element) return
    const sorting = Sortable.create(element, {
      handle,
      animation: 150,
      // The browser's own dragging knows no fingers.
      forceFallback: true,
      onEnd({ from, item, oldIndex, newIndex }) {
        if (oldIndex === undefined || newIndex === undefined || oldIndex === newIndex) return
        // The rows are drawn from their data: the element goes back, or it would be moved twice.
        from.insertBefore(item, from.children[oldIndex + Number(oldIndex > newIndex)] ?? null)
        moved(oldIndex, newIndex)
      },
    })
    onCleanup(() => sorting.destroy())
  })
}
