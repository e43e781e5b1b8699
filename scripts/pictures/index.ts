/*
 * Turns drawings, given as SVG markup with a size, into PNG files below the public folder and
 * prints how many were saved and how large they are together. The imported tables map a path to a
 * picture; each wanted one goes through the renderer, alpha correction and the PNG encoder before
 * it is saved. Animations instead receive the render function and return the finished file
 * content. The font check has to come before the drawing loops, so that a missing font stops the
 * run with nothing written.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'
import { carDrawings } from './cars'
import { demoDrawings } from './demo'
import { documentDrawings } from './documents'
import type { Picture } from './draw'
import { giftAnimations, giftDrawings } from './gifts'
import { houseDrawings } from './house'
import { lifeDrawings } from './life'
import { liveDrawings } from './live'
import { encodePng } from './png'
import { appDrawings } from './app'
import { takeoutDrawings } from './takeout'

// npm run pictures [-- word …]: draws all pictures, or only those whose path contains one of the words. Lettering needs the font
// package "Noto Sans CJK".

const PUBLIC = fileURLToPath(new URL('../../public', import.meta.url))
const FONTS = ['Bold', 'Regular'].map((weight) => `/usr/share/fonts/opentype/noto/NotoSansCJK-${weight}.ttc`)

/** The renderer returns colours multiplied by their alpha, but PNG files need them unmultiplied. */
function straightAlpha(pixels: Buffer): Buffer {
  // A pixel takes four bytes, with alpha last. The buffer is changed in place.
  for (let at = 0; at < pixels.length; at += 4) {
    const alpha = pixels[at + 3]!
    // Alpha 0 would mean dividing by zero, and at 255 both forms are equal.
    if (alpha === 0 || alpha === 255) continue
    for (let channel = at; channel < at + 3; channel++) {
      // With alpha 128, a stored 64 becomes 127.5 and is rounded to 128. The cap matters because a
      // Buffer wraps larger values: 256 would be stored as 0.
      pixels[channel] = Math.min(255, Math.round((pixels[channel]! * 255) / alpha))
    }
  }
  return pixels
}

function render({ width, height, markup }: Picture): Buffer {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${markup}</svg>`
  // Fonts are loaded just for markup with a text element; system fonts stay off, so the result
  // doesn't depend on what else is installed.
  const image = new Resvg(svg, {
    font: { loadSystemFonts: false, fontFiles: markup.includes('<text') ? FONTS : [] },
  }).render()
  return encodePng(straightAlpha(image.pixels), image.width, image.height)
}

if (!FONTS.every((file) => existsSync(file))) throw new Error('Install the fonts first: apt-get install fonts-noto-cjk')

const words = process.argv.slice(2)
let count = 0
let bytes = 0
function save(path: string, content: Buffer) {
  const file = join(PUBLIC, path)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, content)
  count += 1
  bytes += content.length
}
/**
 * Matching is case-sensitive and looks at any part of the path.
 */
const isWanted = (path: string) => !words.length || words.some((word) => path.includes(word))

// If two tables hold the same path, the later one wins.
for (const [path, drawing] of Object.entries({
  ...appDrawings,
  ...demoDrawings,
  ...documentDrawings,
  ...takeoutDrawings,
  ...liveDrawings,
  ...lifeDrawings,
  ...houseDrawings,
  ...carDrawings,
  ...giftDrawings,
}))
  if (isWanted(path)) save(path, render(drawing))
for (const [path, animate] of Object.entries(giftAnimations)) if (isWanted(path)) save(path, animate(render))
console.log(`${count} pictures, ${(bytes / 1e6).toFixed(1)} MB`)
