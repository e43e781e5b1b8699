/*
 * Turns raw RGBA pixels into an indexed PNG of at most 256 colours. `encodePng` counts the colours
 * and lets `choosePalette` divide them into boxes, whose means become the palette; then it maps
 * each pixel to its nearest entry and wraps the result in chunks. A colour travels as one 32-bit
 * number with red in the lowest byte, as `readUInt32LE` reads it, and `channelsOf` takes it apart
 * again.
 */
import { crc32, deflateSync } from 'node:zlib'

/** Colours of one picture that share a palette entry, with their weighted mean and spread. */
interface Box {
  colours: number[]
  mean: number[]
  /**
   * Index of the channel with the largest error, 0 to 3 for red, green, blue and alpha. The box is
   * split along it.
   */
  widest: number
  error: number
}

const PALETTE_SIZE = 256

function channelsOf(colour: number): number[] {
  return [colour & 255, (colour >>> 8) & 255, (colour >>> 16) & 255, colour >>> 24]
}

function makeBox(colours: number[], counts: Map<number, number>): Box {
  const sum = [0, 0, 0, 0]
  const squares = [0, 0, 0, 0]
  let total = 0
  for (const colour of colours) {
    // The square root keeps a few large plain areas from taking the whole palette.
    const weight = Math.sqrt(counts.get(colour) ?? 1)
    total += weight
    channelsOf(colour).forEach((value, channel) => {
      sum[channel]! += value * weight
      squares[channel]! += value * value * weight
    })
  }
  const mean = sum.map((value) => value / total)
  // Weighted sum of squared deviations from the mean. Values 10 and 20 of weight 1 give 500 - 15 *
  // 30 = 50.
  const errors = squares.map((value, channel) => value - mean[channel]! * sum[channel]!)
  const error = Math.max(...errors)
  return { colours, mean, widest: errors.indexOf(error), error }
}

function choosePalette(counts: Map<number, number>): number[][] {
  if (counts.size <= PALETTE_SIZE) return [...counts.keys()].map(channelsOf)
  const boxes = [makeBox([...counts.keys()], counts)]
  while (boxes.length < PALETTE_SIZE) {
    const worst = boxes.reduce((a, b) => (b.error > a.error ? b : a))
    if (worst.error <= 0) break
    const middle = worst.mean[worst.widest]!
    const isLow = (colour: number) => channelsOf(colour)[worst.widest]! <= middle
    const low = worst.colours.filter(isLow)
    const high = worst.colours.filter((colour) => !isLow(colour))
    // Setting the error to 0 keeps a box that can't be divided from being chosen again in an
    // endless loop.
    if (!low.length || !high.length) {
      worst.error = 0
      continue
    }
    boxes.splice(boxes.indexOf(worst), 1, makeBox(low, counts), makeBox(high, counts))
  }
  return boxes.map((box) => box.mean.map(Math.round))
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data])
  const out = Buffer.alloc(body.length + 8)
  out.writeUInt32BE(data.length, 0)
  body.copy(out, 4)
  out.writeUInt32BE(crc32(body), body.length + 4)
  return out
}

/** Writes RGBA pixels as a PNG with a palette: a third of the size of a truecolour file. */
export function encodePng(pixels: Buffer, width: number, height: number): Buffer {
  const counts = new Map<number, number>()
  for (let at = 0; at < pixels.length; at += 4) {
    // Fully transparent pixels count as one colour whatever their RGB, so they take one palette
    // entry. The lookup below must normalise them the same way.
    const colour = pixels[at + 3] === 0 ? 0 : pixels.readUInt32LE(at)
    counts.set(colour, (counts.get(colour) ?? 0) + 1)
  }
  // Ascending alpha puts the translucent entries first. `tRNS` gives alphas by position from entry
  // 0, so the shortened list below depends on this order.
  const palette = choosePalette(counts).sort((a, b) => a[3]! - b[3]!)
  const flat = Int16Array.from(palette.flat())
  const nearest = new Map<number, number>()
  const indexOf = (colour: number): number => {
    const known = nearest.get(colour)
    if (known !== undefined) return known
    const [r, g, b, a] = channelsOf(colour) as [number, number, number, number]
    let best = 0
    let bestDistance = Infinity
    for (let at = 0; at < flat.length; at += 4) {
      const distance = (flat[at]! - r) ** 2 + (flat[at + 1]! - g) ** 2 + (flat[at + 2]! - b) ** 2 + 2 * (flat[at + 3]! - a) ** 2
      if (distance < bestDistance) {
        bestDistance = distance
        best = at / 4
      }
    }
    nearest.set(colour, best)
    return best
  }

  // Each row starts with its filter byte, which stays 0 for no filter.
  const rows = Buffer.alloc((width + 1) * height)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const at = (y * width + x) * 4
      rows[y * (width + 1) + x + 1] = indexOf(pixels[at + 3] === 0 ? 0 : pixels.readUInt32LE(at))
    }
  }

  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  header.set([8, 3, 0, 0, 0], 8)
  const alphas = palette.map((colour) => colour[3]!).filter((alpha) => alpha < 255)
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('PLTE', Buffer.from(palette.flatMap((colour) => colour.slice(0, 3)))),
    ...(alphas.length ? [chunk('tRNS', Buffer.from(alphas))] : []),
    chunk('IDAT', deflateSync(rows, { level: 9 })),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
