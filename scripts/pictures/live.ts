/**
 * Draws the short videos of the local platform, each a moving scene. `recordShortVideos.ts` records them, and a still becomes the
 * cover.
 */
import { Resvg } from '@resvg/resvg-js'
import { shortVideoClips, type ShortVideoClip } from '../../platform/domains/live/records/clips'
import { emoji, gradient, seededRandom, picture, scaleToWidth, type Picture, type Drawings } from './draw'

/**
 * The scenes below write many coordinates as plain numbers for an area of 360 by 640, so changing
 * these two constants alone would not resize them.
 */
export const WIDTH = 360
export const HEIGHT = 640

/**
 * Keeps one decimal, which shortens the markup: 12.3456 becomes 12.3.
 */
const round = (value: number) => Math.round(value * 10) / 10
/** Swings between -1 and 1, `times` per video. */
const swing = (time: number, times = 1, start = 0) => Math.sin((time * times + start) * 2 * Math.PI)
/** Runs from 0 to 1 and starts again, `times` per video. */
const run = (time: number, times = 1, start = 0) => (((time * times + start) % 1) + 1) % 1
/** A ball's height above the floor, 0 to 1. */
const bounce = (time: number, times: number, start = 0) => 1 - (2 * run(time, times, start) - 1) ** 2

/**
 * The gradient's id is fixed, so a scene should call this once; a second call would define the
 * same id again.
 */
const background = (from: string, to: string) => `${gradient('sky', from, to)}<rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>`

/** Each emoji is rendered once and then moved as a picture: the renderer fails at effects that reach over the edge. */
const sprites = new Map<string, string>()
/**
 * The cache lives as long as the process, so drawing many moments of a scene renders an emoji just
 * the first time. Its key is the name alone, which works because the side length is the same for
 * all sprites.
 */
function spriteOf(name: string): string {
  // The largest emoji in the scenes is 250 units wide, or 500 pixels once 360 units are scaled to
  // 720, so this size needs hardly any enlarging.
  const SIDE = 480
  const known = sprites.get(name)
  if (known) return known
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIDE}" height="${SIDE}">${emoji(name, 0, 0, SIDE)}</svg>`
  // The image is embedded as a data address, so the scene's markup refers to no file.
  const address = `data:image/png;base64,${new Resvg(svg, { font: { loadSystemFonts: false } }).render().asPng().toString('base64')}`
  sprites.set(name, address)
  return address
}

/** An emoji centred on x and y. */
const thing = (name: string, x: number, y: number, size: number, turn = 0) =>
  `<image transform="translate(${round(x)} ${round(y)}) rotate(${round(turn)})" x="${-size / 2}" y="${-size / 2}" width="${size}" height="${size}" xlink:href="${spriteOf(name)}"/>`
/**
 * Opacity is multiplied by ten before rounding and divided afterwards, which keeps two decimals:
 * 0.256 becomes 0.26. With one decimal, fading would go in visible steps.
 */
const disc = (x: number, y: number, radius: number, colour: string, opacity = 1) =>
  `<circle cx="${round(x)}" cy="${round(y)}" r="${round(radius)}" fill="${colour}" opacity="${round(opacity * 10) / 10}"/>`
const box = (x: number, y: number, width: number, height: number, colour: string, corner = 0) =>
  `<rect x="${round(x)}" y="${round(y)}" width="${round(width)}" height="${round(height)}" fill="${colour}" rx="${corner}"/>`
/**
 * Calls draw with 0 to count - 1 and joins the markup; a higher number is painted over a lower
 * one.
 */
const many = (count: number, draw: (at: number) => string) => Array.from({ length: count }, (_, at) => draw(at)).join('')

/** Soft waves that travel to the left, in a seamless loop. */
const waves = (time: number, y: number, height: number, colour: string, times = 1) => {
  // One full wave, a crest and a trough, is 180 units long. The shift runs over exactly one wave,
  // so the jump from its end back to its start can't be seen.
  const step = WIDTH / 2
  const start = -run(time, times) * step
  // Four waves cover 720 units. Even when shifted by the full 180 to the left they reach x 540,
  // well past the right edge.
  const arcs = many(4, () => `q${step / 4} ${-height} ${step / 2} 0t${step / 2} 0`)
  return `<path d="M${round(start)} ${y}${arcs}V${HEIGHT}H${round(start)}Z" fill="${colour}"/>`
}

