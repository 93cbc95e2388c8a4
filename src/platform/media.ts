import { toast } from './dialogs'
import { drawPicture, openPicture } from './drawing'
import { fetchNow, whenPainted } from './lazyCode'
import { loadLocalFile, toLocalFile, type LocalFile } from './localFiles'
import { registerFullScreenOverlay } from './pages'
import { systemInfo } from './system'

/** Called when the camera returned no picture. Shows a toast if the permission is denied, but not if the user cancelled. */
async function toastCameraPermission() {
  if (!systemInfo().platform || !('permissions' in navigator)) return
  const answer = await navigator.permissions.query({ name: 'camera' }).catch(() => undefined)
  if (answer?.state === 'denied') toast('操作权限已被拒绝，请手动前往设置')
}

function chooseFiles(change: (input: HTMLInputElement) => void): Promise<LocalFile[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.hidden = true
    change(input)
    const finish = (files: File[]) => {
      input.remove()
      resolve(files.map((file) => toLocalFile(file, file.name)))
    }
    input.addEventListener('change', () => finish([...(input.files ?? [])]))
    input.addEventListener('cancel', () => finish([]))
    // Some phones ignore an input that isn't in the document.
    document.body.append(input)
    input.click()
  })
}

async function choosePictures(source: 'album' | 'camera', change: (input: HTMLInputElement) => void): Promise<LocalFile[]> {
  const isTaken = source === 'camera'
  const chosen = await chooseFiles((input) => {
    change(input)
    if (isTaken) input.capture = 'environment'
  })
  if (isTaken && chosen.length === 0) void toastCameraPermission()
  return chosen
}

export async function chooseImages({ count, source = 'album' }: { count: number; source?: 'album' | 'camera' }): Promise<LocalFile[]> {
  const chosen = await choosePictures(source, (input) => {
    input.accept = 'image/*'
    input.multiple = count > 1
  })
  return chosen.slice(0, count)
}

/** `accept` as in HTML: "application/pdf", ".csv". Resolves with nothing when the user cancelled. */
export async function chooseFile(accept: string): Promise<LocalFile | undefined> {
  const [chosen] = await chooseFiles((input) => (input.accept = accept))
  return chosen
}

type Shrink = { quality: number } | { width: number; height: number }

/** Phones draw nothing on canvases with more pixels. */
const maxPixels = 16_000_000

/** Loads a picture for a canvas that will be saved (needs CORS). Resolves with nothing when loading fails. */
export async function loadPicture(address: string): Promise<HTMLImageElement | undefined> {
  const picture = new Image()
  picture.crossOrigin = 'anonymous'
  picture.src = address
  return picture.decode().then(
    () => picture,
    () => undefined,
  )
}

/** Saves a canvas as a JPEG of the best quality. */
export async function saveCanvas(canvas: HTMLCanvasElement, name: string): Promise<LocalFile | undefined> {
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 1))
  return blob ? toLocalFile(blob, name) : undefined
}

/** Re-encodes a picture as an upright JPEG. Resolves with nothing when the phone can't. */
export async function toJpeg(source: Blob, how: Shrink): Promise<{ blob: Blob; isResized: boolean } | undefined> {
  const picture = await openPicture(source)
  if (!picture) return undefined
  const { naturalWidth: width, naturalHeight: height } = picture
  const fit = 'width' in how ? Math.min(how.width / width, how.height / height) : 1
  const scale = Math.min(1, fit, Math.sqrt(maxPixels / (width * height)))
  const size = { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) }
  const quality = 'quality' in how ? how.quality / 100 : undefined
  const blob = await drawPicture({ ...size, quality }, (pen) => pen.drawImage(picture, 0, 0, size.width, size.height))
  return blob && { blob, isResized: scale < 1 }
}

/**
 * Resolves with a JPEG copy of the given quality (0 to 100), or scaled down to fit a width and height. Resolves with
 * the original when a copy can't be made or wouldn't be smaller.
 */
export async function compressImage(file: LocalFile, how: Shrink): Promise<LocalFile> {
  const copy = await toJpeg(file.blob, how)
  if (!copy || (!copy.isResized && copy.blob.size >= file.size)) return file
  return toLocalFile(copy.blob, file.name.replace(/(\.\w+)?$/, '.jpg'))
}

