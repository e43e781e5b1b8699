/**
 * Removes the location from photos and videos before they are uploaded, because other people can download them. The data is
 * blanked in place, so that nothing else in the file moves.
 */

type Bytes = Uint8Array<ArrayBuffer>

const textAt = (bytes: Bytes, start: number, length = 4) => String.fromCharCode(...bytes.subarray(start, start + length))
const toBytes = (text: string) => new TextEncoder().encode(text)
const viewOf = (bytes: Bytes) => new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
const read = async (file: Blob, start: number, end: number) => new Uint8Array(await file.slice(start, end).arrayBuffer())

const ROTATION = 0x0112

function readRotation(exif: Bytes): number {
  const view = viewOf(exif)
  const isLittle = exif[0] === 0x49
  const start = view.getUint32(4, isLittle) + 2
  const end = start + 12 * view.getUint16(start - 2, isLittle)
  for (let at = start; at < end; at += 12) if (view.getUint16(at, isLittle) === ROTATION) return view.getUint16(at + 8, isLittle)
  return 1
}

/** Blanks the EXIF data except for the rotation, which is needed to show the photo upright. */
function blankExceptRotation(metadata: Bytes) {
  const start = textAt(metadata, 0, 32).search(/II\*\0|MM\0\*/)
  if (start < 0) return void metadata.fill(0)
  const exif = metadata.subarray(start)
  let rotation = 1
  try {
    rotation = readRotation(exif)
  } catch {
    // Damaged EXIF data may still contain the location, so it is blanked as well.
  }
  exif.fill(0)
  const kept = [0x4d, 0x4d, 0, 42, 0, 0, 0, 8, 0, 1, ROTATION >> 8, ROTATION & 255, 0, 3, 0, 0, 0, 1, 0, rotation, 0, 0, 0, 0, 0, 0]
  if (exif.length >= kept.length) exif.set(kept)
}

/** Position of the next marker after the image data that begins at `start`. */
function endOfScan(bytes: Bytes, start: number): number {
  let at = start - 1
  do at = bytes.indexOf(0xff, at + 1)
  while (at >= 0 && (bytes[at + 1] === 0 || (bytes[at + 1]! & 0xf8) === 0xd0))
  return at < 0 ? bytes.length : at
}

function cleanJpeg(bytes: Bytes): Bytes {
  const view = viewOf(bytes)
  for (let at = 2; bytes[at] === 0xff && at + 4 <= bytes.length;) {
    const kind = bytes[at + 1]!
    // End of the photo. Some phones append a video or more pictures, with metadata of their own.
    if (kind === 0xd9) return bytes.subarray(0, at + 2)
    if (kind === 0xff) {
      at += 1
      continue
    }
    const end = at + 2 + view.getUint16(at + 2)
    const metadata = bytes.subarray(at + 4, end)
    const name = textAt(metadata, 0)
    if (kind === 0xe1 && name === 'Exif') blankExceptRotation(metadata)
    else if (kind === 0xe1 || kind === 0xed || name === 'MPF\0') metadata.fill(0)
    at = kind === 0xda ? endOfScan(bytes, end) : end
  }
  return bytes
}

function checksum(bytes: Bytes): number {
  let sum = -1
  for (const byte of bytes) {
    sum ^= byte
    for (let bit = 0; bit < 8; bit += 1) sum = (sum >>> 1) ^ (0xedb88320 & -(sum & 1))
  }
  return ~sum
}

function cleanPng(bytes: Bytes): Bytes {
  const view = viewOf(bytes)
  for (let at = 8, end; at + 12 <= bytes.length; at = end + 4) {
    end = at + 8 + view.getUint32(at)
    const chunk = bytes.subarray(at + 4, end)
    const name = textAt(chunk, 0)
    if (name === 'eXIf') blankExceptRotation(chunk.subarray(4))
    // A chunk type that no program reads.
    else if (/^(tEXt|zTXt|iTXt)$/.test(name)) chunk.fill(0).set(toBytes('noNe'))
    else continue
    view.setUint32(end, checksum(chunk))
  }
  return bytes
}

function cleanWebp(bytes: Bytes): Bytes {
  const view = viewOf(bytes)
  for (let at = 12, size; at + 8 <= bytes.length; at += 8 + size + (size % 2)) {
    size = view.getUint32(at + 4, true)
    const metadata = bytes.subarray(at + 8, at + 8 + size)
    const name = textAt(bytes, at)
    if (name === 'EXIF') blankExceptRotation(metadata)
    if (name === 'XMP ') metadata.fill(0x20)
  }
  return bytes
}

interface Box {
  name: string
  head: Bytes
  body: Bytes
}

/** MP4, MOV and HEIC files consist of nested boxes. */
function* boxesIn(bytes: Bytes): Generator<Box> {
  const view = viewOf(bytes)
  for (let at = 0, size; at + 8 <= bytes.length; at += size) {
    size = view.getUint32(at)
    if (size < 8 || at + size > bytes.length) return
    yield { name: textAt(bytes, at + 4), head: bytes.subarray(at, at + 8), body: bytes.subarray(at + 8, at + size) }
  }
}

/** The boxes inside a `meta` box. They begin at once in a MOV, and after a version number in other formats. */
const insideMeta = (body: Bytes) => (textAt(body, 4) === 'hdlr' ? body : body.subarray(4))

