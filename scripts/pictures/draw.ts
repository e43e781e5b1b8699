import { createRequire } from 'node:module'

/** A picture before it is rendered: SVG markup in a space of width by height pixels. */
export interface Picture {
  width: number
  height: number
  markup: string
}

export type Drawings = Record<string, Picture>

interface IconSet {
  icons: Record<string, { body: string }>
}

const load = createRequire(import.meta.url)
const glyphs = load('@iconify-json/ph/icons.json') as IconSet
const emojis = load('@iconify-json/fluent-emoji/icons.json') as IconSet

export const BLACK = '#222222'
export const DARK = '#444444'
export const GREY = '#999999'
export const PALE = '#CCCCCC'
export const WHITE = '#FFFFFF'
export const RED = '#FE113C'
export const ORANGE = '#FF8A00'
export const YELLOW = '#FFB400'
export const GREEN = '#1FAA5D'
export const BLUE = '#2F6BFF'

function bodyOf(set: IconSet, name: string): string {
  const icon = set.icons[name]
  if (!icon) throw new Error(`There is no icon named "${name}"`)
  return icon.body
}

/** A Phosphor glyph whose 240-unit live area fills a square of `size`. */
export function glyph(name: string, x: number, y: number, size: number, colour: string): string {
  const scale = size / 240
  const body = bodyOf(glyphs, name).replaceAll('currentColor', colour)
  return `<g transform="translate(${x} ${y}) scale(${scale}) translate(-8 -8)">${body}</g>`
}

/** A two-tone Phosphor glyph: outline in `ink`, areas in `accent`. */
function duoGlyph(name: string, x: number, y: number, size: number, accent: string, ink = '#333333'): string {
  return glyph(`${name}-duotone`, x, y, size, ink).replaceAll('opacity=".2"', `fill="${accent}"`)
}

/** Dyes a drawing in one colour. Keeps its light and shadows, and a hint of its own colours. */
function dyed(markup: string, dye: string): string {
  const OWN = 0.05
  const rows = [0, 2, 4].map((from, channel) => {
    const colour = parseInt(dye.slice(from, from + 2), 16) / 255
    const dark = colour * (0.5 + 0.32 * colour)
    const span = colour + (1 - colour) * 0.4 - dark
    const shares = [0.3, 0.59, 0.11].map((light, of) => light * span * (1 - OWN) + (of === channel ? OWN : 0))
    return `${shares.map((share) => share.toFixed(3)).join(' ')} 0 ${(dark * (1 - OWN)).toFixed(3)}`
  })
  return `<filter id="dye${dye}" color-interpolation-filters="sRGB"><feColorMatrix values="${rows.join(' ')} 0 0 0 1 0"/></filter><g filter="url(#dye${dye})">${markup}</g>`
}

/**
 * A colour emoji in a square of `size`. "name~90" shifts its hue by 90 degrees, "name#2b2d33" dyes it, and "ph:name" draws the
 * two-tone glyph of that name, for things without an emoji.
 */
export function emoji(spec: string, x: number, y: number, size: number, turn = 0): string {
  const [plainSpec = '', dye] = spec.split('#')
  if (dye) return dyed(emoji(plainSpec, x, y, size, turn), dye)
  const [name = '', hue] = spec.split('~')
  const around = turn ? ` rotate(${turn} ${size / 2} ${size / 2})` : ''
  if (name.startsWith('ph:')) {
    const tone = hue ?? 350
    const plain = name.slice(3)
    const drawn =
      glyph(`${plain}-fill`, 0, 0, size, `hsl(${tone} 90% 93%)`) +
      duoGlyph(plain, 0, 0, size, `hsl(${tone} 88% 80%)`, `hsl(${tone} 62% 52%)`)
    return `<g transform="translate(${x} ${y})${around}">${drawn}</g>`
  }
  const body = `<g transform="translate(${x} ${y})${around} scale(${size / 32})">${bodyOf(emojis, name)}</g>`
  if (!hue) return body
  const id = `hue${hue}`
  return `<filter id="${id}" color-interpolation-filters="sRGB"><feColorMatrix type="hueRotate" values="${hue}"/></filter><g filter="url(#${id})">${body}</g>`
}

/** A linear gradient's definition; `angle` 0 runs down, 90 runs to the right. */
export function gradient(id: string, from: string, to: string, angle = 0): string {
  return `<linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1" gradientTransform="rotate(${-angle} .5 .5)"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`
}

export function text(
  content: string,
  x: number,
  y: number,
  size: number,
  colour: string,
  { weight = 700, anchor = 'middle', spacing = 0 } = {},
): string {
  return `<text x="${x}" y="${y}" font-family="Noto Sans CJK SC" font-weight="${weight}" font-size="${size}" fill="${colour}" text-anchor="${anchor}" letter-spacing="${spacing}">${content}</text>`
}

export const picture = (width: number, height: number, markup: string): Picture => ({ width, height, markup })

/** The same drawing, scaled to another width. */
export function scaleToWidth({ width, height, markup }: Picture, newWidth: number): Picture {
  const scale = newWidth / width
  return picture(newWidth, height * scale, `<g transform="scale(${scale})">${markup}</g>`)
}

