import { computed, onBeforeUnmount, onErrorCaptured, onMounted, shallowReactive, shallowRef, watch, type ShallowRef } from 'vue'
import { reportError } from '@/platform/reports'
import { holdTapsOf } from '@/platform/taps'
import type { RowRegistry } from './ListRow'
import { createRowLayout, type Place, type Range, type RowLayout } from './rowLayout'
import type { ScrolledRows } from './usePagedList'

interface Elements {
  scroller: Readonly<ShallowRef<HTMLElement | null>>
  /** The list without its head. The head consists of the siblings before this element and scrolls along. */
  body: Readonly<ShallowRef<HTMLElement | null>>
  /** Holds the rows, at the top of the body. */
  box: Readonly<ShallowRef<HTMLElement | null>>
}

/** Layout of a list. Also keeps the scroll position while another list is shown in its place. */
interface Memory {
  layout: RowLayout
  /** Scroll position when the list was replaced, relative to the top of the rows; -Infinity before. */
  top: number
  /** Number of the query that the rows belong to. */
  queryId?: number
}

/** A row's element and its last position. Reading the position from the element would take too long for a frame. */
interface RenderedRow {
  element: HTMLElement
  place: Place
  top: number
  column: number
}

const emptyRange: Range = { first: 0, last: -1 }
/** Rows are rendered this far beyond the screen, in px: `ahead` in the direction of scrolling, `behind` on the other side. */
const ahead = 700
const behind = 250
/** Number of rows that may stay rendered outside of this range. */
const maxExtraRows = 4
/** The next page is loaded when the end is this near, in px. */
const nearEnd = 1000

