import { defineComponent, h, onBeforeUnmount, onMounted, shallowRef, type VNodeChild } from 'vue'
import type { Place } from './rowLayout'

/** Takes the elements of drawn rows and puts them in their places. */
export interface RowBoard {
  enter(element: HTMLElement, place: Place): void
  leave(element: HTMLElement): void
}

interface Props<Row> {
  row: Row
  index: number
  place: Place
  board: RowBoard
  draw: ((props: { row: Row; index: number }) => VNodeChild) | undefined
}

/** One row, drawn by itself: rows that stay are not drawn again when others come and go. */
export const ListRow = defineComponent(
  <Row extends object>(props: Props<Row>) => {
    const element = shallowRef<HTMLElement>()
    onMounted(() => element.value && props.board.enter(element.value, props.place))
    onBeforeUnmount(() => element.value && props.board.leave(element.value))
    return () =>
      h('div', { ref: element, role: 'article', 'aria-posinset': props.index + 1, 'aria-setsize': -1 }, [
        props.draw?.({ row: props.row, index: props.index }),
      ])
  },
  { name: 'ListRow', props: ['row', 'index', 'place', 'board', 'draw'] },
)