/** The library accepts an image address instead of an icon name. */
const closeIcon = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="#fff" stroke-width="1.6" stroke-linecap="round"><path d="m6 6 12 12M18 6 6 18"/></svg>')}`

/** Shows pictures full screen with zoom. "Back" closes them. */
export async function previewImages(urls: string[], current = 0) {
  if (urls.length === 0) return
  const code = await fetchNow(() => Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')]))
  if (!code) return
  const [{ showImagePreview }] = code
  const preview = showImagePreview({
    images: urls,
    startPosition: current,
    showIndex: urls.length > 1,
    closeable: true,
    closeIcon,
    teleport: '#app',
    // The page stack handles the history itself.
    closeOnPopstate: false,
    onClose: () => uncover(),
  })
  const uncover = registerFullScreenOverlay(() => preview?.close())
  // The library's elements have no labels for screen readers.
  await whenPainted()
  const name = (parts: string, attribute: string, words: string) =>
    document.querySelectorAll(`.van-image-preview${parts}`).forEach((part) => part.setAttribute(attribute, words))
  name('', 'aria-label', '查看大图')
  name('__overlay', 'aria-label', '关闭')
  name('__close-icon', 'aria-label', '关闭')
  name(' .van-icon__image', 'alt', '')
  name(' .van-image__img', 'alt', '大图')
}

const fileExtensions: Record<string, string> = { 'image/png': 'png', 'image/webp': 'webp', 'image/gif': 'gif', 'image/svg+xml': 'svg' }

/** Confirms a saved file. iPhones put pictures into the Files app, not into the album, so users are told where to look. */
export function tellSaved() {
  if (systemInfo().platform === 'ios') toast('下载后请在“文件”App中查看', { duration: 4000 })
  else toast('保存成功', { icon: 'success' })
}

/** Hands a file to the browser's downloads. */
export function saveFile(blob: Blob, name: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(blob)
  link.download = name
  document.body.append(link)
  link.click()
  link.remove()
  // The browser may still be reading the file.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

export async function saveImage(url: string): Promise<boolean> {
  try {
    const { blob } = await loadLocalFile(url)
    // Some servers send an HTML page when a picture is missing.
    if (blob.type.startsWith('text/')) return false
    saveFile(blob, `tessaro-${Date.now()}.${fileExtensions[blob.type] ?? 'jpg'}`)
    return true
  } catch {
    return false
  }
}

/** Resolves with nothing when the user cancelled. */
export async function chooseVideo(source: 'album' | 'camera'): Promise<LocalFile | undefined> {
  const [chosen] = await choosePictures(source, (input) => (input.accept = 'video/*'))
  return chosen
}

/** Reads a video's duration in seconds and its first frame. Resolves with nothing when the phone can't play it. */
export async function readVideo({ path }: Pick<LocalFile, 'path'>): Promise<{ duration: number; picture?: LocalFile } | undefined> {
  const video = document.createElement('video')
  const whenFired = (event: string) =>
    new Promise<boolean>((resolve) => {
      video.addEventListener(event, () => resolve(true), { once: true })
      video.addEventListener('error', () => resolve(false), { once: true })
      setTimeout(() => resolve(false), 5000)
    })
  Object.assign(video, { muted: true, playsInline: true, preload: 'auto' })
  const loaded = whenFired('loadeddata')
  // iPhones load the first frame before playing only when the start time is above 0.
  video.src = `${path}#t=0.001`
  if (!(await loaded)) return undefined
  const { duration, videoWidth, videoHeight } = video
  const scale = Math.min(1, 480 / Math.max(videoWidth, videoHeight, 1))
  const size = { width: Math.round(videoWidth * scale), height: Math.round(videoHeight * scale) }
  const blob = size.width && size.height ? await drawPicture(size, (pen) => pen.drawImage(video, 0, 0, size.width, size.height)) : undefined
  video.removeAttribute('src')
  video.load()
  return { duration, picture: blob && toLocalFile(blob, 'video.jpg') }
}
