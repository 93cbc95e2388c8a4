import { defineComponent, h, onBeforeUnmount, onErrorCaptured, onMounted, shallowRef, type VNodeChild } from 'vue'
import type { Place } from './rowLayout'

/** Positions the elements of rendered rows. */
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

/** Shown instead of a row that failed to render. */
export const drawBroken = () => h('p', { class: 'broken note' }, '这条内容无法显示')

/** Each row is a component, so that the other rows don't render again when one is added or removed. */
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
