export interface LocalFile {
  /** A blob: address, for pictures on a page. */
  path: string
  name: string
  size: number
  type: string
  blob: Blob
}

export function toLocalFile(blob: Blob, name = 'file'): LocalFile {
  return { path: URL.createObjectURL(blob), name, size: blob.size, type: blob.type, blob }
}

/** Nothing when the user cancelled. */
export function chooseImages({ count, source = 'album' }: { count: number; source?: 'album' | 'camera' }): Promise<LocalFile[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    input.multiple = count > 1
    if (source === 'camera') input.capture = 'environment'
    input.addEventListener('change', () => resolve([...(input.files ?? [])].slice(0, count).map((file) => toLocalFile(file, file.name))))
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  })
}

type Shrink = { quality: number } | { width: number; height: number }

export async function compressImage(file: LocalFile, how: Shrink): Promise<LocalFile> {
  const picture = await createImageBitmap(file.blob, { imageOrientation: 'from-image' })
  const share = 'width' in how ? Math.min(1, how.width / picture.width, how.height / picture.height) : 1
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * share)
  canvas.height = Math.round(picture.height * share)
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  const quality = 'quality' in how ? how.quality / 100 : 0.9
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality))
  return blob ? toLocalFile(blob, file.name) : file
}

/** The bytes as Base64, without the "data:" head. */
export function readBase64(file: LocalFile): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(String(reader.result).split(',')[1] ?? ''))
    reader.addEventListener('error', () => reject(new Error('unreadable file')))
    reader.readAsDataURL(file.blob)
  })
}

export async function loadLocalFile(path: string): Promise<LocalFile> {
  const reply = await fetch(path)
  const blob = await reply.blob()
  return { path, name: 'file', size: blob.size, type: blob.type, blob }
}

export async function previewImages(urls: string[], current = 0) {
  const [{ showImagePreview }] = await Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')])
  const { coverBack } = await import('./pages')
  const preview = showImagePreview({ images: urls, startPosition: current, closeable: true, onClose: () => uncover() })
  const uncover = coverBack(() => preview.close())
}

export async function saveImage(url: string): Promise<boolean> {
  try {
    const { path } = await loadLocalFile(url)
    const link = document.createElement('a')
    link.href = path.startsWith('blob:') ? path : URL.createObjectURL((await loadLocalFile(url)).blob)
    link.download = 'tessaro.jpg'
    link.click()
    return true
  } catch {
    return false
  }
}
