// @vitest-environment node
import sharp from 'sharp'
import { expect, test, vi } from 'vitest'
import { toJpeg } from './media'
import { removePrivateData, UnreadablePicture } from './privateData'

// Without an answer set by a test, the mock returns undefined, and re-encoding ends in
// UnreadablePicture.
vi.mock('./media', () => ({ toJpeg: vi.fn() }))

const orientation = 6

/** A photo as phones store it, with EXIF orientation, place and device. */
const takePhoto = (format: 'jpeg' | 'png' | 'webp' | 'avif', turned = orientation) =>
  sharp({ create: { width: 40, height: 24, channels: 3, background: 'teal' } })
    .composite([{ input: { create: { width: 8, height: 8, channels: 3, background: 'red' } }, left: 0, top: 0 }])
    .withExif({ IFD0: { Make: 'Phone 9' }, IFD3: { GPSMapDatum: 'WGS-84', GPSLatitudeRef: 'N', GPSLatitude: '31/1 13/1 49/1' } })
    .withMetadata({ orientation: turned })
    .toFormat(format)
    .toBuffer()

const send = async (bytes: Buffer, type = '') =>
  Buffer.from(await (await removePrivateData(new Blob([new Uint8Array(bytes)], { type }))).arrayBuffer())
/**
 * Returns the matches in list order, so tests can compare whole arrays.
 */
const findPrivateTexts = (bytes: Buffer) => ['WGS-84', 'Phone 9', 'film'].filter((text) => bytes.includes(text))
/**
 * `rotate()` without an angle applies the EXIF orientation, so a JPEG that lost it would give
 * different pixels.
 */
const decodePixels = (bytes: Buffer) => sharp(bytes).rotate().raw().toBuffer()

// PNG and WebP are upright here, because `rejectRotated` sends turned ones to re-encoding.
test.each([
  ['jpeg', orientation],
  ['png', 1],
  ['webp', 1],
] as const)('a %s loses place and device, and looks the same', async (format, turned) => {
  const photo = await takePhoto(format, turned)
  // Proves that the search finds the texts before their absence counts as success.
  expect(findPrivateTexts(photo)).toEqual(['WGS-84', 'Phone 9'])
  // The added text imitates a video after the picture's end: the cleaners must stop at the JPEG
  // end marker, at IEND or at the RIFF length.
  const sent = await send(Buffer.concat([photo, Buffer.from('film')]))
  expect(findPrivateTexts(sent)).toEqual([])
  expect(await decodePixels(sent)).toEqual(await decodePixels(photo))
  const [before, after] = await Promise.all([sharp(photo).metadata(), sharp(sent).metadata()])
  expect([after.orientation ?? 1, after.icc]).toEqual([turned, before.icc])
  // Nothing here clears the mock's calls, so this must run before the tests that re-encode.
  expect(toJpeg).not.toHaveBeenCalled()
})

test.each([
  ['an unsupported format', () => takePhoto('avif')],
  ['a PNG rotated by EXIF data', () => takePhoto('png')],
  ['a broken file', async () => (await takePhoto('jpeg')).subarray(0, 60)],
])('%s is re-encoded, or rejected if that fails', async (_, take) => {
  // The first `send` of each row gets a picture, the second gets nothing and must reject.
  vi.mocked(toJpeg)
    .mockResolvedValueOnce({ blob: new Blob(['drawn']), isResized: false })
    .mockResolvedValue(undefined)
  const photo = await take()
  expect(String(await send(photo))).toBe('drawn')
  await expect(send(photo)).rejects.toBeInstanceOf(UnreadablePicture)
})

/**
 * Builds an MP4 box: a big-endian length that includes the 8 bytes of the head, a four-letter
 * name, then the content. "mvhd" with "length" takes 6 + 8 = 14 bytes.
 */
const box = (name: string, ...parts: (string | Buffer)[]) => {
  const content = Buffer.concat(parts.map((part) => Buffer.from(part)))
  const head = Buffer.alloc(8)
  head.writeUInt32BE(content.length + 8)
  head.write(name, 4)
  return Buffer.concat([head, content])
}

test('a video loses its metadata, and all data keeps its position', async () => {
  // "meta" lies inside "trak", so it is blanked only if `blankMetadata` descends into tracks.
  const track = (place: string, name: string) =>
    box('moov', box('mvhd', 'length'), box('udta', place), box('trak', box('tkhd', 'turned'), box('meta', name)))
  // With "moov" third, `cleanVideo` has to skip 12 + 16 bytes to find it.
  const film = (moov: Buffer) => Buffer.concat([box('ftyp', 'isom'), box('mdat', 'pictures'), moov, box('free', 'end')])
  const sent = await send(film(track('WGS-84', 'Phone 9')), 'video/mp4')
  // The zeros match the lengths of "WGS-84" (6) and "Phone 9" (7), so any shifted byte fails the
  // comparison.
  const empty = film(track('\0'.repeat(6), '\0'.repeat(7)))
  expect(String(sent)).toBe(String(empty).replace(/udta|meta/g, 'free'))
})

test('documents stay unchanged', async () => {
  expect(String(await send(Buffer.from('%PDF-1.7 invoice'), 'application/pdf'))).toBe('%PDF-1.7 invoice')
})
