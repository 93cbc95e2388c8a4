import { defineComponent, h, onBeforeUnmount, onErrorCaptured, onMounted, shallowRef, type VNodeChild } from 'vue'
import type { Place } from './rowLayout'

/** Keeps the elements of rendered rows in their positions. */
export interface RowRegistry {
  register(element: HTMLElement, place: Place): void
  unregister(element: HTMLElement): void
  /** For `onErrorCaptured`. */
  reportFailure(row: object, error: unknown, info: string): false | undefined
}

interface Props<Row> {
  row: Row
  index: number
  place: Place
  registry: RowRegistry
  render: ((props: { row: Row; index: number }) => VNodeChild) | undefined
}

/** Shown instead of a row that failed to render. */
export const renderBroken = () => h('p', { class: 'broken note' }, '这条内容无法显示')

/** Each row is a component, so that the other rows don't render again when one is added or removed. */
export const ListRow = defineComponent(
  <Row extends object>(props: Props<Row>) => {
    const element = shallowRef<HTMLElement>()
    onMounted(() => element.value && props.registry.register(element.value, props.place))
    onBeforeUnmount(() => element.value && props.registry.unregister(element.value))
    onErrorCaptured((error, _, info) => props.registry.reportFailure(props.row, error, info))
    return () =>
      h('div', { ref: element, role: 'article', 'aria-posinset': props.index + 1, 'aria-setsize': -1 }, [
        props.render?.({ row: props.row, index: props.index }),
      ])
  },
  { name: 'ListRow', props: ['row', 'index', 'place', 'registry', 'render'] },
)