/** Width of pictures that fill a phone's screen from side to side. */
export const SCREEN_WIDTH = 780

/** Adds a second file to each picture, as wide as a phone's screen. */
export const withLargeVersions = (table: Drawings): Drawings =>
  Object.fromEntries(
    Object.entries(table).flatMap(([path, drawing]) => [
      [path, drawing],
      [path.replace('.png', '-large.png'), scaleToWidth(drawing, SCREEN_WIDTH)],
    ]),
  )

const ICON = 96

/** Glyphs on a transparent background, in three weights. */
export const line = (name: string, colour = BLACK) => picture(ICON, ICON, glyph(name, 0, 0, ICON, colour))
export const bold = (name: string, colour = BLACK) => line(`${name}-bold`, colour)
export const solid = (name: string, colour = BLACK) => line(`${name}-fill`, colour)
export const duo = (name: string, accent = '#FFB3C0', ink?: string) => picture(120, 120, duoGlyph(name, 4, 4, 112, accent, ink))

/** A glyph on a round button. */
export const button = (name: string, colour: string, ground: string, share = 0.56, size = 120) =>
  picture(
    size,
    size,
    `<circle cx="${size / 2}" cy="${size / 2}" r="${size / 2}" fill="${ground}"/>` +
      glyph(name, (size * (1 - share)) / 2, (size * (1 - share)) / 2, size * share, colour),
  )

/** A floating round button: white, with a soft shadow. */
export const floating = (name: string, colour = BLACK, extra = '') =>
  picture(
    160,
    160,
    `<filter id="soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="5"/></filter>
    <circle cx="80" cy="84" r="66" fill="#000" opacity=".16" filter="url(#soft)"/><circle cx="80" cy="78" r="66" fill="#fff"/>
    ${glyph(name, 44, 42, 72, colour)}${extra}`,
  )

/** A bright tile with a white glyph. */
export const tile = (name: string, from: string, to: string) =>
  picture(
    132,
    132,
    `${gradient('t', from, to, 35)}<rect x="2" y="2" width="128" height="128" rx="42" fill="url(#t)"/>
    <path d="M2 66V44A42 42 0 0 1 44 2h44a42 42 0 0 1 36 20Q70 22 2 66" fill="#fff" opacity=".14"/>${glyph(`${name}-fill`, 32, 32, 68, WHITE)}`,
  )

/** A soft tile with a colour emoji, for menus. */
export const menu = (spec: string, from: string, to: string) =>
  picture(
    144,
    144,
    `${gradient('t', from, to, 25)}<rect x="3" y="3" width="138" height="138" rx="50" fill="url(#t)"/>
    <ellipse cx="72" cy="116" rx="34" ry="5" fill="#000" opacity=".08"/>${emoji(spec, 28, 26, 88)}`,
  )

export const sticker = (spec: string) => picture(120, 120, emoji(spec, 4, 4, 112))

/** A check box or radio mark. */
export const emptyCircle = (colour = '#C8C8C8') =>
  picture(ICON, ICON, `<circle cx="48" cy="48" r="40" fill="#fff" stroke="${colour}" stroke-width="5"/>`)
export const tickedCircle = (colour = RED) =>
  picture(
    ICON,
    ICON,
    `<circle cx="48" cy="48" r="43" fill="${colour}"/><path d="m29 49 14 14 25-28" fill="none" stroke="#fff" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/>`,
  )
export const radioOn = (colour = RED) =>
  picture(
    ICON,
    ICON,
    `<circle cx="48" cy="48" r="40" fill="#fff" stroke="${colour}" stroke-width="6"/><circle cx="48" cy="48" r="22" fill="${colour}"/>`,
  )

/** An illustration for empty lists and states: one thing on a soft background. */
export function scene(spec: string, small: string[] = [], tint = '#FFE3E8'): Picture {
  const places = [
    [318, 106, 74, 14],
    [84, 138, 62, -14],
    [338, 262, 52, 10],
  ] as const
  const extras = small
    .map((name, index) => {
      const [x, y, size, turn] = places[index % places.length]!
      return emoji(name, x, y, size, turn)
    })
    .join('')
  return picture(
    480,
    480,
    `${gradient('s', tint, '#FFFFFF', 0)}${gradient('f', '#FFFFFF', tint)}
    <path d="M70 262C44 160 130 70 240 72c96 2 180 66 176 170-3 84-76 142-176 142S88 336 70 262" fill="url(#s)"/>
    <ellipse cx="240" cy="372" rx="150" ry="26" fill="url(#f)"/><ellipse cx="240" cy="366" rx="86" ry="11" fill="#6B4B55" opacity=".14"/>
    <circle cx="104" cy="96" r="9" fill="${tint}"/><circle cx="398" cy="222" r="7" fill="${tint}"/>
    <path d="M390 82v22M379 93h22M66 306v18M57 315h18" stroke="${tint}" stroke-width="6" stroke-linecap="round"/>
    ${extras}${emoji(spec, 140, 158, 200)}`,
  )
}

/** Pseudo-random numbers from 0 to 1, the same for each seed, for scattered shapes. */
export function seededRandom(seed: number): () => number {
  let state = seed * 2654435761
  return () => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 3266489917) >>> 0
    return state / 2 ** 32
  }
}
