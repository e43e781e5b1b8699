/*
 * Builds decorative backgrounds, sample documents, camera samples and the logo as SVG markup.
 * Small helpers return bare fragments, and the larger functions embed them in one string that goes
 * to `picture` together with its width and height. Shapes are painted in the order of the string,
 * so later ones cover earlier ones. Gradients, clips and masks have fixed ids, which must differ
 * within one drawing when one function wraps the output of another.
 */
import { emoji, glyph, gradient, seededRandom, picture, text, type Picture } from './draw'

/** Soft circles in random places. */
function bubbles(width: number, height: number, seed: number, colour = '#fff'): string {
  const next = seededRandom(seed)
  return Array.from({ length: 7 }, () => {
    // The radius is 8 to 40 percent of the height, so 38 to 192 pixels for a height of 480. The
    // centre may lie near an edge, where the picture cuts the circle off. Reordering the calls of
    // `next` would change every background.
    const radius = Math.round(height * (0.08 + next() * 0.32))
    const [x, y] = [Math.round(next() * width), Math.round(next() * height)]
    return `<circle cx="${x}" cy="${y}" r="${radius}" fill="${colour}" opacity="${(0.05 + next() * 0.07).toFixed(2)}"/>`
  }).join('')
}

/** The background of a header or card: a gradient with soft circles and a wave at the bottom. */
export function background(width: number, height: number, from: string, to: string, seed = 1, extra = ''): Picture {
  // The wave's edge starts at 82 percent of the height on the left and ends at 72 percent on the
  // right; the area below it is filled. All points are fractions of the size, so it fits any
  // format.
  const wave = `<path d="M0 ${height * 0.82}C${width * 0.3} ${height * 0.62} ${width * 0.55} ${height} ${width} ${height * 0.72}V${height}H0Z" fill="#fff" opacity=".07"/>`
  return picture(
    width,
    height,
    `${gradient('g', from, to, 60)}<rect width="${width}" height="${height}" fill="url(#g)"/>${bubbles(width, height, seed)}${wave}${extra}`,
  )
}

/** The header of a takeout category, with some of its dishes on the right. */
export const categoryHeader = (from: string, to: string, seed: number, foods: string[]) =>
  background(
    1125,
    480,
    from,
    to,
    seed,
    foods.map((food, index) => emoji(food, 640 + index * 150, 226 + (index % 2) * 44, 168, index * 12 - 12)).join(''),
  )

/**
 * The point lies between head and shoulders: the head is centred 26 above it, the shoulders end 46
 * below and are 88 wide. At 348, 158 they span 304 to 392, inside the photo frame of `cardFront`.
 */
function portrait(x: number, y: number, colour: string): string {
  return `<circle cx="${x}" cy="${y - 26}" r="24" fill="${colour}"/><path d="M${x - 44} ${y + 46}c0-62 88-62 88 0Z" fill="${colour}"/>`
}

/**
 * Bars that stand in for lines of text, one for each width. Three widths from y 112 with the
 * default step lie at 112, 142 and 172.
 */
const rules = (x: number, y: number, widths: number[], colour: string, step = 30) =>
  widths.map((width, index) => `<rect x="${x}" y="${y + index * step}" width="${width}" height="12" rx="6" fill="${colour}"/>`).join('')

/**
 * Only the title is required. The two sides of a card fall back on different colours, so the
 * defaults stand in the functions and not here.
 */
interface CardLook {
  title: string
  from?: string
  to?: string
  ink?: string
}

/**
 * The card itself covers x 52 to 428 and y 40 to 264 of the 480 by 304 picture. What the callers
 * draw on it has to stay in that area, since nothing clips it.
 */
const cardBase = (from: string, to: string) =>
  `${gradient('c', from, to, 45)}<rect width="480" height="304" rx="20" fill="#F5F6F8"/><rect x="52" y="40" width="376" height="224" rx="18" fill="url(#c)"/>`

