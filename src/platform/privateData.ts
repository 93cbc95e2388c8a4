import { toJpeg } from './media'

// Photos and videos contain the place, time and device of the recording. This metadata is removed before upload.
// Pictures are edited at byte level where possible, because re-encoding would lose quality.

type Bytes = Uint8Array<ArrayBuffer>

const read = async (file: Blob): Promise<Bytes> => new Uint8Array(await file.arrayBuffer())
const viewOf = (bytes: Bytes) => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
const textAt = (bytes: Bytes, at: number, length = 4) => String.fromCharCode(...bytes.subarray(at, at + length))

const upright = 1

/** Reads the EXIF orientation, 1 to 8. */
function readOrientation(exif: Bytes): number {
  const tiff = textAt(exif, 0) === 'Exif' ? exif.subarray(6) : exif
  const view = viewOf(tiff)
  const isLittle = textAt(tiff, 0, 2) === 'II'
  const list = view.getUint32(4, isLittle)
  for (let entry = 0; entry < view.getUint16(list, isLittle); entry++) {
    const at = list + 2 + entry * 12
    if (view.getUint16(at, isLittle) === 0x0112) return view.getUint16(at + 8, isLittle)
  }
  return upright
}

/** A JPEG segment with EXIF data that contains only the orientation. */
const orientationSegment = (orientation: number) =>
  Uint8Array.of(
    0xff,
    0xe1,
    0,
    34,
    ...new TextEncoder().encode('Exif\0\0MM\0*'),
    0,
    0,
    0,
    8,
    0,
    1,
    0x01,
    0x12,
    0,
    3,
    0,
    0,
    0,
    1,
    0,
    orientation,
    0,
    0,
    0,
    0,
    0,
    0,
  )

/** JPEG metadata segments that are needed for correct colours. */
const colourSegments: Record<number, string> = { 0xe0: 'JFIF', 0xe2: 'ICC_PROFILE', 0xee: 'Adobe' }

/** Finds the end of the image data, which is the next marker. Escaped bytes and restart markers belong to the data. */
function endOfScan(bytes: Bytes, from: number): number {
  const isData = (next = 0) => next === 0 || next === 0xff || (next >= 0xd0 && next <= 0xd7)
  let at = bytes.indexOf(0xff, from)
  while (at >= 0 && isData(bytes[at + 1])) at = bytes.indexOf(0xff, at + 1)
  return at < 0 ? bytes.length : at
}

/** Returns what may remain of a metadata segment. */
function cleanMetadata(marker: number, segment: Bytes): Bytes[] {
  const colours = colourSegments[marker]
  if (colours && textAt(segment, 4, colours.length) === colours) return [segment]
  const isExif = marker === 0xe1 && textAt(segment, 4) === 'Exif'
  const orientation = isExif ? readOrientation(segment.subarray(4)) : upright
  return orientation === upright ? [] : [orientationSegment(orientation)]
}

function cleanJpeg(bytes: Bytes): Bytes[] {
  const view = viewOf(bytes)
  const parts = [bytes.subarray(0, 2)]
  for (let at = 2; at < bytes.length;) {
    const marker = view.getUint8(at + 1)
    // Some phones append more pictures or a video after the end marker.
    if (marker === 0xd9) return [...parts, bytes.subarray(at, at + 2)]
    const dataEnd = at + 2 + view.getUint16(at + 2)
    const end = marker === 0xda ? endOfScan(bytes, dataEnd) : dataEnd
    if (view.getUint8(at) !== 0xff || end > bytes.length) throw new RangeError('A segment without an end')
    const segment = bytes.subarray(at, end)
    const isMetadata = (marker >= 0xe0 && marker <= 0xef) || marker === 0xfe
    parts.push(...(isMetadata ? cleanMetadata(marker, segment) : [segment]))
    at = end
  }
  return parts
}

interface Chunk {
  name: string
  start: number
  end: number
}

/** Splits a file into chunks, each with a length and a name. */
function listChunks(bytes: Bytes, from: number, nameAt: number, lengthOf: (view: DataView, at: number) => number): Chunk[] {
  const view = viewOf(bytes)
  const chunks: Chunk[] = []
  for (let start = from; start < bytes.length && chunks.at(-1)?.name !== 'IEND';) {
    const end = start + lengthOf(view, start)
    if (end <= start || end > bytes.length) throw new RangeError('A chunk without an end')
    chunks.push({ name: textAt(bytes, start + nameAt), start, end })
    start = end
  }
  return chunks
}

