// The position of a photo behind the crop frame, in output pixels.

export interface Size {
  width: number
  height: number
}

export interface CropView {
  /** Offset of the photo's centre from the frame's centre. */
  x: number
  y: number
  /** At 1 the photo exactly fills the frame. */
  zoom: number
  /** In degrees, clockwise. */
  angle: 0 | 90 | 180 | 270
}

/** The size of the cropped picture. */
export interface Cut extends Size {
  /** Smallest zoom. Below 1 the background shows around the photo. */
  minZoom: number
}

export const cardCut: Cut = { width: 900, height: 1300, minZoom: 0.5 }
export const portraitCut: Cut = { width: 840, height: 840, minZoom: 1 }

export const wholeView: CropView = { x: 0, y: 0, zoom: 1, angle: 0 }

const maxZoom = 6
const limitZoom = (zoom: number, { minZoom }: Cut) => Math.min(maxZoom, Math.max(minZoom, zoom))

const rotatedSize = ({ width, height }: Size, { angle }: CropView): Size =>
  angle % 180 ? { width: height, height: width } : { width, height }

/** Output pixels per pixel of the photo. */
export function scaleOf(photo: Size, view: CropView, cut: Size): number {
  const { width, height } = rotatedSize(photo, view)
  return view.zoom * Math.max(cut.width / width, cut.height / height)
}

/** Limits zoom and position: a larger photo always covers the frame, a smaller one stays inside it. */
export function keepInFrame(view: CropView, photo: Size, cut: Cut): CropView {
  const zoom = limitZoom(view.zoom, cut)
  const size = rotatedSize(photo, view)
  const scale = scaleOf(photo, { ...view, zoom }, cut)
  const limit = (value: number, length: number, frame: number) => {
    const room = Math.abs(length * scale - frame) / 2
    return Math.min(room, Math.max(-room, value))
  }
  return { ...view, zoom, x: limit(view.x, size.width, cut.width), y: limit(view.y, size.height, cut.height) }
}

/** Zooms while keeping `point` in place. */
export function zoomAt(view: CropView, factor: number, point: { x: number; y: number }, cut: Cut): CropView {
  const zoom = limitZoom(view.zoom * factor, cut)
  const actualFactor = zoom / view.zoom
  return { ...view, zoom, x: point.x - (point.x - view.x) * actualFactor, y: point.y - (point.y - view.y) * actualFactor }
}

export const rotate = ({ angle }: CropView): CropView => ({ ...wholeView, angle: ((angle + 90) % 360) as CropView['angle'] })