/** Sample picture of a card's portrait side. */
export const cardFront = ({ title, from = '#E9F1FF', to = '#D3E2FF', ink = '#7C9BD6' }: CardLook) =>
  picture(
    480,
    304,
    `${cardBase(from, to)}${text(title, 76, 82, 20, ink, { anchor: 'start' })}
    ${rules(76, 112, [150, 104, 176], ink)}<rect x="76" y="222" width="210" height="14" rx="7" fill="${ink}" opacity=".6"/>
    <rect x="296" y="84" width="104" height="128" rx="10" fill="#fff" opacity=".7"/>${portrait(348, 158, ink)}`,
  )

/** Sample picture of a card's other side. */
export const cardBack = ({ title, from = '#FFF0EE', to = '#FFDCD8', ink = '#E08C84' }: CardLook) =>
  picture(
    480,
    304,
    `${cardBase(from, to)}<circle cx="116" cy="106" r="34" fill="${ink}" opacity=".25"/>${glyph('star-fill', 92, 82, 48, ink)}
    ${text(title, 272, 116, 26, ink)}${rules(196, 170, [190, 150], ink)}
    <path d="M52 238q94-34 188-8t188-14v30a18 18 0 0 1-18 18H70a18 18 0 0 1-18-18Z" fill="${ink}" opacity=".16"/>`,
  )

/** Sample picture of a paper certificate. */
export const certificate = (title: string, icon: string, accent = '#6C8FE8') =>
  picture(
    480,
    304,
    `<rect width="480" height="304" rx="20" fill="#F5F6F8"/><rect x="92" y="32" width="296" height="240" rx="12" fill="#fff"/>
    <rect x="104" y="44" width="272" height="216" rx="6" fill="none" stroke="${accent}" stroke-width="3" opacity=".45"/>
    ${glyph(`${icon}-fill`, 216, 56, 48, accent)}${text(title, 240, 136, title.length > 9 ? 19 : 23, '#4A5878')}
    ${rules(136, 160, [208, 176, 120], '#DDE3F0', 26)}<circle cx="330" cy="226" r="22" fill="#FE113C" opacity=".2"/>${glyph('star-fill', 318, 214, 24, '#FE113C')}`,
  )

/** A bank's logo: its first character on its colour. */
export const bankLogo = (character: string, from: string, to: string) =>
  picture(
    120,
    120,
    `${gradient('b', from, to, 30)}<circle cx="60" cy="60" r="58" fill="url(#b)"/><circle cx="60" cy="60" r="48" fill="none" stroke="#fff" stroke-width="2" opacity=".5"/>${text(character, 60, 80, 54, '#fff')}`,
  )

/**
 * Wraps a finished background to round its corners. The spread keeps the other fields of the
 * picture, and only the markup is replaced. The clip is called `r` because the background inside
 * already uses `g` for its gradient.
 */
export const bankCard = (character: string, from: string, to: string, seed: number) => {
  const card = background(1035, 330, from, to, seed, `<g opacity=".1">${text(character, 880, 290, 280, '#fff')}</g>`)
  return {
    ...card,
    markup: `<clipPath id="r"><rect width="1035" height="330" rx="30"/></clipPath><g clip-path="url(#r)">${card.markup}</g>`,
  }
}

/** The background of a coupon: a ticket with notches where the stub begins. */
export function ticket(width: number, height: number, from: string, to: string, stub: number): Picture {
  // Radius of the half circles cut out above and below the stub line: 14 for a height of 200. The
  // dashed line keeps two radii away from both edges. `stub` has to leave room for a notch and a
  // 24 pixel corner on either side.
  const notch = height * 0.07
  return picture(
    width,
    height,
    `${gradient('k', from, to, 90)}<path d="M24 0H${stub - notch}a${notch} ${notch} 0 0 0 ${2 * notch} 0H${width - 24}a24 24 0 0 1 24 24V${height - 24}a24 24 0 0 1-24 24H${stub + notch}a${notch} ${notch} 0 0 0-${2 * notch} 0H24a24 24 0 0 1-24-24V24A24 24 0 0 1 24 0Z" fill="url(#k)"/>
    <path d="M${stub} ${notch * 2}V${height - notch * 2}" stroke="#fff" stroke-width="3" stroke-dasharray="9 9" opacity=".7"/>`,
  )
}