/** Renders only the rows around the screen, and keeps the visible rows in place when heights change. */
export function useRowWindow<Row extends object>(
  list: () => ScrolledRows<Row>,
  columns: () => number,
  gap: () => number,
  { scroller, body, box }: Elements,
) {
  const memories = new WeakMap<ScrolledRows<Row>, Memory>()
  const renderedRange = shallowRef(emptyRange)
  const elements = new Map<Element, RenderedRow>()
  let memory = memoryOf(list())
  let scrollTop = 0
  let screenHeight = 0
  let movesDown = true
  /** Top of the rows, and height of the sticky elements above them, in px. */
  let rowsTop = 0
  let stickyHeight = 0
  /** Height of the head below the sticky elements. This part may differ between lists. */
  let looseHeadHeight = 0
  let frame = 0
  let nearbyTimer: ReturnType<typeof setTimeout> | undefined
  /** Time when rows last moved on the screen. */
  let movedAt = Number.NEGATIVE_INFINITY

  function memoryOf(shown: ScrolledRows<Row>) {
    const known = memories.get(shown) ?? { layout: createRowLayout(columns(), gap()), top: Number.NEGATIVE_INFINITY }
    memories.set(shown, known)
    return known
  }

  /** Records that failed to render. Their rows show an error until another record replaces them. */
  const broken = shallowReactive(new WeakSet<object>())
  function reportFailure(row: object, error: unknown, info: string) {
    // Ignore errors of event handlers. Production builds report them as 5 and 6.
    if (/event handler|-[56]$/.test(info)) return undefined
    reportError(error, 'row')
    broken.add(row)
    return false
  }
  // `ListRow` captures only errors of its children, not its own.
  onErrorCaptured((error, instance, info) =>
    instance?.$options.name === 'ListRow' ? reportFailure((instance.$props as { row: Row }).row, error, info) : undefined,
  )

  const rows = computed(() => {
    const { rows: all } = list()
    return memory.layout.slice(renderedRange.value).flatMap((place) => {
      const row = all[place.index]
      if (!row) return []
      const isBroken = broken.has(row)
      // Another key replaces the whole component after a failure.
      return [{ row, place, index: place.index, isBroken, key: isBroken ? -place.id : place.id }]
    })
  })

  // Read sizes only in observers, right after a layout. Reading them while scrolling would force another layout.
  function measureSurroundings() {
    const area = scroller.value
    if (!area || !body.value || area.clientHeight === 0) return
    const returned = screenHeight === 0
    screenHeight = area.clientHeight
    if (returned && area.scrollTop !== scrollTop) area.scrollTop = scrollTop
    const before = { start: rowsTop, edge: rowsTop - stickyHeight }
    rowsTop = body.value.offsetTop
    stickyHeight = looseHeadHeight = 0
    for (const element of headElements()) {
      const style = getComputedStyle(element)
      if (style.position === 'sticky') stickyHeight = Math.max(stickyHeight, (parseFloat(style.top) || 0) + element.offsetHeight)
      looseHeadHeight = style.position === 'sticky' ? 0 : looseHeadHeight + element.offsetHeight
    }
    // Short lists can also scroll until the head is covered, so that changing tabs moves nothing.
    body.value.style.minHeight = stickyHeight > 0 ? `${screenHeight - stickyHeight}px` : ''
    // The head changed while it was out of sight: scroll by the difference. Rows that began right below the sticky elements still do so.
    const edge = rowsTop - stickyHeight
    if (!returned && scrollTop > 0 && scrollTop > Math.min(before.edge, edge)) scrollBy(Math.max(rowsTop - before.start, edge - scrollTop))
  }

  function headElements() {
    const siblings = [...(body.value?.parentElement?.children ?? [])]
    return siblings
      .slice(
        0,
        siblings.findIndex((element) => element === body.value),
      )
      .filter((element) => element instanceof HTMLElement)
  }

  function scrollTo(top: number) {
    if (!scroller.value) return
    scroller.value.scrollTop = top
    scrollTop = scroller.value.scrollTop
  }

  function scrollBy(distance: number) {
    // The finger may have scrolled further since the last event.
    if (distance !== 0 && scroller.value) scrollTo(scroller.value.scrollTop + distance)
  }

  /** Changes the layout without moving the first visible row. */
  function keepInPlace(change: () => void) {
    const { layout } = memory
    const above = scrollTop + stickyHeight - rowsTop
    const anchor = above > gap() ? layout.slice(layout.find(above, above + screenHeight)).map((place) => ({ place, top: place.top })) : []
    change()
    elements.forEach(positionRow)
    const kept = anchor.find(({ place }) => layout.has(place))
    const moved = kept ? kept.place.top - kept.top : 0
    // Far from the end, the new height can wait for the next frame, which saves this one a second layout.
    if (moved !== 0 || rowsTop + layout.height < scrollTop + 2 * screenHeight) sizeBox()
    scrollBy(moved)
  }

  /** Like `keepInPlace`, but also ignores taps on rows that have just moved: such taps were meant for other rows. */
  function keepAndHoldTaps(change: () => void) {
    const before = [...elements.values()].map((row) => ({ row, top: row.top - scrollTop, column: row.column }))
    keepInPlace(change)
    const moved = before.filter(({ row, top, column }) => Math.abs(row.top - scrollTop - top) > 1 || row.column !== column)
    for (const { row } of moved) holdTapsOf(row.element)
    if (moved.length > 0 || before.some(({ row }) => !memory.layout.has(row.place))) movedAt = performance.now()
  }

  function sizeBox() {
    const height = `${memory.layout.height}px`
    if (box.value && box.value.style.height !== height) box.value.style.height = height
  }

  function positionRow(row: RenderedRow) {
    const { element, place } = row
    if (row.top !== place.top) element.style.top = `${(row.top = place.top)}px`
    if (row.column !== place.column) element.dataset.column = String((row.column = place.column))
  }

  /** Runs at most once per frame. Rows on the screen are rendered at once. */
  function renderVisible() {
    frame = 0
    sizeBox()
    const top = scrollTop - rowsTop
    const seen = memory.layout.find(top, top + screenHeight)
    const { first, last } = renderedRange.value
    if (last < seen.first || first > seen.last || last < first) setRenderedRange(screenHeight > 0 ? seen : findNearby())
    else if (first > seen.first || last < seen.last)
      setRenderedRange({ first: Math.min(first, seen.first), last: Math.max(last, seen.last) })
    else nearbyTimer ??= setTimeout(renderNearby)
    if (screenHeight === 0) return
    list().setVisibleRange?.(seen.first, seen.last)
    if (list().state === 'idle' && rowsTop + memory.layout.height - scrollTop - screenHeight < nearEnd) void list().loadMore()
  }

  /** Renders the rows near the screen one by one between frames. */
  function renderNearby() {
    nearbyTimer = undefined
    const near = findNearby()
    const { first, last } = renderedRange.value
    if (last < near.last && (movesDown || first <= near.first)) setRenderedRange({ first, last: last + 1 })
    else if (first > near.first) setRenderedRange({ first: first - 1, last })
  }

  function findNearby() {
    const top = scrollTop - rowsTop
    return memory.layout.find(top - (movesDown ? behind : ahead), top + screenHeight + (movesDown ? ahead : behind))
  }

  /** Removes rows only when it also adds some: removing alone would take nearly as long as both together. */
  function setRenderedRange({ first, last }: Range) {
    const near = findNearby()
    if (near.first - first > maxExtraRows) first = Math.max(first + 2, near.first - 2 * maxExtraRows)
    if (last - near.last > maxExtraRows) last = Math.min(last - 2, near.last + 2 * maxExtraRows)
    if (first === renderedRange.value.first && last === renderedRange.value.last) return
    renderedRange.value = { first, last }
    scheduleRender()
  }

  const scheduleRender = () => void (frame ||= requestAnimationFrame(renderVisible))

  function onScroll() {
    // A hidden list may report 0: keep its position until it returns.
    if (!scroller.value || screenHeight === 0) return scrollTop
    const top = scroller.value.scrollTop
    if (top !== scrollTop) movesDown = top > scrollTop
    scrollTop = top
    // Runs in the same frame, since scroll events come before animation frames.
    scheduleRender()
    return top
  }

  const observer = new ResizeObserver((entries) => {
    if (!scroller.value || scroller.value.clientHeight === 0) {
      screenHeight = 0
      return
    }
    const heights = new Map<Place, number>()
    let surroundingsChanged = false
    for (const { target, borderBoxSize } of entries) {
      const place = elements.get(target)?.place
      const height = borderBoxSize[0]?.blockSize ?? 0
      if (!place) surroundingsChanged = true
      else if (!place.measured || Math.abs(place.height - height) > 0.1) heights.set(place, height)
    }
    if (surroundingsChanged) measureSurroundings()
    if (heights.size > 0) keepInPlace(() => memory.layout.measure(heights))
    if (surroundingsChanged || heights.size > 0) scheduleRender()
  })

  const registry: RowRegistry = {
    register(element, place) {
      const row = { element, place, top: -1, column: 0 }
      elements.set(element, row)
      positionRow(row)
      observer.observe(element)
      if (performance.now() - movedAt < 100) holdTapsOf(element)
    },
    unregister(element) {
      observer.unobserve(element)
      elements.delete(element)
    },
    reportFailure,
  }

  const head = new Set<Element>()
  function observeHead() {
    const now = new Set<Element>(headElements())
    const gone = [...head].filter((element) => !now.has(element))
    for (const element of gone) observer.unobserve(element)
    for (const element of now) if (!head.has(element)) observer.observe(element)
    head.clear()
    now.forEach((element) => head.add(element))
    // The observer doesn't report removed elements.
    if (gone.length > 0) measureSurroundings()
  }

  function scrollToRows() {
    if (scrollTop > rowsTop - stickyHeight) scrollTo(rowsTop - stickyHeight)
  }

  watch(
    () => [list(), list().keys, list().queryId] as const,
    ([now, keys, queryId], before) => {
      const isOtherList = before !== undefined && before[0] !== now
      if (isOtherList) {
        memory.top = scrollTop - rowsTop
        memory = memoryOf(now)
        renderedRange.value = emptyRange
      }
      // Use the height of the skeletons as estimate, so that the first rows replace them without moving anything.
      const skeleton = body.value?.querySelector('.skeletons > *')
      if (skeleton?.clientHeight) memory.layout.setEstimatedHeight(skeleton.clientHeight)
      const isNewQuery = memory.queryId !== queryId
      memory.queryId = queryId
      if (isOtherList) {
        if (isNewQuery) memory.top = Number.NEGATIVE_INFINITY
        memory.layout.setKeys(keys, isNewQuery)
        sizeBox()
        // Restore the scroll position of the other list, unless the head is still visible. Browsers round scroll positions.
        const covered = stickyHeight + looseHeadHeight
        if (scrollTop + 1 >= rowsTop - covered) scrollTo(rowsTop + Math.max(memory.top, -covered))
      } else {
        // Don't ignore taps in chats, where each new message moves the rows.
        const keep = now.setVisibleRange ? keepAndHoldTaps : keepInPlace
        keep(() => memory.layout.setKeys(keys, isNewQuery))
        if (isNewQuery) scrollToRows()
      }
      renderVisible()
    },
    { immediate: true },
  )
  watch(() => list().state, scheduleRender)

  onMounted(() => {
    if (!scroller.value) return
    sizeBox()
    observer.observe(scroller.value)
    observeHead()
  })
  onBeforeUnmount(() => {
    observer.disconnect()
    cancelAnimationFrame(frame)
    clearTimeout(nearbyTimer)
  })

  return {
    rows,
    registry,
    onScroll,
    observeHead,
    scrollToTop: () => scrollTo(0),
    /** Scrolls a row near the top, with a part of the row before it. */
    scrollToRow(index: number) {
      const [place] = memory.layout.slice({ first: index, last: index })
      if (place) scrollTo(rowsTop - stickyHeight + place.top - place.height / 2)
    },
    /** The rows that are on the screen now. */
    visibleRows() {
      const top = scrollTop - rowsTop
      const { first, last } = memory.layout.find(Math.max(top + stickyHeight, 0), top + screenHeight)
      return list().rows.slice(first, last + 1)
    },
  }
}
