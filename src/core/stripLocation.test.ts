import { crc32 } from 'node:zlib'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { sendFile } from './uploads'

const PLACE = '+31.2304+121.4737/'

/** Joins strings, buffers and single bytes into the content of a file. */
const bytesOf = (...parts: (string | number | Buffer)[]) =>
  Buffer.concat(
    parts.map((part) => (typeof part === 'number' ? Buffer.of(part) : typeof part === 'string' ? Buffer.from(part, 'latin1') : part)),
  )
const long = (value: number) => bytesOf(value >>> 24, (value >>> 16) & 255, (value >>> 8) & 255, value & 255)
const short = (value: number) => bytesOf(value >>> 8, value & 255)
const toLittleEndian = (number: Buffer) => Buffer.from(number).reverse()

/** EXIF data as a camera writes it: its make, the photo's rotation and the location. */
function exif(rotation: number, order: (number: Buffer) => Buffer = (number) => number) {
  const entry = (tag: number, type: number, count: number, value: Buffer) =>
    bytesOf(order(short(tag)), order(short(type)), order(long(count)), value)
  const entries = [
    entry(0x010f, 2, 4, bytesOf('abc\0')),
    entry(0x0112, 3, 1, bytesOf(order(short(rotation)), 0, 0)),
    entry(0x8825, 4, 1, order(long(50))),
  ]
  return bytesOf(order === toLittleEndian ? 'II' : 'MM', order(short(42)), order(long(8)), order(short(3)), ...entries, long(0), PLACE)
}

const segment = (kind: number, ...body: (string | Buffer)[]) => {
  const content = bytesOf(...body)
  return bytesOf(0xff, kind, short(content.length + 2), content)
}
const chunk = (name: string, body: Buffer) => bytesOf(long(body.length), name, body, long(crc32(bytesOf(name, body))))
const riff = (name: string, body: Buffer) => bytesOf(name, toLittleEndian(long(body.length)), body, body.length % 2 ? '\0' : '')
const box = (name: string, ...body: (string | Buffer)[]) => {
  const content = bytesOf(...body)
  return bytesOf(long(content.length + 8), name, content)
}

const scan = bytesOf(0xff, 0xda, short(4), 1, 2, 0x11, 0xff, 0, 0x22, 0xff, 0xd3, 0x33)
const jpeg = (metadata: Buffer[]) =>
  bytesOf(
    0xff,
    0xd8,
    segment(0xe0, 'JFIF\0'),
    ...metadata,
    segment(0xe2, 'ICC_PROFILE\0rgb'),
    scan,
    segment(0xc4, 'more'),
    scan,
    0xff,
    0xd9,
  )
const png = (...metadata: Buffer[]) =>
  bytesOf(0x89, 'PNG\r\n\x1a\n', chunk('IHDR', bytesOf('size')), ...metadata, chunk('IDAT', bytesOf('colours')), chunk('IEND', bytesOf()))
const webp = (...metadata: Buffer[]) => bytesOf('RIFF', toLittleEndian(long(999)), 'WEBP', riff('VP8 ', bytesOf('colours')), ...metadata)

/** HEIC files keep metadata among the image data, and list its positions in a box of their own. */
function heic(metadata: Buffer, text: Buffer) {
  const item = (id: number, kind: string) => box('infe', '\x02\0\0\0', short(id), '\0\0', kind, '\0')
  const start = 300
  const place = (id: number, at: number, size: number) => bytesOf(short(id), '\0\0\0\0', short(1), long(at), long(size))
  const places = [place(1, start, 7), place(2, start + 7, metadata.length), place(3, start + 7 + metadata.length, text.length)]
  const list = box('iinf', '\0\0\0\0', short(3), item(1, 'hvc1'), item(2, 'Exif'), item(3, 'mime'))
  const meta = box('meta', '\0\0\0\0', box('hdlr', 'pict'), list, box('iloc', '\x01\0\0\0', '\x44\0', short(3), ...places))
  const head = bytesOf(box('ftyp', 'heic'), meta)
  return bytesOf(head, box('free', Buffer.alloc(start - head.length - 16)), box('mdat', 'colours', metadata, text))
}

/** A video with its metadata at the end, as phones write it. */
const video = (places: Buffer[], numbered: (index: number) => Buffer) => {
  const keys = ['make', 'location.ISO6709'].map((key) => box('mdta', `com.apple.quicktime.${key}`))
  const metadata = box(
    'meta',
    box('hdlr', 'mdta'),
    box('keys', long(0), long(2), ...keys),
    box('ilst', box('\0\0\0\x01', 'Apple'), numbered(2)),
  )
  const head = bytesOf(box('ftyp', 'qt  '), long(1), 'mdat', long(0), long(50_016), Buffer.alloc(50_000, 7))
  return bytesOf(head, box('moov', box('mvhd', 'time'), box('trak', 'frames'), box('udta', ...places, box('©mak', 'Apple')), metadata))
}
const empty = (size: number) => box('free', Buffer.alloc(size))

