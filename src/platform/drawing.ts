/**
 * Decodes a picture. Uses an image element, because bitmaps ignore the photo's orientation on older phones. Resolves
 * with nothing when the phone can't read the format.
 */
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

/**
 * Width divided by height of a picture, known long before it is fully loaded. Resolves with nothing when that takes
 * longer than `timeoutMs`.
 */
export async function readAspectRatio(address: string, timeoutMs: number): Promise<number | undefined> {
  const picture = new Image()
  picture.src = address
  const end = performance.now() + timeoutMs
  while (!picture.naturalWidth && !picture.complete && performance.now() < end) await new Promise((resolve) => void setTimeout(resolve, 30))
  return picture.naturalWidth / picture.naturalHeight || undefined
}

interface Sheet {
  width: number
  height: number
  /** Background colour: JPEG has no transparency and would turn black. */
  ground?: string
  /** 0 to 1. */
  quality?: number
}

/** Draws on a canvas and resolves with a JPEG, or with nothing when the phone can't. */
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
  // Frees the canvas memory, which some phones keep for long.
  canvas.width = canvas.height = 0
  return blob ?? undefined
}
