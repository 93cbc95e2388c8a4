import { defineComponent, h, onBeforeUnmount, onErrorCaptured, onMounted, shallowRef, type VNodeChild } from 'vue'
import type { Place } from './rowLayout'

/** Takes the elements of drawn rows and puts them in their places. */
export interface RowBoard {
  enter(element: HTMLElement, place: Place): void
  leave(element: HTMLElement): void
  /** For `onErrorCaptured`. */
  fail(row: object, error: unknown, info: string): false | undefined
}

interface Props<Row> {
  row: Row
  index: number
  place: Place
  board: RowBoard
  draw: ((props: { row: Row; index: number }) => VNodeChild) | undefined
}

/** In place of one that could not be drawn. */
export const drawBroken = () => h('p', { class: 'broken note' }, '这条内容无法显示')

/** One row, drawn by itself: rows that stay are not drawn again when others come and go. */
export const ListRow = defineComponent(
  <Row extends object>(props: Props<Row>) => {
    const element = shallowRef<HTMLElement>()
    onMounted(() => element.value && props.board.enter(element.value, props.place))
    onBeforeUnmount(() => element.value && props.board.leave(element.value))
    onErrorCaptured((error, _, info) => props.board.fail(props.row, error, info))
    return () =>
      h('div', { ref: element, role: 'article', 'aria-posinset': props.index + 1, 'aria-setsize': -1 }, [
        props.draw?.({ row: props.row, index: props.index }),
      ])
  },
  { name: 'ListRow', props: ['row', 'index', 'place', 'board', 'draw'] },
)
