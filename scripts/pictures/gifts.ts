/** Draws the gifts of live rooms: a still picture for the gift shelf, and a short animation that plays over the room. */
import { emoji, seededRandom, picture, type Picture, type Drawings } from './draw'
import { writeSvga, type Pose, type Sprite } from './svga'

const WIDTH = 450
const HEIGHT = 800
/**
 * Comes to (225, 336), a little above the centre of the stage, which lies at a height of 400.
 */
const MIDDLE = { x: WIDTH / 2, y: HEIGHT * 0.42 }
const RATE = 30

interface Gift {
  /** The emoji of the gift's still picture. */
  thing: string
  /**
   * Length of the animation. Poses never see seconds: their time is a fraction, so 0.5 means 1.2 s
   * in a gift of 2.4 s and 0.7 s in one of 1.4 s.
   */
  seconds: number
  /**
   * The keys are the names by which the sprites refer to pictures, so rename both together.
   */
  pictures: Record<string, Picture>
  sprites: Sprite[]
}

const drawn = (spec: string, size: number, turn = 0) => picture(size, size, emoji(spec, 0, 0, size, turn))
/** The markup is drawn in a square of 100 × 100 and scaled to `size`. */
const shape = (size: number, markup: string) => picture(size, size, `<g transform="scale(${size / 100})">${markup}</g>`)

const glow = (colour: string) =>
  shape(
    150,
    `<radialGradient id="g"><stop stop-color="${colour}" stop-opacity=".85"/><stop offset="1" stop-color="${colour}" stop-opacity="0"/></radialGradient><circle cx="50" cy="50" r="50" fill="url(#g)"/>`,
  )
/**
 * Twelve wedges, 30° apart, each from the centre to the rim. The gradient uses the drawing's own
 * coordinates so that they all fade from the common centre; by default it would be centred on each
 * wedge's bounding box.
 */
const rays = (colour: string) =>
  shape(
    200,
    `<radialGradient id="r" gradientUnits="userSpaceOnUse" cx="50" cy="50" r="50"><stop stop-color="${colour}" stop-opacity=".9"/><stop offset="1" stop-color="${colour}" stop-opacity="0"/></radialGradient>` +
      Array.from({ length: 12 }, (_, at) => `<path d="M50 50 43 0h14Z" fill="url(#r)" transform="rotate(${at * 30} 50 50)"/>`).join(''),
  )
const spark = (colour: string, size = 44) => shape(size, `<path d="M50 0 60 40 100 50 60 60 50 100 40 60 0 50 40 40Z" fill="${colour}"/>`)
const streak = shape(120, '<rect y="47" width="100" height="5" rx="2.5" fill="#fff" opacity=".8"/>')
const puff = shape(
  90,
  '<circle cx="34" cy="58" r="28" fill="#fff"/><circle cx="64" cy="60" r="26" fill="#EEF1FA"/><circle cx="50" cy="38" r="28" fill="#fff"/>',
)
const petal = shape(
  40,
  '<path d="M50 4C86 26 88 70 50 98 12 70 14 26 50 4Z" fill="#FF4D6D"/><path d="M50 14v70" stroke="#FF8FA3" stroke-width="5"/>',
)
const paper = (colour: string) => shape(36, `<rect x="14" y="26" width="72" height="48" rx="8" fill="${colour}"/>`)

const clamp = (value: number) => Math.min(1, Math.max(0, value))
/** Goes from 0 to 1 while the time runs from `from` to `to`. */
const during = (time: number, from: number, to: number) => clamp((time - from) / (to - from))
/**
 * Fast first, then gentle: halfway through the time it has reached 0.875. Its counterpart below is
 * only at 0.125 by then.
 */
const slowing = (part: number) => 1 - (1 - part) ** 3
const speeding = (part: number) => part ** 3
/** Overshoots the end a little and comes back. */
const springing = (part: number) => 1 + 2.7 * (part - 1) ** 3 + 1.7 * (part - 1) ** 2
/**
 * `times` counts full waves while the time goes from 0 to 1. Whole and half counts end at 0 again,
 * so the motion finishes where it began.
 */