/** Emojis that rise or fall all the time, each at its own pace. */
const stream = (time: number, names: string[], count: number, size: number, isFalling: boolean) => {
  // The seed depends on count and size but not on time, so an emoji keeps its column, start and
  // scale from frame to frame. The order of the next() calls is part of this: swapping them
  // changes the picture.
  const next = seededRandom(count * 31 + size)
  return many(count, (at) => {
    const [x, start, scale] = [next() * WIDTH, next(), 0.6 + next() * 0.6]
    // Odd emojis travel twice per video and even ones once. Whole numbers are needed for the last
    // frame to lead back to the first.
    const way = run(time, 1 + (at % 2), start)
    // The path runs from one size above the picture to one size below it, for size 44 from -44 to
    // 684, so the jump back happens out of sight.
    const y = (isFalling ? way : 1 - way) * (HEIGHT + size * 2) - size
    return thing(names[at % names.length]!, x + swing(time, 2, start) * 14, y, size * scale, swing(time, 1, start) * 24)
  })
}

const steam = (time: number, x: number, y: number) =>
  many(6, (at) => {
    // Six puffs start a sixth of a cycle apart, which makes the column look unbroken.
    const way = run(time, 2, at / 6)
    // Puffs stand in three columns 34 units apart. Each rises 170 units, grows from radius 14 to
    // 40 and fades out, which hides its return to the start.
    return disc(x + (at % 3) * 34 - 34 + swing(way, 1) * 12, y - way * 170, 14 + way * 26, '#fff', 0.6 * (1 - way))
  })

/**
 * The type demands a scene for each clip name. A scene depends on time alone, from 0 to 1, and its
 * parts are painted in the order they are joined, so later ones cover earlier ones. Motion that
 * should loop needs whole numbers of swings, runs or turns.
 */
