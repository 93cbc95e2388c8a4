/*
 * Serves pictures by object key, from uploads held in state or drawn on demand as SVG and rendered
 * to JPEG. A request goes through findPicture, which caches results, to findObject, and then to
 * processPicture if the query asks for changes. Uploads arrive either by PUT with a signature from
 * signUpload or as a form, and are found before any generated picture with the same key.
 */
import { createHash } from 'node:crypto'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { Hono } from 'hono'
import type { Sharp } from 'sharp'
import { drawBanner, drawCard, drawCardBack, drawJersey } from '../art/cards/index'
import { state } from './answer'
import { drawAvatar } from './avatars'
import { drawInvitation, drawPoster, drawSport } from './drawings'

// The object storage, with uploaded files and generated sample pictures.

interface StoredObject {
  bytes: Uint8Array<ArrayBuffer>
  type: string
}

const uploads = state(() => new Map<string, StoredObject>())
/**
 * Entries join key and signature, so a signature is valid for its own key only.
 */
const signatures = state(() => new Set<string>())

/** Object key of a sample card picture. Each number shows another card. */
export const cardPicture = (n: number) => `userUpImage/cards/${n}.jpg`
/** Number of the sample picture in `imgs`; undefined for uploaded pictures. */
export function pictureOf(imgs = ''): number | undefined {
  // Only digits may stand before the dot, so a key like 12-back.jpg yields undefined.
  const number = /^userUpImage\/cards\/(\d+)\./.exec(imgs)?.[1]
  return number === undefined ? undefined : Number(number)
}
export const jerseyPicture = (n: number) => `userUpImage/jerseys/${n}.jpg`
export const backPicture = (n: number) => `userUpImage/cards/${n}-back.jpg`

/** Returns a single-use URL to upload a file with `PUT`. The client reads the object key after the first "com/". */
export function signUpload(origin: string, extension = 'jpg') {
  const day = new Date().toISOString().slice(0, 10)
  const key = `userUpImage/uploads/${day}/${crypto.randomUUID()}.${extension}`
  const signature = crypto.randomUUID()
  signatures.add(`${key} ${signature}`)
  // The path segment "oss.com/" provides the "com/" that clients look for.
  return `${origin}/oss.com/${key}?Signature=${signature}`
}

const cacheFolder = new URL('../.cache/pictures/', import.meta.url)
const hash = (text: string) => createHash('sha256').update(text).digest('hex')

/** Renders an SVG as JPEG. Results are cached on disk under a hash of the SVG, because rendering is slow. */
async function render(svg: string): Promise<StoredObject> {
  // Named by content, so a changed drawing gets a new file and old ones need no invalidation.
  const file = new URL(`${hash(svg).slice(0, 24)}.jpg`, cacheFolder)
  // Any read error counts as a miss and leads to rendering.
  const kept = await readFile(file).catch(() => undefined)
  if (kept) return { bytes: new Uint8Array(kept), type: 'image/jpeg' }
  const { default: sharp } = await import('sharp')
  // JPEG has no transparency, so clear areas are put on white.
  const bytes = new Uint8Array(await sharp(Buffer.from(svg)).flatten({ background: '#fff' }).jpeg({ quality: 88 }).toBuffer())
  await mkdir(cacheFolder, { recursive: true })
  // Renaming is atomic: another sandbox never reads a half-written file.
  const draft = new URL(`${crypto.randomUUID()}.tmp`, cacheFolder)
  // The draft lies in the same folder as the result, which keeps the rename within one file
  // system.
  await writeFile(draft, bytes)
  await rename(draft, file)
  return { bytes, type: 'image/jpeg' }
}

/**
 * The keys must match the folder names in findObject's pattern; a new kind needs both.
 */
const drawFunctions: Record<string, ((number: number) => string | undefined) | undefined> = {
  sports: drawSport,
  banners: drawBanner,
  posters: drawPoster,
  jerseys: drawJersey,
}