const swing = (time: number, times = 1) => Math.sin(time * times * 2 * Math.PI)
/**
 * The part may exceed 1: springing peaks near 1.1, so a crown that falls from -180 to 336 dips to
 * about 388 before it settles.
 */
const mix = (from: number, to: number, part: number) => from + (to - from) * part
/** Fades in at the start and out at the end. */
const softly = (time: number, edge = 0.12) => clamp(Math.min(time, 1 - time) / edge)
/**
 * The seed depends on the count alone, so each run yields the same animation. All sprites of a
 * group draw from one sequence: an extra call to `next` in `make` shifts the values of those that
 * follow. Call it while making a sprite, not inside its pose, or the values would change from
 * frame to frame.
 */
const many = (count: number, make: (at: number, next: () => number) => Sprite) => {
  const next = seededRandom(count * 17 + 5)
  return Array.from({ length: count }, (_, at) => make(at, next))
}

const one = (name: string, pose: Sprite['pose']): Sprite => ({ picture: name, pose })
/** Pops up, stays a while, then grows and fades away. */
const present =
  (size = 1, live: (time: number) => Partial<Pose> = () => ({})) =>
  (time: number): Pose => ({
    ...MIDDLE,
    scale: size * springing(during(time, 0, 0.22)) * (1 + 0.25 * speeding(during(time, 0.86, 1))),
    alpha: 1 - during(time, 0.88, 1),
    ...live(time),
  })
/**
 * `turns` is in full circles over the whole animation: 0.2 turns the picture by 72°, and a
 * negative value turns it the other way. It starts at scale 0 and is fully grown at 0.35.
 */
const behind = (name: string, size: number, turns = 0.2): Sprite =>
  one(name, (time) => ({ ...MIDDLE, scale: size * slowing(during(time, 0.05, 0.35)), turn: 360 * turns * time, alpha: softly(time, 0.2) }))

/** Pictures that fly out of one point and fall a little. */
const burst = (
  names: string[],
  count: number,
  { x, y, from, far = 240, lasts = 0.5 }: { x: number; y: number; from: number; far?: number; lasts?: number },
) =>
  many(count, (at, next) => {
    // Each piece gets its own sector of the circle and strays over at most 60% of it, which keeps
    // the spread even: with 12 pieces a sector is 30° and the shift stays below 18°. It flies 55
    // to 100% of `far`.
    const [angle, way, size] = [((at + next() * 0.6) / count) * 2 * Math.PI, far * (0.55 + next() * 0.45), 0.6 + next() * 0.6]
    return one(names[at % names.length]!, (time) => {
      const part = during(time, from, from + lasts)
      // Clamping makes the part exactly 0 before the burst and exactly 1 after it. Without this
      // exit, every piece would wait at the burst's centre, fully opaque, until `from`.
      if (!part || part === 1) return undefined
      const out = slowing(part) * way
      return {
        x: x + Math.cos(angle) * out,
        y: y + Math.sin(angle) * out + 90 * part ** 2,
        scale: size,
        turn: 300 * part * (at % 2 ? 1 : -1),
        alpha: 1 - speeding(part),
      }
    })
  })

/** Pictures that fall or rise, each at its own pace. */
const drift = (names: string[], count: number, isFalling: boolean, size = 1) =>
  many(count, (at, next) => {
    // Starts stay below 0.45 and each trip takes 0.55, so even the last piece crosses the whole
    // stage before the animation ends. `sway` shifts the phase, so that neighbours do not swing in
    // step.
    const [x, start, scale, sway] = [next() * WIDTH, next() * 0.45, size * (0.6 + next() * 0.6), next()]
    return one(names[at % names.length]!, (time) => {
      const part = during(time, start, start + 0.55)
      if (!part || part === 1) return undefined
      const y = mix(-60, HEIGHT + 60, isFalling ? part : 1 - part)
      return {
        x: x + 34 * swing(part + sway),
        y,
        scale,
        turn: isFalling ? 340 * (part + sway) : 16 * swing(part + sway),
        alpha: softly(part),
      }
    })
  })