/** Other programs write metadata after the frames, and use other names for it. */
const editedVideo = (...metadata: Buffer[]) => {
  const names = box('keys', long(0), long(1), box('mdta', 'location'))
  return bytesOf(
    box('ftyp', 'isom'),
    box('moov', box('meta', box('hdlr', 'mdta'), names, box('ilst', metadata[0]!))),
    box('mdat', 'frames'),
    metadata[1]!,
  )
}
const XMP = Buffer.from('be7acfcb97a942e89c71999491e3afac', 'hex')

const server = vi.fn<typeof fetch>()
beforeEach(() => {
  vi.stubGlobal(
    'fetch',
    server.mockImplementation(async () => Response.json({ code: 200 })),
  )
})
afterEach(() => {
  server.mockReset()
  vi.unstubAllGlobals()
})

async function upload(content: Buffer, type: string) {
  await sendFile(new File([new Uint8Array(content)], 'IMG_1.x', { type, lastModified: 7 }))
  const file = (server.mock.lastCall![1]!.body as FormData).get('file') as File
  expect([file.name, file.type, file.lastModified]).toEqual(['IMG_1.x', type, 7])
  return Buffer.from(await file.arrayBuffer())
}

/** EXIF data with nothing but the rotation, in the original size. */
const rotationOnly = (rotation: number, size = exif(1).length) =>
  bytesOf('MM', short(42), long(8), short(1), short(0x0112), short(3), long(1), short(rotation), Buffer.alloc(size - 20))
const xmp = `<exif:GPSLatitude>${PLACE}</exif:GPSLatitude>`
const zeros = (size: number) => Buffer.alloc(size)

test.each<[string, Buffer, Buffer]>([
  [
    'a JPEG with a video appended',
    bytesOf(jpeg([segment(0xe1, 'Exif\0\0', exif(6)), segment(0xe1, xmp), segment(0xed, PLACE)]), box('ftyp', PLACE)),
    jpeg([segment(0xe1, 'Exif\0\0', rotationOnly(6)), segment(0xe1, zeros(xmp.length)), segment(0xed, zeros(PLACE.length))]),
  ],
  [
    'a JPEG with little-endian metadata',
    jpeg([segment(0xe1, 'Exif\0\0', exif(8, toLittleEndian))]),
    jpeg([segment(0xe1, 'Exif\0\0', rotationOnly(8))]),
  ],
  [
    'a PNG',
    png(chunk('eXIf', exif(3)), chunk('iTXt', bytesOf(xmp))),
    png(chunk('eXIf', rotationOnly(3)), chunk('noNe', zeros(xmp.length))),
  ],
  [
    'a WebP',
    webp(riff('EXIF', exif(6, toLittleEndian)), riff('XMP ', bytesOf(xmp))),
    webp(riff('EXIF', rotationOnly(6)), riff('XMP ', bytesOf(' '.repeat(xmp.length)))),
  ],
  [
    'a HEIC',
    heic(bytesOf(long(6), 'Exif\0\0', exif(6)), bytesOf(xmp)),
    heic(bytesOf(long(6), 'Exif\0\0', rotationOnly(6)), zeros(xmp.length)),
  ],
  [
    'a video',
    video([box('©xyz', PLACE), box('loci', PLACE)], () => box('\0\0\0\x02', PLACE)),
    video([empty(PLACE.length), empty(PLACE.length)], () => empty(PLACE.length)),
  ],
  [
    'an edited video',
    editedVideo(box('\0\0\0\x01', PLACE), box('uuid', XMP, PLACE)),
    editedVideo(empty(PLACE.length), empty(16 + PLACE.length)),
  ],
])('uploads %s without the location', async (_, taken, sent) => {
  expect(taken.includes(PLACE)).toBe(true)
  expect((await upload(taken, 'image/x')).toString('latin1')).toBe(sent.toString('latin1'))
})

test('reads only the metadata of a long video', async () => {
  const reads = vi.spyOn(Blob.prototype, 'arrayBuffer')
  const content = video([box('©xyz', PLACE)], () => box('\0\0\0\x02', PLACE))
  await sendFile(new File([new Uint8Array(content)], 'a.mov'))
  const sizes = await Promise.all(reads.mock.settledResults.map(({ value }) => (value as ArrayBuffer).byteLength))
  reads.mockRestore()
  expect(sizes.reduce((sum, size) => sum + size)).toBeLessThan(1000)
})

test('removes the location from truncated photos too', async () => {
  const photo = jpeg([segment(0xe1, 'Exif\0\0', exif(6))])
  const end = photo.indexOf(scan)
  for (let size = end; size < photo.length; size += 1) expect((await upload(photo.subarray(0, size), '')).includes(PLACE)).toBe(false)
})

test('still uploads damaged and unknown files', async () => {
  const photo = jpeg([segment(0xe1, 'Exif\0\0', exif(6))])
  const clip = video([], () => empty(0))
  const files = [
    photo.subarray(0, 3),
    photo.subarray(0, 40),
    clip.subarray(0, 60),
    clip.subarray(0, -9),
    png().subarray(0, 20),
    bytesOf('GIF89a'),
  ]
  for (const file of files) expect(await upload(file, '')).toHaveLength(file.length)
})
