// @vitest-environment node
import sharp from 'sharp'
import { expect, test, vi } from 'vitest'
import { redraw } from './media'
import { removePrivateData, UnreadablePicture } from './privateData'

vi.mock('./media', () => ({ redraw: vi.fn() }))

const orientation = 6

/** As a phone takes it: held upright, with the place and its own name. */
const takePhoto = (format: 'jpeg' | 'png' | 'webp' | 'avif', turned = orientation) =>
  sharp({ create: { width: 40, height: 24, channels: 3, background: 'teal' } })
    .composite([{ input: { create: { width: 8, height: 8, channels: 3, background: 'red' } }, left: 0, top: 0 }])
    .withExif({ IFD0: { Make: 'Phone 9' }, IFD3: { GPSMapDatum: 'WGS-84', GPSLatitudeRef: 'N', GPSLatitude: '31/1 13/1 49/1' } })
    .withMetadata({ orientation: turned })
    .toFormat(format)
    .toBuffer()

const send = async (bytes: Buffer, type = '') =>
  Buffer.from(await (await removePrivateData(new Blob([new Uint8Array(bytes)], { type }))).arrayBuffer())
const tells = (bytes: Buffer) => ['WGS-84', 'Phone 9', 'film'].filter((text) => bytes.includes(text))
const develop = (bytes: Buffer) => sharp(bytes).rotate().raw().toBuffer()

test.each([
  ['jpeg', orientation],
  ['png', 1],
  ['webp', 1],
] as const)('a %s loses the place and the phone, and nothing that anybody sees', async (format, turned) => {
  const photo = await takePhoto(format, turned)
  expect(tells(photo)).toEqual(['WGS-84', 'Phone 9'])
  const sent = await send(Buffer.concat([photo, Buffer.from('film')]))
  expect(tells(sent)).toEqual([])
  expect(await develop(sent)).toEqual(await develop(photo))
  const [before, after] = await Promise.all([sharp(photo).metadata(), sharp(sent).metadata()])
  expect([after.orientation ?? 1, after.icc]).toEqual([turned, before.icc])
  expect(redraw).not.toHaveBeenCalled()
})

test.each([
  ['a format that nobody can take apart', () => takePhoto('avif')],
  ['a picture that only its notes turn', () => takePhoto('png')],
  ['a broken one', async () => (await takePhoto('jpeg')).subarray(0, 60)],
])('%s is drawn anew, or stays here', async (_, take) => {
  vi.mocked(redraw)
    .mockResolvedValueOnce({ blob: new Blob(['drawn']), isResized: false })
    .mockResolvedValue(undefined)
  const photo = await take()
  expect(String(await send(photo))).toBe('drawn')
  await expect(send(photo)).rejects.toBeInstanceOf(UnreadablePicture)
})

const box = (name: string, ...parts: (string | Buffer)[]) => {
  const content = Buffer.concat(parts.map((part) => Buffer.from(part)))
  const head = Buffer.alloc(8)
  head.writeUInt32BE(content.length + 8)
  head.write(name, 4)
  return Buffer.concat([head, content])
}

test('a film loses them too, and everything in it keeps its place', async () => {
  const track = (place: string, name: string) =>
    box('moov', box('mvhd', 'length'), box('udta', place), box('trak', box('tkhd', 'turned'), box('meta', name)))
  const film = (moov: Buffer) => Buffer.concat([box('ftyp', 'isom'), box('mdat', 'pictures'), moov, box('free', 'end')])
  const sent = await send(film(track('WGS-84', 'Phone 9')), 'video/mp4')
  const empty = film(track('\0'.repeat(6), '\0'.repeat(7)))
  expect(String(sent)).toBe(String(empty).replace(/udta|meta/g, 'free'))
})

test('documents leave as they are', async () => {
  expect(String(await send(Buffer.from('%PDF-1.7 invoice'), 'application/pdf'))).toBe('%PDF-1.7 invoice')
})