function blank({ head, body }: Omit<Box, 'name'>) {
  head.set(toBytes('free'), 4)
  body.fill(0)
}

/** Blanks the locations in a video's metadata. Entries may have numbers for names, which refer to a separate `keys` box. */
function blankLocations(body: Bytes, names: string[] = []) {
  for (const box of boxesIn(body)) {
    if (box.name === 'keys') names = [...boxesIn(box.body.subarray(8))].map((key) => textAt(key.body, 0, key.body.length))
    const name = names[viewOf(box.head).getUint32(4) - 1] ?? box.name
    if (/^(©xyz|loci|XMP_)$|location/.test(name)) blank(box)
    else if (/^(trak|udta|ilst)$/.test(name)) blankLocations(box.body, names)
    else if (name === 'meta') blankLocations(insideMeta(box.body))
  }
}

/** Returns a function that reads the next number, of the given size in bytes. */
function reader(bytes: Bytes) {
  const view = viewOf(bytes)
  let at = 0
  return (size: number) => {
    let number = 0
    for (const end = at + size; at < end; at += 1) number = number * 256 + view.getUint8(at)
    return number
  }
}

/** Finds the metadata in a HEIC file. Its `meta` box lists all items (`iinf`) and their positions (`iloc`). */
function findMetadata(meta: Bytes): { start: number; end: number }[] {
  const boxes = Object.fromEntries([...boxesIn(meta)].map(({ name, body }) => [name, body]))
  const { iinf, iloc } = boxes
  if (!iinf || !iloc) return []
  const ids = new Set<number>()
  for (const { body } of boxesIn(iinf.subarray(iinf[0] ? 8 : 6))) {
    const idSize = body[0] === 3 ? 4 : 2
    if (/Exif|mime/.test(textAt(body, 6 + idSize))) ids.add(reader(body.subarray(4))(idSize))
  }

  const found = []
  const next = reader(iloc)
  const version = next(1)
  next(3)
  const [offsetAndLength, baseAndIndex] = [next(1), next(1)]
  const idSize = version === 2 ? 4 : 2
  for (let items = next(idSize); items > 0; items -= 1) {
    const id = next(idSize)
    const isInFile = !version || !(next(2) & 15)
    next(2)
    const base = next(baseAndIndex >> 4)
    for (let pieces = next(2); pieces > 0; pieces -= 1) {
      if (version) next(baseAndIndex & 15)
      const start = base + next(offsetAndLength >> 4)
      const end = start + next(offsetAndLength & 15)
      if (isInFile && ids.has(id)) found.push({ start, end })
    }
  }
  return found
}

/** UUID of the boxes in which editing programs store XMP metadata. */
const XMP = '\xbe\x7a\xcf\xcb\x97\xa9\x42\xe8\x9c\x71\x99\x94\x91\xe3\xaf\xac'

/** Reads only the metadata of a video, because the rest may be hundreds of megabytes. */
async function cleanBoxes(file: Blob): Promise<BlobPart[]> {
  const changes: { start: number; bytes: Bytes }[] = []
  for (let at = 0, size, name; at + 8 <= file.size; at += size) {
    const head = await read(file, at, at + 16)
    name = textAt(head, 4)
    const next = reader(head)
    const shortSize = next(4)
    next(4)
    size = shortSize === 1 ? next(8) : shortSize || file.size - at
    if (size < 8) break
    if (!/^(moov|meta|uuid)$/.test(name)) continue
    const bytes = await read(file, at, at + size)
    const body = bytes.subarray(shortSize === 1 ? 16 : 8)
    if (name === 'moov') blankLocations(body)
    if (name === 'uuid' && textAt(body, 0, 16) === XMP) blank({ head: bytes, body })
    if (name !== 'meta') changes.push({ start: at, bytes })
    else
      for (const { start, end } of findMetadata(insideMeta(body))) {
        const metadata = await read(file, start, end)
        blankExceptRotation(metadata)
        changes.push({ start, bytes: metadata })
      }
  }
  const parts: BlobPart[] = []
  let end = 0
  for (const { start, bytes } of changes.sort((one, other) => one.start - other.start)) {
    parts.push(file.slice(end, start), bytes)
    end = start + bytes.length
  }
  return [...parts, file.slice(end)]
}

async function clean(file: Blob): Promise<BlobPart[] | undefined> {
  const start = textAt(await read(file, 0, 12), 0, 12)
  const all = () => read(file, 0, file.size)
  if (start.startsWith('\xff\xd8')) return [cleanJpeg(await all())]
  if (start.startsWith('\x89PNG')) return [cleanPng(await all())]
  if (/^RIFF.{4}WEBP/s.test(start)) return [cleanWebp(await all())]
  return /^.{4}(ftyp|moov|mdat|wide|free|skip)/s.test(start) ? cleanBoxes(file) : undefined
}

/**
 * Returns the photo or video without the location where it was taken. Damaged files and other formats are returned as they are.
 */
export async function stripLocation(file: Blob): Promise<Blob> {
  const parts = await clean(file).catch(() => undefined)
  if (!parts) return file
  const { type } = file
  return file instanceof File ? new File(parts, file.name, { type, lastModified: file.lastModified }) : new Blob(parts, { type })
}