async function findObject(key: string): Promise<StoredObject | undefined> {
  const stored = uploads.get(key)
  if (stored) return stored
  if (key === 'share/auctionGuide.png') return render(drawBanner(3) ?? '')
  if (key === 'share/openShop.png') return render(drawInvitation())
  const avatar = /avatars\/(\d+)\.jpg$/.exec(key)?.[1]
  if (avatar) return render(drawAvatar(Number(avatar)))
  // Keys of other kinds leave `draw` undefined and go on to the cards below.
  const [, kind = '', number] = /(sports|banners|posters|jerseys)\/(\d+)\.jpg$/.exec(key) ?? []
  const draw = drawFunctions[kind]
  if (draw) {
    const drawing = draw(Number(number))
    return drawing ? render(drawing) : undefined
  }
  // The sample pictures have numbers. Any other name is hashed to a number, so that it always shows the same card.
  const card = /(?:cards|all_cardset_item)\/(.+)\.jpg$/.exec(key)?.[1]
  if (!card) return undefined
  // Tested before the general case, where "12-back" would be hashed and show the front of some
  // card.
  const back = /^(\d{1,6})-back$/.exec(card)?.[1]
  if (back) return render(drawCardBack(Number(back)))
  return render(drawCard(/^\d{1,6}$/.test(card) ? Number(card) : parseInt(hash(card).slice(0, 6), 16)))
}

/**
 * processPicture applies only four of these. The others must be listed too, or their values would
 * be assigned to the step before them.
 */
const steps = new Set(['resize', 'crop', 'quality', 'format', 'sharpen', 'rotate', 'auto-orient', 'interlace'])

/** Parses `image/resize,w_350,m_lfit/format,jpg`. Clients also separate steps by commas and repeat "image". */
function parseProcess(text: string) {
  // The example gives resize with w 350 and m lfit, then format with the plain word jpg. Words
  // before the first step are dropped.
  const found: { step: string; values: Record<string, string>; plain: string }[] = []
  for (const word of text.split(/[/,]/)) {
    if (steps.has(word)) found.push({ step: word, values: {}, plain: '' })
    const current = found.at(-1)
    if (!current || steps.has(word) || word === 'image') continue
    const [, name, value] = /^([a-z]+)_(.+)$/.exec(word) ?? []
    if (name && value) current.values[name] = value
    else current.plain = word
  }
  return found
}

/**
 * Maps resize modes of the request to the fit names of sharp.
 */
const fits = { lfit: 'inside', mfit: 'outside', fill: 'cover', pad: 'contain', fixed: 'fill' } as const
const isFit = (text: string | undefined): text is keyof typeof fits => text !== undefined && text in fits
/**
 * Missing, zero, negative and non-numeric values become undefined, so that callers can apply their
 * defaults.
 */
const positive = (text: string | undefined) => (Number(text) > 0 ? Math.round(Number(text)) : undefined)

/** Returns the result of a step as raw pixels, to avoid compression between steps. */
async function decode(picture: Sharp) {
  const { default: sharp } = await import('sharp')
  // Also carries out everything pending, so the next step works on real dimensions. A sharp
  // pipeline holds only one resize, and chained steps would otherwise overwrite each other.
  const { data, info } = await picture.raw().toBuffer({ resolveWithObject: true })
  return { picture: sharp(data, { raw: info }), width: info.width, height: info.height }
}

async function crop(source: Sharp, values: Record<string, string>): Promise<Sharp> {
  const { picture, ...size } = await decode(source)
  // Clamped because sharp rejects an area outside the picture. In one 400 wide, x 350 with w 100
  // gives a width of 50; at least one pixel remains.
  const left = Math.min(positive(values.x) ?? 0, size.width - 1)
  const top = Math.min(positive(values.y) ?? 0, size.height - 1)
  const width = Math.min(positive(values.w) ?? size.width, size.width - left)
  const height = Math.min(positive(values.h) ?? size.height, size.height - top)
  return picture.extract({ left, top, width, height })
}

async function resize(source: Sharp, values: Record<string, string>): Promise<Sharp> {
  const { picture } = await decode(source)
  // Unknown or missing modes keep the whole picture inside the given box, and small pictures are
  // never enlarged.
  const fit = isFit(values.m) ? fits[values.m] : 'inside'
  return picture.resize({ width: positive(values.w), height: positive(values.h), fit, withoutEnlargement: true })
}

