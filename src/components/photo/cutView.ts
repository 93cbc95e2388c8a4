import type { Area } from '@/platform/media'

// How a picture lies behind the frame through which it is cut.

export interface Size {
  width: number
  height: number
}

export interface Point {
  x: number
  y: number
}

/** The picture's centre, seen from the frame's, in px. */
export interface View extends Point {
  /** 1: the picture just fills the frame. */
  zoom: number
}

const closest = 5

const clamp = (value: number, most: number, least = -most) => Math.min(most, Math.max(least, value))

export const scaleOf = ({ zoom }: View, picture: Size, frame: Size) => zoom * Math.max(frame.width / picture.width, frame.height / picture.height)

/** Moved by fingers whose middle went from one place to another, and that spread by a factor. The frame stays full. */
export function moveView(view: View, from: Point, to: Point, spread: number, picture: Size, frame: Size): View {
  const zoom = clamp(view.zoom * spread, closest, 1)
  const factor = zoom / view.zoom
  const moved = { zoom, x: to.x + (view.x - from.x) * factor, y: to.y + (view.y - from.y) * factor }
  const scale = scaleOf(moved, picture, frame)
  return { zoom, x: clamp(moved.x, (picture.width * scale - frame.width) / 2), y: clamp(moved.y, (picture.height * scale - frame.height) / 2) }
}

/** What the frame shows, in the picture's own pixels. */
export function areaOf(view: View, picture: Size, frame: Size): Area {
  const scale = scaleOf(view, picture, frame)
  const [width, height] = [frame.width / scale, frame.height / scale]
  return { width, height, left: (picture.width - width) / 2 - view.x / scale, top: (picture.height - height) / 2 - view.y / scale }
}