const scenes: Record<ShortVideoClip, (time: number) => string> = {
  cooking: (time) =>
    background('#FFB27A', '#FFE6C7') +
    box(0, 430, WIDTH, 210, '#A65F3B') +
    box(0, 430, WIDTH, 10, '#C88458') +
    many(4, (at) => {
      // The ingredients fall a quarter of a cycle apart, from y 60 to 330, and shrink from 56 to
      // about 34. The pot is painted last and reaches up to about y 275, so they vanish behind it.
      const way = run(time, 2, at / 4)
      return thing(['tomato', 'carrot', 'cut-of-meat', 'garlic'][at]!, 120 + at * 40, 60 + way * 270, 56 * (1 - way * 0.4), way * 300)
    }) +
    steam(time, 180, 330) +
    thing('pot-of-food', 180, 400 + swing(time, 6) * 3, 250),
  // Passing 1 - time makes a wave travel to the right, against its neighbours. The boat is painted
  // before the two front waves, so they cover the bottom of its hull.
  lake: (time) =>
    background('#FF9A76', '#FFE1B3') +
    disc(180, 250 + swing(time) * 20, 66, '#FFF1C9') +
    '<path d="M0 330q90-90 190-20t170-30v80H0Z" fill="#8E5B7A"/>' +
    waves(time, 340, 8, '#C96F74') +
    waves(1 - time, 380, 10, '#A45776', 2) +
    thing('sailboat', 180 + swing(time) * 70, 362 + swing(time, 3) * 5, 130, swing(time, 2) * 5) +
    waves(time, 420, 12, '#7E4570', 2) +
    waves(1 - time, 500, 14, '#5E3564'),
  // A negative time makes clouds and trees move left; run() still returns 0 to 1, for example 0.75
  // for -0.25. They enter and leave beyond the edges, trees from x 440 to -80. Taking the absolute
  // value of four swings gives the walker eight steps.
  hiking: (time) =>
    background('#8FD3FF', '#EAF8FF') +
    disc(280, 110, 38, '#FFF3B0') +
    many(3, (at) => thing('cloud', run(-time, 1, at / 3) * 500 - 70, 90 + at * 56, 80 + at * 14)) +
    waves(time, 330, 90, '#A9D6A0') +
    waves(time, 400, 60, '#76BB72', 2) +
    many(4, (at) => thing('evergreen-tree', run(-time, 2, at / 4) * 520 - 80, 440, 110)) +
    box(0, 490, WIDTH, 150, '#D6A76C') +
    thing('person-walking-facing-right', 170, 440 - Math.abs(swing(time, 4)) * 14, 150, swing(time, 4) * 4),
  // The yarn bounces five times, up to 200 units high. Its 720 degrees are two full turns, so it
  // ends as it began.
  cat: (time) =>
    background('#FFD9E8', '#FFF4F8') +
    box(0, 470, WIDTH, 170, '#F0A9BF') +
    box(40, 90, 120, 150, '#fff', 10) +
    box(50, 100, 100, 130, '#BDE5FF', 6) +
    thing('cat', 130 + swing(time, 2) * 10, 400, 210, swing(time, 4) * 5) +
    thing('yarn', 270, 470 - bounce(time, 5) * 200, 84, time * 720),
  // The sand's edge moves 16 units up and down twice per video, while its lower side stays at 660,
  // below the picture, so no gap opens there.
  beach: (time) =>
    background('#4FC3F7', '#D8F5FF') +
    disc(70, 90, 44, '#FFF2A6') +
    waves(time, 280, 10, '#29B6D8') +
    waves(1 - time, 330, 12, '#58D0E6', 2) +
    `<path d="M0 ${round(410 + swing(time, 2) * 16)}q180-40 360 0V660H0Z" fill="#FFE3A8"/>` +
    thing('palm-tree', 300, 330, 230, swing(time) * 3) +
    thing('dog', 110 + swing(time) * 60, 470 - Math.abs(swing(time, 5)) * 40, 150) +
    thing('umbrella-on-ground', 290, 540, 110),
  night: (time) =>
    background('#1B1E4B', '#5B3F8C') +
    disc(280, 100, 32, '#FFF4CF') +
    many(7, (at) => {
      // Spreads the heights without a random generator, so they stay the same in each frame: 170,
      // 243, 316, 239 and so on. The least height of 170 leaves room for the five rows of windows,
      // which end 150 below the roof. A window is lit while its swing is above -0.2, a little more
      // than half the time.
      const height = 170 + ((at * 73) % 150)
      return (
        box(at * 54 - 8, 470 - height, 48, height, at % 2 ? '#2B2F66' : '#343A7C', 4) +
        many(10, (pane) =>
          box(
            at * 54 + 2 + (pane % 2) * 18,
            486 - height + Math.floor(pane / 2) * 30,
            10,
            14,
            swing(time, 2, (at * 7 + pane * 3) / 11) > -0.2 ? '#FFD866' : '#4A4F92',
            2,
          ),
        )
      )
    }) +
    box(0, 470, WIDTH, 170, '#22243F') +
    many(4, (at) => box(run(time, 4, at / 4) * 480 - 60, 552, 56, 6, '#fff', 3)) +
    thing('taxi', 180 + swing(time) * 30, 510, 140) +
    thing('motor-scooter', run(-time, 2) * 560 - 100, 590, 90),
  // A beam starts as a point at the top and is 120 wide at the bottom. The -60 centres it below
  // its start when the swing is 0. The beams follow each other a fifth of a swing apart.
  dancing: (time) =>
    background('#7B2FF7', '#F107A3') +
    many(
      5,
      (at) =>
        `<path d="M${at * 90} 0l${round(swing(time, 2, at / 5) * 130 - 60)} 640h120Z" fill="${['#FFE14D', '#4DE1FF', '#FF7BD5', '#8DFF7A', '#fff'][at]}" opacity=".2"/>`,
    ) +
    '<ellipse cx="180" cy="540" rx="150" ry="34" fill="#fff" opacity=".3"/>' +
    thing('mirror-ball', 180, 90, 110, time * 360) +
    thing('woman-dancing', 180 + swing(time, 2) * 46, 400 - Math.abs(swing(time, 4)) * 40, 250, swing(time, 2) * 10) +
    stream(time, ['musical-note', 'musical-notes'], 6, 44, false),
  basketball: (time) => {
    // There are two throws per video; the first 60 percent of each is the flight and the rest is
    // the fall.
    const way = run(time, 2)
    // In an arc up to the hoop, then straight down.
    const throwing = Math.min(1, way / 0.6)
    // Stays 0 during the flight, then runs from 0 to 1.
    const falling = Math.max(0, way - 0.6) / 0.4
    // The ball flies from (100, 430) to the hoop at (265, 170), with up to 130 units of extra
    // height halfway. The fall is squared so that it speeds up: at way 0.8 falling is 0.5 and y is
    // 170 + 75 = 245. The net is painted after the ball and so hangs in front of it.
    const [x, y] = [100 + throwing * 165, 430 - throwing * 260 - (1 - (2 * throwing - 1) ** 2) * 130 + falling ** 2 * 300]
    return (
      background('#FF8A3D', '#FFC58A') +
      box(0, 500, WIDTH, 140, '#B85B22') +
      '<path d="M60 500v140M300 500v140" stroke="#fff" stroke-width="5" opacity=".6"/>' +
      box(200, 90, 130, 96, '#fff', 8) +
      box(236, 124, 58, 44, '#FF6B4A', 4) +
      box(240, 128, 50, 36, '#fff', 2) +
      thing('basketball', x, y, 64, way * 500) +
      '<path d="M222 190h86l-14 66h-58Z" fill="none" stroke="#fff" stroke-width="5"/><path d="M216 190h98" stroke="#D9371C" stroke-width="9" stroke-linecap="round"/>' +
      thing('person-bouncing-ball', 80, 450 - Math.abs(swing(time, 2)) * 30, 170)
    )
  },
  // The narrow box is the poured tea. Teapot and cup are painted after it and cover its two ends.
  tea: (time) =>
    background('#DCEBD2', '#F7F7E8') +
    many(5, (at) => box(20 + at * 76, 0, 12, 400, '#9CBF8A', 6)) +
    box(0, 430, WIDTH, 210, '#8A6445') +
    box(132, 262, 7, 130, '#C9A24B', 3) +
    thing('teapot', 215, 250 + swing(time, 2) * 4, 180, -20 + swing(time, 2) * 3) +
    steam(time, 140, 380) +
    thing('teacup-without-handle', 135, 420, 130) +
    stream(time, ['leaf-fluttering-in-wind'], 5, 40, true),
  // The locomotive keeps its place and just shakes. Ten sleepers share a run of 420 units, so they
  // lie 42 apart, and they enter and leave outside the picture. A smoke puff uses the same phase
  // for place, radius and opacity, so these must keep the same count and start.
  train: (time) =>
    background('#A5E3F7', '#FDF6D8') +
    waves(time, 300, 70, '#B9DE8A') +
    many(4, (at) => thing('sunflower', run(time, 2, at / 4) * 520 - 80, 400, 96)) +
    waves(time, 430, 20, '#F2CC52', 2) +
    box(0, 500, WIDTH, 12, '#6B5B4A') +
    many(10, (at) => box(run(time, 5, at / 10) * 420 - 30, 512, 22, 14, '#8A755E')) +
    thing('locomotive', 160, 440 + swing(time, 10) * 3, 180) +
    many(4, (at) =>
      disc(
        220 + run(time, 3, at / 4) * 160,
        340 - run(time, 3, at / 4) * 70,
        16 + run(time, 3, at / 4) * 24,
        '#fff',
        1 - run(time, 3, at / 4),
      ),
    ) +
    box(0, 526, WIDTH, 114, '#9CC26A'),
  fireworks: (time) =>
    background('#0B1038', '#3B2A6E') +
    many(5, (at) => {
      // The five rockets burst a fifth of a cycle apart, twice per video.
      const way = run(time, 2, at / 5)
      // Fixed but scattered centres: the second rocket is at (197, 199), the third at (84, 288).
      const [x, y] = [60 + ((at * 137) % 250), 110 + ((at * 89) % 200)]
      // Fourteen sparks, a seventh of half a turn apart, make a full circle. It widens to 95 units
      // while the squared term lets it sag by up to 30. Starting from 1.2 keeps the radius above
      // zero, because way stays below 1.
      return many(14, (ray) =>
        disc(
          x + Math.cos((ray / 7) * Math.PI) * way * 95,
          y + Math.sin((ray / 7) * Math.PI) * way * 95 + way * way * 30,
          6 * (1.2 - way),
          ['#FFD447', '#FF6F91', '#6FE3FF', '#B6FF7A', '#E0A3FF'][at]!,
          1 - way,
        ),
      )
    }) +
    box(0, 500, WIDTH, 140, '#141338') +
    thing('people-hugging', 180, 480 + swing(time, 2) * 4, 170) +
    thing('sparkles', 290, 410, 80, swing(time, 4) * 12),
  // Different starts, 0.3 for height and 0.2 for tilt, keep the second balloon from moving in step
  // with the first.
  balloons: (time) =>
    background('#6EC6FF', '#FFF6E0') +
    many(3, (at) => thing('cloud', run(time, 1, at / 3) * 500 - 70, 500 - at * 130, 120)) +
    thing('balloon', 90, 250 + swing(time) * 30, 170, swing(time) * 6) +
    thing('balloon~120', 255, 330 + swing(time, 1, 0.3) * 34, 200, swing(time, 1, 0.2) * 6) +
    stream(time, ['balloon~60', 'balloon~200', 'bird'], 6, 52, false),
  // Odd fish cross twice per video and even ones once. They swim from x 440 to -80, and as the
  // widest measures 122 they turn up and vanish outside the picture.
  aquarium: (time) =>
    background('#0288D1', '#013A63') +
    many(4, (at) => `<path d="M${at * 110 - 20} 0h50l${round(30 + swing(time, 1, at / 4) * 30)} 640h-110Z" fill="#fff" opacity=".07"/>`) +
    many(5, (at) =>
      thing(
        ['tropical-fish', 'blowfish', 'fish', 'tropical-fish~120', 'octopus'][at]!,
        run(-time, 1 + (at % 2), at / 5) * 520 - 80,
        110 + at * 84 + swing(time, 3, at / 5) * 14,
        70 + (at % 3) * 26,
      ),
    ) +
    many(9, (at) => disc((at * 83) % WIDTH, (1 - run(time, 2, at / 9)) * HEIGHT, 4 + (at % 3) * 3, '#BFE9FF', 0.6)) +
    box(0, 580, WIDTH, 60, '#D9B77C') +
    thing('coral', 70, 550, 110, swing(time, 2) * 4) +
    thing('turtle', 270, 560, 90),
  // Waves with a time of 0 stand still and serve as hills. The flakes start a 34th of the height
  // apart, and every second one falls twice as fast.
  snow: (time) =>
    background('#7DA9E8', '#EEF5FF') +
    waves(0, 420, 50, '#DCE9FB') +
    thing('evergreen-tree', 70, 370, 170) +
    thing('house-with-garden', 280, 390, 150) +
    box(0, 470, WIDTH, 170, '#fff') +
    thing('snowman-without-snow', 180, 430, 190, swing(time, 2) * 5) +
    many(34, (at) =>
      disc(((at * 97) % WIDTH) + swing(time, 1, at / 34) * 16, run(time, 1 + (at % 2), at / 34) * HEIGHT, 3 + (at % 4), '#fff', 0.9),
    ),
  garden: (time) =>
    background('#FFE9F3', '#E4F7DC') +
    waves(0, 470, 24, '#86C96F') +
    many(6, (at) => {
      // A flower grows from 40 to 114 and shrinks again. The factor 1.4 with the cap keeps it
      // fully open for a while: a bounce of 0.5 gives about 92, and from about 0.72 on it is full
      // size. Each flower follows its left neighbour by a thirtieth of the video. Stem and blossom
      // both use this size, so they stay joined.
      const size = 40 + 74 * Math.min(1, bounce(time, 1, -at / 30) * 1.4)
      return (
        `<path d="M${40 + at * 56} 560q${round(swing(time, 2, at / 6) * 12)}-60 0-${round(size)}" stroke="#4C9A4A" stroke-width="7" fill="none"/>` +
        thing(
          ['tulip', 'rose', 'sunflower', 'cherry-blossom', 'hibiscus', 'blossom'][at]!,
          40 + at * 56,
          540 - size,
          size,
          swing(time, 2, at / 6) * 8,
        )
      )
    }) +
    thing('butterfly', 180 + swing(time) * 110, 230 + swing(time, 2) * 60, 92, swing(time, 4) * 14) +
    thing('honeybee', 180 - swing(time, 2) * 130, 340 + swing(time, 3) * 40, 54),
  // The four items circle the lipstick once per video, a quarter turn apart, on an oval 140 units
  // to each side and 220 up and down.
  makeup: (time) =>
    background('#FF8FB1', '#FFDDE8') +
    disc(180, 290, 150 + swing(time, 2) * 8, '#fff', 0.4) +
    thing('lipstick', 180, 290 + swing(time, 2) * 12, 230, swing(time) * 14) +
    many(4, (at) =>
      thing(
        ['nail-polish', 'lotion-bottle', 'mirror', 'ribbon'][at]!,
        180 + Math.cos((time + at / 4) * 2 * Math.PI) * 140,
        300 + Math.sin((time + at / 4) * 2 * Math.PI) * 220,
        82,
      ),
    ) +
    stream(time, ['sparkles'], 5, 44, false),
  // Seven level lines slide down from y 340 to 640 and, with the lines spreading from (180, 340),
  // form a moving floor. A start of 0.25 puts headphone and robot at opposite ends of their swing
  // at time 0, at x 300 and 60.
  gadgets: (time) =>
    background('#0F2027', '#2C7A8C') +
    many(7, (at) => `<path d="M0 ${round(run(time, 1, at / 7) * 300 + 340)}h360" stroke="#5EF0E0" stroke-width="2" opacity=".5"/>`) +
    many(7, (at) => `<path d="M180 340L${at * 120 - 180} 640" stroke="#5EF0E0" stroke-width="2" opacity=".5"/>`) +
    disc(180, 270, 120 + swing(time, 3) * 10, '#5EF0E0', 0.2) +
    thing('mobile-phone', 180, 270 + swing(time) * 16, 210, swing(time) * 20) +
    thing('headphone', 180 + swing(time, 1, 0.25) * 120, 480, 100) +
    thing('robot', 180 - swing(time, 1, 0.25) * 120, 120, 90) +
    thing('watch', 180 - swing(time, 1, 0.5) * 110, 560, 110),
  // Depth comes from speed: per video the houses cover 480 units, the trees 1040 and the road
  // marks 1920, so nearer things pass faster. The rider stays near the middle.
  cycling: (time) =>
    background('#FFD36E', '#FFF3D1') +
    many(6, (at) => box(run(time, 1, at / 6) * 480 - 70, 250 - (at % 3) * 40, 66, 300, ['#F29E74', '#E9C46A', '#8AB6A9'][at % 3]!, 6)) +
    many(4, (at) => thing('deciduous-tree', run(time, 2, at / 4) * 520 - 80, 430, 130)) +
    box(0, 490, WIDTH, 150, '#5B6270') +
    many(4, (at) => box(run(time, 4, at / 4) * 480 - 60, 560, 60, 7, '#fff', 3)) +
    thing('woman-biking', 180 + swing(time) * 20, 450 + swing(time, 8) * 3, 190),
}

/** Short videos fill the whole screen of a phone. */
export const drawScene = (clip: ShortVideoClip, time: number): Picture => scaleToWidth(picture(WIDTH, HEIGHT, scenes[clip](time)), 720)

/**
 * The still is taken at 0.36 of the video. In the basketball scene that is 0.72 of a throw:
 * falling is 0.3, so y is 170 + 27 = 197 and the ball is just dropping through the hoop.
 */
export const liveDrawings: Drawings = Object.fromEntries(
  shortVideoClips.map((clip) => [`static/demo/videos/live/${clip}.png`, drawScene(clip, 0.36)]),
)
