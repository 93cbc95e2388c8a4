/** An image, since older phones don't turn a bitmap upright. Nothing for what the phone can't read. */
export async function openPicture(source: Blob): Promise<HTMLImageElement | undefined> {
  const picture = new Image()
  picture.src = URL.createObjectURL(source)
  const isReadable = await picture.decode().then(
    () => true,
    () => false,
  )
  URL.revokeObjectURL(picture.src)
  return isReadable ? picture : undefined
}

/** Width by height of what lies at an address: known long before all of it is here. Nothing when that takes longer than `patience`, in ms. */
export async function shapeOf(address: string, patience: number): Promise<number | undefined> {
  const picture = new Image()
  picture.src = address
  const end = performance.now() + patience
  while (!picture.naturalWidth && !picture.complete && performance.now() < end) await new Promise((resolve) => void setTimeout(resolve, 30))
  return picture.naturalWidth / picture.naturalHeight || undefined
}

interface Sheet {
  width: number
  height: number
  /** JPEG knows no transparency and would turn it black. */
  ground?: string
  /** 0 to 1. */
  quality?: number
}

/** A JPEG of what is drawn. Nothing where the phone can't. */
export async function drawPicture(
  { width, height, ground = '#fff', quality = 0.9 }: Sheet,
  draw: (pen: CanvasRenderingContext2D) => void,
): Promise<Blob | undefined> {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const pen = canvas.getContext('2d')
  if (!pen) return undefined
  pen.fillStyle = ground
  pen.fillRect(0, 0, width, height)
  pen.imageSmoothingQuality = 'high'
  draw(pen)
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality))
  // Some phones keep the memory of a canvas until much later.
  canvas.width = canvas.height = 0
  return blob ?? undefined
}