const twinkles = (name: string, count: number, reach = 170) =>
  many(count, (at, next) => {
    // Even angles, with a radius of 70 to 120% of `reach`. Starts stay below 0.65, so each has
    // faded by 0.9.
    const [angle, way, start] = [(at / count) * 2 * Math.PI, reach * (0.7 + next() * 0.5), 0.15 + next() * 0.5]
    return one(name, (time) => {
      const part = during(time, start, start + 0.25)
      // Half a sine wave: dark at both ends and brightest in the middle. The threshold also covers
      // the end, where floating point leaves a tiny positive number instead of 0.
      const light = Math.sin(part * Math.PI)
      return light > 0.05
        ? { x: MIDDLE.x + Math.cos(angle) * way, y: MIDDLE.y + Math.sin(angle) * way, scale: 1.3 * light, turn: 90 * part, alpha: light }
        : undefined
    })
  })

/** Drives or flies through the room, with a stop in the middle. */
const across =
  (size: number, y: number, live: (time: number) => Partial<Pose> = () => ({})) =>
  (time: number): Pose => ({
    x: mix(WIDTH + 200, MIDDLE.x, slowing(during(time, 0, 0.35))) - (WIDTH + 60) * speeding(during(time, 0.68, 1)),
    y: y + 4 * swing(time, 9),
    scale: size,
    turn: -5 * Math.sin(during(time, 0.2, 0.45) * Math.PI) + 5 * during(time, 0.62, 0.72),
    ...live(time),
  })
const streaks = (top: number, height: number) =>
  many(9, (at, next) => {
    // Five streaks start before 0.18, while the vehicle arrives, and four from 0.66 on, around its
    // departure at 0.68. Between 0.38 and 0.66 there are none, since the vehicle has stopped in
    // the middle.
    const [y, start] = [top + next() * height, at < 5 ? next() * 0.18 : 0.66 + next() * 0.16]
    return one('streak', (time) => {
      const part = during(time, start, start + 0.2)
      return part && part < 1 ? { x: mix(-80, WIDTH + 80, part), y, alpha: softly(part, 0.3), scale: 1.2 } : undefined
    })
  })

const ROAD = HEIGHT * 0.5
const START = HEIGHT * 0.72

/**
 * Each key becomes a file name. What a `live` function returns is spread last, so it replaces what
 * `present` or `across` computed instead of adding to it: the cake's fixed scale of 1.1 cancels
 * both the pop at the start and the growth at the end, but the fade remains. Sprites are built
 * when the module loads, and a pose depends only on its time, so frames can be computed in any
 * order.
 */