const keptPngChunks = /^([A-Z]|tRNS|gAMA|cHRM|sRGB|iCCP|cICP|sBIT|bKGD|pHYs|acTL|fcTL|fdAT)/

function cleanPng(bytes: Bytes): Bytes[] {
  const chunks = listChunks(bytes, 8, 4, (view, at) => 12 + view.getUint32(at))
  const exif = chunks.find(({ name }) => name === 'eXIf')
  if (exif) rejectRotated(bytes.subarray(exif.start + 8, exif.end))
  return [
    bytes.subarray(0, 8),
    ...chunks.filter(({ name }) => keptPngChunks.test(name)).map(({ start, end }) => bytes.subarray(start, end)),
  ]
}

function cleanWebp(bytes: Bytes): Bytes[] {
  const whole = bytes.subarray(0, 8 + viewOf(bytes).getUint32(4, true))
  const chunks = listChunks(whole, 12, 0, (view, at) => 8 + 2 * Math.ceil(view.getUint32(at + 4, true) / 2))
  const exif = chunks.find(({ name }) => name === 'EXIF')
  if (exif) rejectRotated(bytes.subarray(exif.start + 8, exif.end))
  const parts = chunks
    .filter(({ name }) => /^(VP8|ALPH|ANI|ANMF|ICCP)/.test(name))
    .map(({ name, start, end }) => {
      const part = bytes.slice(start, end)
      // Clears the flags for the removed EXIF and XMP data.
      if (name === 'VP8X') part[8] = (part[8] ?? 0) & ~0x0c
      return part
    })
  const head = bytes.slice(0, 12)
  viewOf(head).setUint32(
    4,
    parts.reduce((size, part) => size + part.length, 4),
    true,
  )
  return [head, ...parts]
}

/** Throws when the EXIF data rotates a PNG or WebP. Rare, so the picture is simply re-encoded. */
function rejectRotated(exif: Bytes) {
  if (readOrientation(exif) !== upright) throw new RangeError('The EXIF data rotates the picture')
}

/** Overwrites metadata without changing the length, because a video refers to its data by byte position. */
function blankMetadata(bytes: Bytes, from: number, to = bytes.length) {
  for (const { name, start, end } of listChunks(bytes.subarray(0, to), from, 4, (view, at) => view.getUint32(at))) {
    if (name === 'trak') blankMetadata(bytes, start + 8, end)
    if (name !== 'udta' && name !== 'meta') continue
    bytes.fill(0, start + 8, end)
    bytes.set(new TextEncoder().encode('free'), start + 4)
  }
}

/** Reads only the video's index ("moov"): the whole file may exceed the phone's memory. */
async function cleanVideo(video: Blob): Promise<Blob> {
  for (let at = 0; at < video.size;) {
    const head = await read(video.slice(at, at + 16))
    const view = viewOf(head)
    const short = view.getUint32(0)
    const length = short === 1 ? Number(view.getBigUint64(8)) : short || video.size - at
    if (length < 8) throw new RangeError('A film without an end')
    if (textAt(head, 4) === 'moov') {
      const contents = await read(video.slice(at, at + length))
      blankMetadata(contents, 8)
      return new Blob([video.slice(0, at), contents, video.slice(at + length)], { type: video.type })
    }
    at += length
  }
  return video
}

const pictureFormats: [start: RegExp, clean: (bytes: Bytes) => Bytes[]][] = [
  [/^\xff\xd8\xff/, cleanJpeg],
  [/^\x89PNG/, cleanPng],
  [/^RIFF.{4}WEBP/s, cleanWebp],
]

async function reencode(picture: Blob): Promise<Blob> {
  const drawn = await toJpeg(picture, { quality: 92 })
  if (!drawn) throw new UnreadablePicture()
  return drawn.blob
}

/** The phone can't decode the picture, so its metadata can't be removed. */
export class UnreadablePicture extends Error {}

/** Returns the file without private metadata. Documents and GIFs, which cameras don't make, are returned unchanged. */
export async function removePrivateData(file: Blob): Promise<Blob> {
  const start = textAt(await read(file.slice(0, 12)), 0, 12)
  const clean = pictureFormats.find(([pattern]) => pattern.test(start))?.[1]
  if (clean) {
    try {
      return new Blob(clean(await read(file)), { type: file.type })
    } catch {
      return reencode(file)
    }
  }
  if (/^.{4}ftyp(?!hei|hev|mif1|msf1|avi)/s.test(start)) return cleanVideo(file)
  const isPicture = start.slice(4, 8) === 'ftyp' || file.type.startsWith('image/')
  return isPicture && !start.startsWith('GIF8') ? reencode(file) : file
}
