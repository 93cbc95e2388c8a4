import { computed, onBeforeUnmount, onErrorCaptured, onMounted, shallowReactive, shallowRef, watch, type ShallowRef } from 'vue'
import { reportError } from '@/platform/reports'
import { holdTapsOf } from '@/platform/taps'
import type { RowBoard } from './ListRow'
import { createRowLayout, type Place, type Range, type RowLayout } from './rowLayout'
import type { ScrolledRows } from './usePagedList'

interface Elements {
  scroller: Readonly<ShallowRef<HTMLElement | null>>
  /** What belongs to the list; its siblings before it are the head, which scrolls along. */
  body: Readonly<ShallowRef<HTMLElement | null>>
  /** Holds the rows, at the top of the body. */
  box: Readonly<ShallowRef<HTMLElement | null>>
}

/** What is kept of a list while another one is shown in its place. */
interface Memory {
  layout: RowLayout
  /** How far its rows were scrolled; less than anything before it was shown. */
  top: number
  /** What its rows answered. */
  question?: number
}

/** An element and where it was put: asking the element itself costs too much in a frame. */
interface Drawn {
  element: HTMLElement
  place: Place
  top: number
  column: number
}

const nothing: Range = { first: 0, last: -1 }
/** Rows are drawn this far beyond the screen, in px: ahead of where it moves, and behind. */
const ahead = 700
const behind = 250
/** So many rows may wait to be taken away while others are drawn. */
const spare = 4
/** The next page is asked for when the end is this near, in px. */
const nearEnd = 1000