const gifts: Record<string, Gift> = {
  lollipop: {
    thing: 'lollipop',
    seconds: 1.4,
    pictures: { lollipop: drawn('lollipop', 190), spark: spark('#FFE27A') },
    sprites: [
      one(
        'lollipop',
        present(1, (time) => ({ turn: 18 * swing(time, 2) })),
      ),
      ...twinkles('spark', 8),
    ],
  },
  roses: {
    thing: 'rose',
    seconds: 2.4,
    pictures: { rose: drawn('rose', 190), petal, glow: glow('#FF8FB0') },
    sprites: [
      behind('glow', 3),
      ...drift(['petal'], 20, true),
      // A bunch that opens like a fan.
      ...[-44, 44, -22, 22, 0].map((lean, at) =>
        one('rose', (time) => {
          // The fan opens from 0.12 to 0.4 and overshoots by about a tenth: apart from the sway
          // added here, an outer rose swings to about 48° and returns to 44°.
          const turn = lean * springing(during(time, 0.12, 0.4)) + 4 * swing(time, 1.5)
          const angle = (turn * Math.PI) / 180
          const shown = present(1.15)(time)
          // The roses turn about a point 100 below the middle, on stems of 120: upright gives y
          // 316, and a lean of 44° gives 83 to the side and y about 350, before the small offset
          // per rose. Of `present`, only the scale and the fade survive.
          return { ...shown, x: MIDDLE.x + 120 * Math.sin(angle), y: MIDDLE.y + 100 - 120 * Math.cos(angle) + at * 3, turn }
        }),
      ),
    ],
  },
  heart: {
    thing: 'heart-with-arrow',
    seconds: 1.8,
    pictures: {
      heart: drawn('heart-with-arrow', 200),
      small: drawn('red-heart', 50),
      pink: drawn('pink-heart', 50),
      glow: glow('#FF5C8A'),
    },
    sprites: [
      behind('glow', 2.8),
      ...burst(['small', 'pink'], 16, { ...MIDDLE, from: 0.2, lasts: 0.7, far: 260 }),
      one(
        'heart',
        present(1.1, (time) => ({ scale: 1.1 * springing(during(time, 0, 0.2)) * (1 + 0.1 * Math.max(0, swing(time, 4))) })),
      ),
    ],
  },
  bear: {
    thing: 'teddy-bear',
    seconds: 2,
    pictures: {
      bear: drawn('teddy-bear', 200),
      red: drawn('balloon', 90),
      blue: drawn('balloon~200', 90),
      green: drawn('balloon~100', 90),
    },
    sprites: [
      ...drift(['red', 'blue', 'green'], 9, false, 1.1),
      one(
        'bear',
        present(1.1, (time) => ({ y: MIDDLE.y - 70 * Math.abs(swing(during(time, 0.2, 0.86), 1.5)), turn: 9 * swing(time, 2) })),
      ),
    ],
  },
  cake: {
    thing: 'birthday-cake',
    seconds: 2.2,
    pictures: {
      cake: drawn('birthday-cake', 220),
      red: paper('#FF4D6D'),
      gold: paper('#FFC93C'),
      blue: paper('#43B5FF'),
      green: paper('#4BD18B'),
    },
    sprites: [
      one(
        'cake',
        present(1.1, (time) => ({ y: mix(-160, MIDDLE.y, springing(during(time, 0, 0.26))), scale: 1.1 })),
      ),
      ...burst(['red', 'gold', 'blue', 'green'], 26, { x: MIDDLE.x, y: MIDDLE.y - 60, from: 0.24, lasts: 0.7, far: 330 }),
    ],
  },
  crown: {
    thing: 'crown',
    seconds: 2.2,
    pictures: { crown: drawn('crown', 230), rays: rays('#FFD95A'), spark: spark('#FFF3B0') },
    sprites: [
      behind('rays', 3, 0.25),
      one(
        'crown',
        present(1.1, (time) => ({ y: mix(-180, MIDDLE.y, springing(during(time, 0, 0.3))), scale: 1.1, turn: 5 * swing(time, 1.5) })),
      ),
      ...twinkles('spark', 14, 190),
    ],
  },
  ring: {
    thing: 'ring',
    seconds: 2,
    pictures: { ring: drawn('ring', 210), rays: rays('#BFE9FF'), spark: spark('#E8FAFF'), gem: drawn('gem-stone', 54) },
    sprites: [
      behind('rays', 2.6, -0.2),
      one(
        'ring',
        present(1.1, (time) => ({ stretch: Math.cos(slowing(during(time, 0, 0.6)) * 4 * Math.PI) })),
      ),
      ...burst(['gem', 'spark'], 12, { ...MIDDLE, from: 0.5, lasts: 0.45 }),
      ...twinkles('spark', 8),
    ],
  },
  car: {
    thing: 'racing-car',
    seconds: 2.4,
    pictures: { car: drawn('racing-car', 260), streak, puff },
    sprites: [
      ...streaks(ROAD - 90, 170),
      ...many(9, (at) =>
        one('puff', (time) => {
          const start = at < 5 ? 0.14 + at * 0.03 : 0.66 + (at - 5) * 0.035
          const part = during(time, start, start + 0.3)
          if (!part || part === 1) return undefined
          return {
            x: MIDDLE.x + 100 + 90 * part + (at % 3) * 18,
            y: ROAD + 70 - 50 * part,
            scale: 0.4 + part * 0.9,
            alpha: 0.8 * (1 - part),
          }
        }),
      ),
      one('car', across(1.25, ROAD)),
    ],
  },
  unicorn: {
    thing: 'unicorn',
    seconds: 2.4,
    pictures: { unicorn: drawn('unicorn', 200), rainbow: drawn('rainbow', 220), puff, spark: spark('#FFD6F5') },
    sprites: [
      one('rainbow', (time) => ({ ...MIDDLE, scale: 2 * slowing(during(time, 0, 0.3)), alpha: softly(time, 0.15) })),
      ...[-170, 170].map((aside) =>
        one('puff', (time) => ({
          x: MIDDLE.x + aside,
          y: MIDDLE.y + 130,
          scale: 1.5 * springing(during(time, 0.1, 0.3)),
          alpha: softly(time, 0.15),
        })),
      ),
      one(
        'unicorn',
        across(1.1, 0, (time) => ({ y: MIDDLE.y + 40 - 60 * Math.abs(swing(time, 2.5)), turn: 8 * swing(time, 5) })),
      ),
      ...twinkles('spark', 12, 200),
    ],
  },
  fireworks: {
    thing: 'fireworks',
    seconds: 2.6,
    pictures: {
      red: spark('#FF5C7A', 72),
      gold: spark('#FFD34D', 72),
      blue: spark('#6CC8FF', 72),
      green: spark('#7BE6A4', 72),
      glow: glow('#FFFFFF'),
    },
    sprites: [
      { x: 140, y: 250, from: 0.18, names: ['red', 'gold'] },
      { x: 320, y: 190, from: 0.32, names: ['blue', 'green'] },
      { x: 225, y: 330, from: 0.48, names: ['gold', 'red', 'blue'] },
    ].flatMap(({ x, y, from, names }) => [
      one(names[0]!, (time) => {
        // The shell climbs for 0.18 and arrives at `from`, the moment the flash and the burst
        // begin at the same point. The first firework has 0.18 and so starts at 0; a smaller
        // `from` would show the climb from partway.
        const part = during(time, from - 0.18, from)
        return part && part < 1 ? { x, y: mix(HEIGHT, y, slowing(part)), scale: 0.7, turn: 400 * part } : undefined
      }),
      one('glow', (time) => {
        // The flash lasts 0.16 and grows from scale 0.6 to 3 as it fades.
        const part = during(time, from, from + 0.16)
        return part && part < 1 ? { x, y, scale: 0.6 + 2.4 * part, alpha: 1 - part } : undefined
      }),
      ...burst(names, 14, { x, y, from, far: 210, lasts: 0.5 }),
    ]),
  },
  plane: {
    thing: 'airplane',
    seconds: 2.4,
    pictures: { plane: drawn('airplane', 230, -135), puff, streak },
    sprites: [
      ...many(8, (_, next) => {
        // Clouds start before 0.5 and take 0.5 to cross, so each completes its way. They move left
        // to right while the plane flies right to left, which adds to its apparent speed.
        const [y, start, scale] = [120 + next() * 500, next() * 0.5, 0.8 + next() * 1.2]
        return one('puff', (time) => {
          const part = during(time, start, start + 0.5)
          return part && part < 1 ? { x: mix(-100, WIDTH + 100, part), y, scale, alpha: 0.85 } : undefined
        })
      }),
      ...streaks(MIDDLE.y - 60, 120),
      one(
        'plane',
        across(1.2, MIDDLE.y, (time) => ({ y: MIDDLE.y + 26 * swing(time, 1.2) })),
      ),
    ],
  },
  rocket: {
    thing: 'rocket',
    seconds: 2.6,
    pictures: { rocket: drawn('rocket', 220, -45), fire: drawn('fire', 90, 180), puff, star: drawn('star', 50) },
    sprites: [
      ...drift(['star'], 12, true, 0.9),
      ...[
        { name: 'fire', below: 150, size: 1.1 },
        { name: 'rocket', below: 0, size: 1.2 },
      ].map(({ name, below, size }) =>
        one(name, (time) => {
          const isLit = time > 0.2
          if (name === 'fire' && !isLit) return undefined
          // Flame and rocket compute the same shift from the same time, so they shake as one.
          const shaking = isLit && time < 0.5 ? 5 * swing(time, 22) : 0
          // Both climb by 1050: the rocket from 576 to -474 and the flame from 726 to -324, so the
          // two are above the stage by 0.94.
          return {
            x: MIDDLE.x + shaking,
            y: START + below - (HEIGHT + 250) * speeding(during(time, 0.42, 0.94)),
            scale: size * springing(during(time, 0, 0.16)) * (name === 'fire' ? 1 + 0.15 * swing(time, 13) : 1),
          }
        }),
      ),
      ...many(14, (at, next) => {
        // Smoke starts at 0.22 at the earliest, just after the flame appears. Odd and even puffs
        // go to opposite sides, 20 to 190 away.
        const [aside, start] = [(at % 2 ? 1 : -1) * (20 + next() * 170), 0.22 + next() * 0.3]
        return one('puff', (time) => {
          const part = during(time, start, start + 0.4)
          if (!part || part === 1) return undefined
          return {
            x: MIDDLE.x + aside * slowing(part),
            y: START + 200 - 30 * part,
            scale: 0.5 + 1.5 * part,
            alpha: 0.9 * (1 - speeding(part)),
          }
        })
      }),
    ],
  },
  castle: {
    thing: 'castle',
    seconds: 3,
    pictures: {
      castle: drawn('castle', 250),
      puff,
      red: spark('#FF7A9C'),
      gold: spark('#FFD95A'),
      blue: spark('#8AD4FF'),
      rays: rays('#FFE9A8'),
    },
    sprites: [
      behind('rays', 3, 0.15),
      ...burst(['red', 'gold'], 12, { x: 110, y: 200, from: 0.36, far: 130, lasts: 0.35 }),
      ...burst(['blue', 'gold'], 12, { x: 345, y: 160, from: 0.5, far: 130, lasts: 0.35 }),
      one(
        'castle',
        present(1.35, (time) => ({
          y: mix(MIDDLE.y + 260, MIDDLE.y, springing(during(time, 0, 0.32))),
          scale: mix(0.6, 1.35, slowing(during(time, 0, 0.32))),
          alpha: softly(time, 0.1),
        })),
      ),
      ...[-150, -70, 10, 90, 160].map((aside, at) =>
        one('puff', (time) => ({
          x: MIDDLE.x + aside * (0.6 + 0.4 * slowing(during(time, 0, 0.4))) + 8 * swing(time + at * 0.3),
          y: MIDDLE.y + 165 + (at % 2) * 14,
          scale: 1.5,
          alpha: softly(time, 0.1),
        })),
      ),
    ],
  },
  planet: {
    thing: 'ringed-planet',
    seconds: 2.6,
    pictures: { planet: drawn('ringed-planet', 240), star: drawn('glowing-star', 60), spark: spark('#D9CCFF'), glow: glow('#8E7BFF') },
    sprites: [
      behind('glow', 3.6),
      one(
        'planet',
        present(1.2, (time) => ({ turn: -14 + 28 * time })),
      ),
      ...many(5, (at) =>
        one('star', (time) => {
          // The five stars stay a fifth of a circle apart and travel 0.8 of an orbit, quickly at
          // first. The radii of 200 and 70 flatten the circle so that it seems tilted.
          const angle = (at / 5 + slowing(time) * 0.8) * 2 * Math.PI
          // A number from -1 at the far side to 1 at the near side, not a flag. It sets both
          // height and scale, so a star has scale 0.45 at the top of its orbit and 1.15 at the
          // bottom.
          const isNear = Math.sin(angle)
          return {
            x: MIDDLE.x + 200 * Math.cos(angle),
            y: MIDDLE.y + 70 * isNear,
            scale: 0.8 + 0.35 * isNear,
            turn: 200 * time,
            alpha: softly(time),
          }
        }),
      ),
      ...twinkles('spark', 12, 220),
    ],
  },
}

/**
 * A gift's still picture and its animation differ only in the ending, so one name finds both.
 */
const pathOf = (name: string, ending: string) => `static/demo/gifts/${name}.${ending}`

export const giftDrawings: Drawings = Object.fromEntries(
  Object.entries(gifts).map(([name, { thing }]) => [pathOf(name, 'png'), drawn(thing, 160)]),
)

/** The animation files by path, each created only on demand. */
export const giftAnimations = Object.fromEntries(
  Object.entries(gifts).map(([name, { pictures, ...movie }]) => [
    pathOf(name, 'svga'),
    (render: (drawing: Picture) => Buffer) =>
      writeSvga({
        ...movie,
        width: WIDTH,
        height: HEIGHT,
        rate: RATE,
        pictures: Object.fromEntries(Object.entries(pictures).map(([key, drawing]) => [key, render(drawing)])),
      }),
  ]),
)
