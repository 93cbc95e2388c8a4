// oxlint-disable-next-line import/no-named-as-default -- its types know no other export
import Sortable from 'sortablejs'
import { watch, type ShallowRef } from 'vue'

/** Lets the user drag an element's rows by their handles. `moved` must put the data into the new order. */
export function useSorting(area: Readonly<ShallowRef<HTMLElement | null>>, handle: string, moved: (from: number, to: number) => void) {
  watch(area, (element, _, onCleanup) => {
    if (!element) return
    const sorting = Sortable.create(element, {
      handle,
      animation: 150,
      // The browser's own dragging doesn't support touch.
      forceFallback: true,
      onEnd({ from, item, oldIndex, newIndex }) {
        if (oldIndex === undefined || newIndex === undefined || oldIndex === newIndex) return
        // Put the element back: Vue moves it when the data changes.
        from.insertBefore(item, from.children[oldIndex + Number(oldIndex > newIndex)] ?? null)
        moved(oldIndex, newIndex)
      },
    })
    onCleanup(() => sorting.destroy())
  })
}