async function processPicture(source: StoredObject, process: string): Promise<StoredObject> {
  const { default: sharp } = await import('sharp')
  // Without an angle, rotate applies the EXIF orientation. It comes first so that crop coordinates
  // refer to the upright picture.
  let picture = sharp(source.bytes).rotate()
  let format: 'jpeg' | 'png' | 'webp' = source.type === 'image/png' ? 'png' : 'jpeg'
  let quality = 82
  for (const { step, values, plain } of parseProcess(process)) {
    if (step === 'crop') picture = await crop(picture, values)
    if (step === 'resize') picture = await resize(picture, values)
    // Only remembered here and applied once at the final encoding; the last valid value wins.
    if (step === 'quality') quality = Math.min(positive(values.q ?? values.Q) ?? quality, 100)
    if (step === 'format') format = plain === 'png' || plain === 'webp' ? plain : 'jpeg'
  }
  if (format === 'jpeg') picture = picture.flatten({ background: '#fff' })
  const bytes = await picture.toFormat(format, { quality }).toBuffer()
  return { bytes: new Uint8Array(bytes), type: `image/${format}` }
}

const keptPictures = 600
/**
 * Holds promises rather than results, so simultaneous requests for one picture share the work.
 */
const processed = new Map<string, Promise<StoredObject | undefined>>()

export function findPicture(key: string, process = ''): Promise<StoredObject | undefined> {
  const name = `${key} ${process}`
  let picture = processed.get(name)
  if (!picture) {
    picture = findObject(key).then((source) => (source && process ? processPicture(source, process) : source))
    processed.set(name, picture)
    // Misses and failures are forgotten, so a file uploaded later under that key can be found.
    // Callers still receive the rejection from the promise itself.
    picture.then(
      (found) => found ?? processed.delete(name),
      () => processed.delete(name),
    )
    // A Map iterates in insertion order, so the first key is the oldest entry. Being requested
    // again doesn't move it back.
    const oldest = processed.keys().next()
    if (processed.size > keptPictures && !oldest.done) processed.delete(oldest.value)
  }
  return picture
}

/** Object key of a URL or path, which starts with /oss/, or /oss.com/ for upload URLs. */
export const keyOf = (address: string) =>
  decodeURIComponent(
    address
      .replace(/^https?:\/\/[^/]+/, '')
      .replace(/\?.*/, '')
      .replace(/^\/oss(\.com)?\//, ''),
  )

export function createPictures() {
  const pictures = new Hono()
  pictures.on('GET', ['/oss/*', '/oss.com/*'], async (c) => {
    const picture = await findPicture(keyOf(c.req.path), c.req.query('x-oss-process'))
    if (!picture) return c.body(null, 404)
    return c.body(picture.bytes, 200, {
      'content-type': picture.type,
      'cache-control': 'public, max-age=600',
      'x-content-type-options': 'nosniff',
    })
  })
  pictures.put('/oss.com/*', async (c) => {
    const key = decodeURIComponent(c.req.path.slice('/oss.com/'.length))
    // Deleting is also the check: it returns false for an unknown or used signature. The signature
    // is spent before the body is read.
    if (!signatures.delete(`${key} ${c.req.query('Signature')}`)) return c.text('SignatureDoesNotMatch', 403)
    uploads.set(key, { bytes: new Uint8Array(await c.req.arrayBuffer()), type: c.req.header('content-type') ?? 'application/octet-stream' })
    return c.body(null, 200)
  })
  pictures.post('/oss', async (c) => {
    const { file, key } = await c.req.parseBody()
    // Form uploads need no signature, but must contain a file and a key under userUpImage/.
    if (!(file instanceof File) || typeof key !== 'string' || !key.startsWith('userUpImage/')) return c.text('InvalidArgument', 400)
    uploads.set(key, { bytes: new Uint8Array(await file.arrayBuffer()), type: file.type })
    // The client gets one encoded text of the form filename=…&size=…, in which the name is the
    // full URL for reading the file.
    return c.json({ data: encodeURIComponent(`filename=${new URL(`/oss/${key}`, c.req.url).href}&size=${file.size}`) })
  })
  return pictures
}