/** Draws only the rows around the screen, and keeps what the user looks at in its place while heights become known. */
export function useRowWindow<Row extends object>(
  list: () => ScrolledRows<Row>,
  columns: () => number,
  gap: () => number,
  { scroller, body, box }: Elements,
) {
  const memories = new WeakMap<ScrolledRows<Row>, Memory>()
  const drawn = shallowRef(nothing)
  const elements = new Map<Element, Drawn>()
  let memory = recall(list())
  let scrollTop = 0
  let screen = 0
  let movesDown = true
  /** Where the rows begin, and how much of the screen above them stays covered by what sticks there. */
  let start = 0
  let stuck = 0
  /** Height of the head below what sticks. It may belong to one list only. */
  let ownHead = 0
  let frame = 0
  let pause: ReturnType<typeof setTimeout> | undefined
  /** When rows last changed their places on the screen. */
  let moves = Number.NEGATIVE_INFINITY

  function recall(of: ScrolledRows<Row>) {
    const known = memories.get(of) ?? { layout: createRowLayout(columns(), gap()), top: Number.NEGATIVE_INFINITY }
    memories.set(of, known)
    return known
  }

  /** Records that could not be drawn. Each costs its row, until another one takes its place. */
  const broken = shallowReactive(new WeakSet<object>())
  function fail(row: object, error: unknown, info: string) {
    // A tap that fails has drawn nothing. 5 and 6 are what production calls these.
    if (/event handler|-[56]$/.test(info)) return undefined
    reportError(error, 'row')
    broken.add(row)
    return false
  }
  // The row itself hears only of what stands in it.
  onErrorCaptured((error, instance, info) =>
    instance?.$options.name === 'ListRow' ? fail((instance.$props as { row: Row }).row, error, info) : undefined,
  )

  const rows = computed(() => {
    const { rows: all } = list()
    return memory.layout.slice(drawn.value).flatMap((place) => {
      const row = all[place.index]
      if (!row) return []
      const isBroken = broken.has(row)
      // What is left of one that broke is thrown away whole.
      return [{ row, place, index: place.index, isBroken, key: isBroken ? -place.id : place.id }]
    })
  })

  // Reading sizes is cheap only where the browser has just worked them out: in observers, not while scrolling.
  function measureFrame() {
    const area = scroller.value
    if (!area || !body.value || area.clientHeight === 0) return
    const returned = screen === 0
    screen = area.clientHeight
    if (returned && area.scrollTop !== scrollTop) area.scrollTop = scrollTop
    const before = { start, edge: start - stuck }
    start = body.value.offsetTop
    stuck = ownHead = 0
    for (const element of headElements()) {
      const style = getComputedStyle(element)
      if (style.position === 'sticky') stuck = Math.max(stuck, (parseFloat(style.top) || 0) + element.offsetHeight)
      ownHead = style.position === 'sticky' ? 0 : ownHead + element.offsetHeight
    }
    // A short list can be scrolled up to what sticks, like a long one: changing tabs moves nothing.
    body.value.style.minHeight = stuck > 0 ? `${screen - stuck}px` : ''
    // The head changed while it was out of sight. Where rows begin right below what sticks, they go on doing so.
    const edge = start - stuck
    if (!returned && scrollTop > 0 && scrollTop > Math.min(before.edge, edge)) scrollBy(Math.max(start - before.start, edge - scrollTop))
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
    // The finger may have moved on since the last event.
    if (distance !== 0 && scroller.value) scrollTo(scroller.value.scrollTop + distance)
  }

  /** Changes the layout, and leaves the first visible row where it is. */
  function keepInPlace(change: () => void) {
    const { layout } = memory
    const above = scrollTop + stuck - start
    const anchor = above > gap() ? layout.slice(layout.find(above, above + screen)).map((place) => ({ place, top: place.top })) : []
    change()
    elements.forEach(put)
    const kept = anchor.find(({ place }) => layout.has(place))
    const moved = kept ? kept.place.top - kept.top : 0
    // Far from the end the new height can wait for the next frame, which spares this one a second layout.
    if (moved !== 0 || start + layout.height < scrollTop + 2 * screen) sizeBox()
    scrollBy(moved)
  }

  /** The same, and no finger on its way to a row meets another one that came to its place. */
  function holdMoved(change: () => void) {
    const before = [...elements.values()].map((row) => ({ row, top: row.top - scrollTop, column: row.column }))
    keepInPlace(change)
    const moved = before.filter(({ row, top, column }) => Math.abs(row.top - scrollTop - top) > 1 || row.column !== column)
    for (const { row } of moved) holdTapsOf(row.element)
    if (moved.length > 0 || before.some(({ row }) => !memory.layout.has(row.place))) moves = performance.now()
  }

  function sizeBox() {
    const height = `${memory.layout.height}px`
    if (box.value && box.value.style.height !== height) box.value.style.height = height
  }

  function put(row: Drawn) {
    const { element, place } = row
    if (row.top !== place.top) element.style.top = `${(row.top = place.top)}px`
    if (row.column !== place.column) element.dataset.column = String((row.column = place.column))
  }

  /** Once a frame at most. What is on the screen comes at once. */
  function draw() {
    frame = 0
    sizeBox()
    const top = scrollTop - start
    const seen = memory.layout.find(top, top + screen)
    const { first, last } = drawn.value
    if (last < seen.first || first > seen.last || last < first) redraw(screen > 0 ? seen : findNear())
    else if (first > seen.first || last < seen.last) redraw({ first: Math.min(first, seen.first), last: Math.max(last, seen.last) })
    else pause ??= setTimeout(drawNear)
    if (screen === 0) return
    list().lookAt?.(seen.first, seen.last)
    if (list().state === 'idle' && start + memory.layout.height - scrollTop - screen < nearEnd) void list().loadMore()
  }

  /** What is near comes row by row, in the pause after a frame: the next one has only to lay it out. */
  function drawNear() {
    pause = undefined
    const near = findNear()
    const { first, last } = drawn.value
    if (last < near.last && (movesDown || first <= near.first)) redraw({ first, last: last + 1 })
    else if (first > near.first) redraw({ first: first - 1, last })
  }

  function findNear() {
    const top = scrollTop - start
    return memory.layout.find(top - (movesDown ? behind : ahead), top + screen + (movesDown ? ahead : behind))
  }

  /** Rows only go when others come: a frame that changes anything costs nearly the same, however little it changes. */
  function redraw({ first, last }: Range) {
    const near = findNear()
    if (near.first - first > spare) first = Math.max(first + 2, near.first - 2 * spare)
    if (last - near.last > spare) last = Math.min(last - 2, near.last + 2 * spare)
    if (first === drawn.value.first && last === drawn.value.last) return
    drawn.value = { first, last }
    drawSoon()
  }

  const drawSoon = () => void (frame ||= requestAnimationFrame(draw))

  function onScroll() {
    // A list that is taken off the screen may report 0: its place is kept for the return.
    if (!scroller.value || screen === 0) return scrollTop
    const top = scroller.value.scrollTop
    if (top !== scrollTop) movesDown = top > scrollTop
    scrollTop = top
    // Still in this frame.
    drawSoon()
    return top
  }

  const observer = new ResizeObserver((entries) => {
    if (!scroller.value || scroller.value.clientHeight === 0) {
      screen = 0
      return
    }
    const heights = new Map<Place, number>()
    let frameChanged = false
    for (const { target, borderBoxSize } of entries) {
      const place = elements.get(target)?.place
      const height = borderBoxSize[0]?.blockSize ?? 0
      if (!place) frameChanged = true
      else if (!place.measured || Math.abs(place.height - height) > 0.1) heights.set(place, height)
    }
    if (frameChanged) measureFrame()
    if (heights.size > 0) keepInPlace(() => memory.layout.measure(heights))
    if (frameChanged || heights.size > 0) drawSoon()
  })

  const board: RowBoard = {
    enter(element, place) {
      const row = { element, place, top: -1, column: 0 }
      elements.set(element, row)
      put(row)
      observer.observe(element)
      if (performance.now() - moves < 100) holdTapsOf(element)
    },
    leave(element) {
      observer.unobserve(element)
      elements.delete(element)
    },
    fail,
  }

  const head = new Set<Element>()
  function observeHead() {
    const now = new Set<Element>(headElements())
    const gone = [...head].filter((element) => !now.has(element))
    for (const element of gone) observer.unobserve(element)
    for (const element of now) if (!head.has(element)) observer.observe(element)
    head.clear()
    now.forEach((element) => head.add(element))
    // Nobody reports the size of what is gone.
    if (gone.length > 0) measureFrame()
  }

  function scrollToRows() {
    if (scrollTop > start - stuck) scrollTo(start - stuck)
  }

  watch(
    () => [list(), list().keys, list().question] as const,
    ([now, keys, question], before) => {
      const isOtherList = before !== undefined && before[0] !== now
      if (isOtherList) {
        memory.top = scrollTop - start
        memory = recall(now)
        drawn.value = nothing
      }
      // The first rows come where their skeletons stood: only those on the screen are drawn at once, and nothing moves.
      const skeleton = body.value?.querySelector('.skeletons > *')
      if (skeleton?.clientHeight) memory.layout.expect(skeleton.clientHeight)
      const isAnew = memory.question !== question
      memory.question = question
      if (isOtherList) {
        if (isAnew) memory.top = Number.NEGATIVE_INFINITY
        memory.layout.setKeys(keys, isAnew)
        sizeBox()
        // Another list under the same head: its own place, unless the head is still in sight. Browsers round.
        const covered = stuck + ownHead
        if (scrollTop + 1 >= start - covered) scrollTo(start + Math.max(memory.top, -covered))
      } else {
        // Chats move with each message: nobody could tap there.
        const keep = now.lookAt ? holdMoved : keepInPlace
        keep(() => memory.layout.setKeys(keys, isAnew))
        if (isAnew) scrollToRows()
      }
      draw()
    },
    { immediate: true },
  )
  watch(() => list().state, drawSoon)

  onMounted(() => {
    if (!scroller.value) return
    sizeBox()
    observer.observe(scroller.value)
    observeHead()
  })
  onBeforeUnmount(() => {
    observer.disconnect()
    cancelAnimationFrame(frame)
    clearTimeout(pause)
  })

  return {
    rows,
    board,
    onScroll,
    observeHead,
    scrollToTop: () => scrollTo(0),
    /** Close to the top, with something of the row before it. */
    scrollToRow(index: number) {
      const [place] = memory.layout.slice({ first: index, last: index })
      if (place) scrollTo(start - stuck + place.top - place.height / 2)
    },
    /** Rows on the screen now. */
    visibleRows() {
      const top = scrollTop - start
      const { first, last } = memory.layout.find(Math.max(top + stuck, 0), top + screen)
      return list().rows.slice(first, last + 1)
    },
  }
}