/** Sample of a camera filter: a landscape in its tint. */
export function filterSample(sky: string, far: string, near: string, sun: string): Picture {
  // The hills run to the edges and below the bottom, so the clip is what gives the sample its
  // round corners.
  return picture(
    180,
    180,
    `<clipPath id="r"><rect width="180" height="180" rx="24"/></clipPath><g clip-path="url(#r)">${gradient('y', sky, '#FFFFFF')}<rect width="180" height="180" fill="url(#y)"/>
    <circle cx="124" cy="56" r="20" fill="${sun}"/><path d="M0 128 50 70l40 44 26-28 64 62v40H0Z" fill="${far}"/><path d="M0 150q50-34 98-8t82-10v50H0Z" fill="${near}"/></g>`,
  )
}

/** Sample of a skin style of the camera: a face. */
export function faceSample(skin: string, cheeks: string, sparkle: boolean): Picture {
  // The hair is painted in two parts, one behind the face and the fringe over it, so the order of
  // these shapes matters.
  return picture(
    180,
    180,
    `<rect width="180" height="180" rx="24" fill="#FFF1EC"/><path d="M42 180c0-50 96-50 96 0" fill="#FF9DB0"/><path d="M38 96c-4-92 108-92 104 0l-8 44H46Z" fill="#5A3B3B"/>
    <ellipse cx="90" cy="94" rx="38" ry="44" fill="${skin}"/><path d="M50 82q34-4 44-30 12 26 37 30-4-44-41-44T50 82" fill="#5A3B3B"/>
    <circle cx="75" cy="94" r="4.5" fill="#3B2A2A"/><circle cx="105" cy="94" r="4.5" fill="#3B2A2A"/><path d="M80 114q10 9 20 0" fill="none" stroke="#D0505E" stroke-width="4" stroke-linecap="round"/>
    <circle cx="66" cy="106" r="7" fill="${cheeks}" opacity=".6"/><circle cx="114" cy="106" r="7" fill="${cheeks}" opacity=".6"/>${sparkle ? glyph('sparkle-fill', 126, 24, 34, '#FFC043') : ''}`,
  )
}

/** The app's logo: an O with the arrow of a weather vane in it. */
export function logo(size: number): Picture {
  // Everything is drawn on a grid of 512 and scaled as a whole: a size of 128 gives a factor of
  // 0.25.
  return picture(
    size,
    size,
    `<g transform="scale(${size / 512})">${gradient('l', '#FF6A3D', '#FE113C', 40)}<rect width="512" height="512" rx="116" fill="url(#l)"/>
    <circle cx="432" cy="70" r="190" fill="#fff" opacity=".07"/>${logoMark('#FFFFFF', '#FFD3C9')}</g>`,
  )
}

/**
 * Expects a grid of 512, because the mask is given in those units. Black parts of the mask hide
 * the ring: the arrow's outline with a stroke of 44 reaches 22 outwards, while the arrow's own
 * stroke reaches 7, which leaves a gap of 15 along its long sides.
 */
export function logoMark(colour: string, shade: string): string {
  return `<mask id="gap" maskUnits="userSpaceOnUse" x="0" y="0" width="512" height="512"><rect width="512" height="512" fill="#fff"/><path d="M390 110 290 300 214 222Z" fill="#000" stroke="#000" stroke-width="44" stroke-linejoin="round"/></mask>
  <circle cx="248" cy="266" r="118" fill="none" stroke="${colour}" stroke-width="54" mask="url(#gap)"/>
  <path d="M390 110 214 222l52 22Z" fill="${colour}" stroke="${colour}" stroke-width="14" stroke-linejoin="round"/>
  <path d="M390 110 290 300l-24-56Z" fill="${shade}" stroke="${shade}" stroke-width="14" stroke-linejoin="round"/>`
}
