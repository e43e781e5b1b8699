import { demoLayouts, housePictures, isVilla, planOf } from '../../platform/domains/housing/records/pictures'
import { emoji, seededRandom, picture, text, type Picture, type Drawings } from './draw'

// Draws the homes and premises of the local platform in a simple style, with a different look for each listing.

const [WIDTH, HEIGHT] = [600, 450]
/** Where the wall meets the floor. */
const FLOOR = 318

const pick = <Value>(values: readonly Value[], index: number) => values[index % values.length]!

const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"/>`
/** Darkens what lies below. */
const shade = (x: number, y: number, width: number, height: number, depth = 0.1, radius = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" opacity="${depth}"/>`
const times = (count: number, draw: (at: number) => string) => Array.from({ length: count }, (_, at) => draw(at)).join('')
const scene = (...parts: string[]) => picture(WIDTH, HEIGHT, parts.join(''))

const walls = ['#F1E8DC', '#E4EBEE', '#E9EDE1', '#F3E4DD', '#E9E5F0', '#EFEDE8', '#DDE7E4', '#F5EFD9']
const woods = ['#C9A37A', '#B98D63', '#D8BC97', '#A07B59', '#CDB79B']
const cloths = ['#6F8FA8', '#C9785C', '#7D9A7E', '#D9B26A', '#8C7BA6', '#59656F', '#B98A94', '#E1D6C5', '#3F6B74']

/** Floorboards that run towards the viewer. */
function floor(colour: string, isTiled = false): string {
  const boards = times(
    13,
    (at) => `<path d="M${at * 50} ${FLOOR}L${300 + (at * 50 - 300) * 1.9} ${HEIGHT}" stroke="#000" stroke-width="2" opacity=".08"/>`,
  )
  const rows = isTiled ? [342, 376, 420] : []
  return (
    box(0, FLOOR, WIDTH, HEIGHT - FLOOR, colour) +
    boards +
    rows.map((y) => `<path d="M0 ${y}h600" stroke="#000" stroke-width="2" opacity=".08"/>`).join('') +
    box(0, FLOOR - 10, WIDTH, 10, '#FFFFFF') +
    shade(0, FLOOR, WIDTH, 4, 0.12)
  )
}

const skies = ['#BFE2F7', '#D3EBF5', '#FBDFC2', '#C9D9F2']

/** The view from a window: a town or trees. */
function view(x: number, y: number, width: number, height: number, index: number): string {
  const next = seededRandom(index + 3)
  const towers = times(7, (at) => {
    const tall = height * (0.2 + next() * 0.45)
    return box(x + (at * width) / 7, y + height - tall, width / 7 - 3, tall, pick(['#9DB4C8', '#B5C6D5', '#8AA4BA'], at))
  })
  const trees = times(
    6,
    (at) =>
      `<circle cx="${x + ((at + 0.5) * width) / 6}" cy="${y + height}" r="${height * (0.22 + next() * 0.14)}" fill="${pick(['#86B97A', '#74A968', '#9AC98C'], at)}"/>`,
  )
  const clip = `v${x}-${y}-${index}`
  return `<clipPath id="${clip}"><rect x="${x}" y="${y}" width="${width}" height="${height}"/></clipPath><g clip-path="url(#${clip})">${box(x, y, width, height, pick(skies, index))}${index % 3 ? towers : ''}${index % 3 === 1 ? '' : trees}</g>`
}

function casement(x: number, y: number, width: number, height: number, index: number, curtain = ''): string {
  const panes = Math.max(2, Math.round(width / 90))
  const bars = times(panes - 1, (at) => box(x + ((at + 1) * width) / panes - 3, y, 6, height, '#FFFFFF'))
  const folds = (left: number) =>
    box(left, y - 16, 42, height + 34, curtain) + times(3, (at) => shade(left + 8 + at * 12, y - 16, 4, height + 34, 0.1))
  return (
    box(x - 8, y - 8, width + 16, height + 16, '#FFFFFF') +
    view(x, y, width, height, index) +
    bars +
    (curtain && box(x - 46, y - 22, width + 92, 8, '#8B7B6B', 4) + folds(x - 40) + folds(x + width - 2))
  )
}

const art = (x: number, y: number, index: number, width = 74, height = 92) =>
  box(x, y, width, height, '#5B5148') +
  box(x + 5, y + 5, width - 10, height - 10, '#FBF8F2') +
  `<circle cx="${x + width * 0.62}" cy="${y + height * 0.36}" r="${width * 0.14}" fill="${pick(cloths, index)}"/>` +
  `<path d="M${x + 12} ${y + height - 14}l${width * 0.26} -${height * 0.34} ${width * 0.2} ${height * 0.18} ${width * 0.16} -${height * 0.1} ${width * 0.06} ${height * 0.26}z" fill="${pick(cloths, index + 4)}"/>`

const plant = (x: number, foot: number, size: number) => emoji('potted-plant', x, foot - size, size)

const standingLamp = (x: number, foot: number) =>
  box(x - 2, foot - 178, 5, 176, '#4A4A4D') +
  box(x - 20, foot - 5, 40, 6, '#4A4A4D', 3) +
  `<path d="M${x - 20} ${foot - 216}h40l12 44h-64z" fill="#FFF1C9"/>`

const pendant = (x: number, drop: number, colour: string) =>
  box(x - 1, 0, 3, drop, '#55524E') +
  `<path d="M${x - 34} ${drop + 30}q4-34 34-34t34 34z" fill="${colour}"/>` +
  box(x - 12, drop + 30, 24, 6, '#FFF1C9', 3)

function sofa(x: number, foot: number, width: number, colour: string, index: number): string {
  const seats = width > 200 ? 3 : width > 130 ? 2 : 1
  const seat = (width - 44) / seats
  return (
    shade(x - 4, foot - 6, width + 8, 14, 0.16, 7) +
    box(x + 14, foot - 12, 8, 14, '#5D4A3A') +
    box(x + width - 22, foot - 12, 8, 14, '#5D4A3A') +
    box(x + 10, foot - 112, width - 20, 80, colour, 16) +
    times(
      seats,
      (at) =>
        box(x + 22 + at * seat + 2, foot - 62, seat - 4, 34, colour, 8) + shade(x + 22 + at * seat + 2, foot - 62, seat - 4, 34, 0.07, 8),
    ) +
    box(x, foot - 82, 26, 74, colour, 12) +
    box(x + width - 26, foot - 82, 26, 74, colour, 12) +
    shade(x, foot - 82, 26, 74, 0.12, 12) +
    shade(x + width - 26, foot - 82, 26, 74, 0.12, 12) +
    box(x + 20, foot - 32, width - 40, 20, colour) +
    shade(x + 20, foot - 32, width - 40, 20, 0.15) +
    box(x + 34, foot - 94, 38, 38, pick(cloths, index + 2), 7) +
    (seats > 1 ? box(x + width - 76, foot - 92, 38, 36, pick(cloths, index + 5), 7) : '')
  )
}

const rug = (y: number, width: number, colour: string) =>
  `<ellipse cx="300" cy="${y}" rx="${width / 2}" ry="${width / 11}" fill="${colour}"/><ellipse cx="300" cy="${y}" rx="${width / 2 - 16}" ry="${width / 11 - 6}" fill="none" stroke="#fff" stroke-width="4" opacity=".5"/>`

const lowTable = (x: number, foot: number, width: number, wood: string) =>
  box(x + 12, foot - 34, 6, 34, '#4E4036') +
  box(x + width - 18, foot - 34, 6, 34, '#4E4036') +
  box(x, foot - 42, width, 12, wood, 6) +
  shade(x, foot - 33, width, 3, 0.2)

const onTable = (x: number, y: number, index: number) =>
  emoji(pick(['teapot', 'bouquet', 'books', 'hot-beverage', 'tangerine', 'potted-plant'], index), x, y - 34, 36)

function mediaWall(x: number, wood: string, index: number): string {
  return (
    box(x, FLOOR - 40, 290, 44, wood, 4) +
    times(3, (at) => shade(x + 6 + at * 95, FLOOR - 34, 88, 30, 0.08, 3)) +
    box(x + 50, 140, 190, 112, '#26282C', 6) +
    box(x + 56, 146, 178, 100, '#3B4A57') +
    `<path d="M${x + 56} 246l60-52 34 24 30-34 54 62z" fill="#4F6A78"/>` +
    box(x + 132, 252, 26, 26, '#26282C') +
    onTable(x + 8, FLOOR - 38, index) +
    plant(x + 246, FLOOR - 38, 44)
  )
}

function shelves(x: number, wood: string, index: number): string {
  const next = seededRandom(index + 21)
  const books = (row: number) =>
    times(9, (at) => {
      const tall = 26 + Math.round(next() * 16)
      return next() > 0.2 ? box(x + 8 + at * 12, 128 + row * 50 + 42 - tall, 10, tall, pick(cloths, at + row + index), 1) : ''
    })
  return box(x, 120, 124, FLOOR - 120, wood, 4) + times(4, (row) => box(x + 6, 126 + row * 50, 112, 44, '#F7F2EA') + books(row))
}

const dining = (x: number, foot: number, wood: string, colour: string) => {
  const chair = (left: number) =>
    box(left, foot - 96, 34, 50, colour, 8) +
    box(left + 2, foot - 50, 30, 8, wood) +
    box(left + 3, foot - 44, 4, 44, wood) +
    box(left + 27, foot - 44, 4, 44, wood)
  return (
    [x + 16, x + 76, x + 136].map(chair).join('') +
    box(x, foot - 62, 186, 11, wood, 5) +
    shade(x, foot - 53, 186, 3, 0.2) +
    box(x + 14, foot - 52, 7, 54, wood) +
    box(x + 165, foot - 52, 7, 54, wood) +
    emoji('green-salad', x + 40, foot - 92, 32) +
    emoji('bouquet', x + 100, foot - 102, 40)
  )
}

function living(index: number): Picture {
  const [wall, wood, colour] = [
    pick(walls, index * 3 + 1),
    pick(woods, index + Math.floor(index / 5)),
    pick(cloths, index * 2 + Math.floor(index / 9)),
  ]
  const curtain = pick(['#F7F1E6', '#C8D5D9', '#E3C9B6', '#D2DAC8'], index + 1)
  const mat = pick(['#E8DCCB', '#C9D3D8', '#D9C7B0', '#E6E1EC'], index)
  const begin = box(0, 0, WIDTH, HEIGHT, wall) + shade(0, 0, WIDTH, 16, 0.07) + floor(wood)
  const kinds = [
    // A sofa below pictures, the window beside it.
    () =>
      casement(58, 84, 150, 170, index, curtain) +
      art(316, 92, index) +
      art(402, 92, index + 3) +
      rug(394, 460, mat) +
      sofa(256, 356, 270, colour, index) +
      lowTable(230, 418, 150, pick(woods, index + 2)) +
      onTable(280, 380, index) +
      plant(30, 372, 96),
    // A wide window behind the sofa.
    () =>
      casement(96, 70, 408, 178, index + 1, curtain) +
      pendant(300, 40, pick(cloths, index + 3)) +
      rug(396, 500, mat) +
      sofa(150, 358, 300, colour, index) +
      standingLamp(498, 362) +
      lowTable(216, 424, 170, pick(woods, index + 3)) +
      onTable(290, 384, index + 1) +
      plant(44, 368, 84),
    // The television, with an armchair.
    () =>
      casement(420, 78, 120, 190, index, curtain) +
      mediaWall(66, pick(woods, index + 2), index) +
      rug(398, 440, mat) +
      sofa(424, 400, 124, colour, index) +
      lowTable(190, 424, 150, pick(woods, index + 4)) +
      onTable(240, 386, index + 2),
    // Shelves and a dining table.
    () =>
      casement(206, 76, 150, 170, index + 2, curtain) +
      shelves(34, pick(woods, index + 1), index) +
      pendant(470, 70, pick(cloths, index + 1)) +
      sofa(176, 358, 190, colour, index) +
      dining(386, 398, pick(woods, index + 2), pick(cloths, index + 6)) +
      plant(20, 408, 72),
    // A glass door to the balcony.
    () =>
      casement(330, 52, 210, 250, index + 1, curtain) +
      art(70, 96, index + 2, 110, 84) +
      art(200, 96, index + 5, 58, 84) +
      rug(396, 430, mat) +
      sofa(36, 360, 246, colour, index) +
      lowTable(226, 420, 160, pick(woods, index + 1)) +
      onTable(280, 382, index + 3) +
      plant(520, 362, 76),
  ]
  return scene(begin, pick(kinds, index)())
}

function bedroom(index: number): Picture {
  const [wall, wood, colour] = [pick(walls, index * 3), pick(woods, index + 1), pick(cloths, index)]
  const left = [150, 190, 96][index % 3]!
  const night = (x: number) =>
    box(x, 276, 54, 60, pick(woods, index + 3), 4) +
    shade(x + 6, 284, 42, 20, 0.1, 2) +
    box(x + 24, 244, 6, 32, '#5D5A55') +
    `<path d="M${x + 10} 248l7-26h20l7 26z" fill="#FFF1C9"/>`
  const bed =
    box(left, 206, 264, 120, pick(woods, index + 3), 14) +
    box(left + 8, 214, 248, 90, colour, 10) +
    shade(left + 8, 214, 248, 90, 0.18, 10) +
    box(left - 6, 292, 276, 84, '#FFFFFF', 12) +
    box(left + 18, 268, 104, 42, '#FBFAF7', 14) +
    box(left + 142, 268, 104, 42, '#FBFAF7', 14) +
    shade(left + 18, 300, 104, 10, 0.06, 5) +
    shade(left + 142, 300, 104, 10, 0.06, 5) +
    `<path d="M${left - 10} 326h284l14 76q0 12-12 12H${left - 12}q-12 0-12-12z" fill="${colour}"/>` +
    `<path d="M${left - 10} 326h284l3 18H${left - 13}z" fill="#fff" opacity=".55"/>` +
    times(4, (at) => `<path d="M${left + 30 + at * 62} 350l${(at - 1.5) * 8} 60" stroke="#000" stroke-width="3" opacity=".07"/>`)
  const wardrobe =
    box(470, 96, 130, 228, pick(woods, index + 2), 4) +
    shade(534, 100, 3, 220, 0.25) +
    box(524, 200, 4, 34, '#FFFFFF') +
    box(544, 200, 4, 34, '#FFFFFF')
  const hasWindow = casement(index % 3 === 2 ? 400 : 36, 70, 96, 150, index, pick(['#F7F1E6', '#D2DAC8', '#E3C9B6'], index))
  return scene(
    box(0, 0, WIDTH, HEIGHT, wall) + shade(0, 0, WIDTH, 16, 0.07) + floor(wood),
    hasWindow,
    index % 3 === 2 ? '' : wardrobe,
    art(left + 96, 96, index + 1, 78, 82),
    night(left - 64),
    index % 3 === 1 ? '' : night(left + 276),
    `<ellipse cx="${left + 132}" cy="414" rx="206" ry="22" opacity=".12"/>`,
    bed,
  )
}

function kitchen(index: number): Picture {
  const fronts = pick(['#F6F4EF', '#7D9A8C', '#E6D8C3', '#5C7386', '#FFFFFF', '#C9866B'], index)
  const top = pick(['#4A4D52', '#E9E6E0', '#B98D63'], index)
  const doors = (y: number, height: number, x: number, count: number, step = 84) =>
    times(
      count,
      (at) =>
        box(x + at * step, y, step - 4, height, fronts, 4) + shade(x + at * step + 30, y + (height > 80 ? 12 : height - 14), 20, 4, 0.4, 2),
    )
  const tiles =
    times(6, (row) => `<path d="M0 ${176 + row * 16}h600" stroke="#000" opacity=".07" stroke-width="2"/>`) +
    times(20, (at) => `<path d="M${at * 32} 160v96" stroke="#000" opacity=".07" stroke-width="2"/>`)
  return scene(
    box(0, 0, WIDTH, HEIGHT, pick(walls, index + 2)) +
      box(0, 160, WIDTH, 98, '#FBFAF7') +
      tiles +
      floor(pick(['#D9D5CD', '#C4BBAE', '#CBB08D'], index), true),
    doors(44, 112, 18, 2),
    casement(208, 62, 130, 110, index),
    `<path d="M372 44h84v70l22 32H350l22-32z" fill="#C9CDD2"/>` + shade(350, 138, 128, 8, 0.18),
    box(8, 250, 490, 14, top, 3),
    doors(264, 92, 12, 5, 97) + box(380, 284, 76, 62, '#2F3338', 5) + box(388, 300, 60, 36, '#545B63', 3),
    box(10, 356, 484, 10, '#5D5A55'),
    box(372, 244, 88, 7, '#2B2D31', 2) + emoji('cooking', 384, 210, 42),
    box(226, 246, 92, 10, '#B9BEC4', 4) + `<path d="M268 248v-28q0-14 14-14t14 14" fill="none" stroke="#9AA0A6" stroke-width="6"/>`,
    emoji(pick(['pot-of-food', 'teapot', 'red-apple'], index), 50, 208, 44) + emoji('leafy-green', 128, 216, 36),
    box(506, 90, 86, 272, pick(['#DDE1E5', '#F4F4F2', '#8E99A3'], index), 8) +
      shade(506, 196, 86, 4, 0.25) +
      shade(516, 130, 5, 50, 0.4, 2) +
      shade(516, 212, 5, 60, 0.4, 2),
  )
}

function bath(index: number): Picture {
  const tone = pick(['#DCE8E8', '#EDE6DC', '#E4E4EC', '#D8E4DA', '#F0E2DC', '#DFE6EE'], index)
  const grid =
    times(11, (at) => `<path d="M${at * 60} 0v${FLOOR}" stroke="#fff" stroke-width="3"/>`) +
    times(6, (at) => `<path d="M0 ${at * 56}h600" stroke="#fff" stroke-width="3"/>`)
  return scene(
    box(0, 0, WIDTH, HEIGHT, tone) + grid + floor(pick(['#A9B3B5', '#BCAE9C', '#9FA5B0'], index), true),
    box(40, 226, 190, 14, '#FFFFFF', 4) + box(48, 240, 174, 74, pick(woods, index), 4) + shade(132, 244, 3, 66, 0.3),
    `<path d="M84 210h102q-4 26-24 28h-54q-20-2-24-28z" fill="#fff"/><path d="M134 212v-26q0-10 12-10h10" fill="none" stroke="#8E979D" stroke-width="7"/>`,
    index % 2
      ? `<circle cx="134" cy="108" r="62" fill="#fff"/><circle cx="134" cy="108" r="55" fill="#CBE2EA"/>`
      : box(66, 44, 138, 122, '#FFFFFF', 8) + box(73, 51, 124, 108, '#CBE2EA', 4),
    emoji('lotion-bottle', 192, 192, 36) + emoji('toothbrush', 50, 196, 32),
    box(278, 216, 74, 68, '#FFFFFF', 10) +
      `<path d="M266 280h98q0 52-34 60v24h-32v-24q-32-8-32-60z" fill="#fff"/><path d="M266 280h98v12h-98z" opacity=".12"/>`,
    box(410, 40, 190, 330, '#FFFFFF') + box(416, 46, 184, 318, '#D7ECF3') + box(416, 340, 184, 24, '#FFFFFF'),
    `<path d="M552 300V92q0-16-16-16h-24" fill="none" stroke="#8E979D" stroke-width="7"/>` +
      box(484, 76, 56, 10, '#8E979D', 5) +
      times(5, (at) => `<path d="M${492 + at * 10} 92v60" stroke="#fff" stroke-width="3" stroke-dasharray="10 8"/>`),
    `<path d="M430 60l60 0-40 270h-20z" fill="#fff" opacity=".35"/>`,
    emoji('potted-plant', 370, 300, 60),
  )
}

/** An unfinished home: bare walls, pipes and a bulb. */
function shell(index: number): Picture {
  const wall = pick(['#C9C6C0', '#BFC1C2', '#CCC8BE', '#C4C2BD'], index)
  const patches = times(9, (at) => shade(30 + at * 66, 40 + ((at * 97 + index * 40) % 210), 44, 22, 0.035, 10))
  const doorway = (x: number) => box(x, 110, 96, FLOOR - 110, '#8F8C86') + shade(x, 110, 96, 8, 0.25)
  const pipes = (x: number) =>
    [0, 22, 44].map((step) => box(x + step, 120, 9, FLOOR - 120, pick(['#E8E6E1', '#D9463B', '#3F7FB5'], step / 22), 4)).join('')
  const kinds = [
    () => casement(90, 70, 260, 200, index) + doorway(440),
    () => casement(330, 84, 170, 150, index + 1) + doorway(90),
    () => casement(240, 74, 120, 110, index + 2) + pipes(440) + box(60, 250, 130, 8, '#8F8C86'),
    () => pipes(120) + doorway(360) + `<circle cx="240" cy="402" r="15" fill="#77746E"/>`,
  ]
  return scene(
    box(0, 0, WIDTH, HEIGHT, wall) + patches + box(0, FLOOR, WIDTH, HEIGHT - FLOOR, '#A5A29B') + shade(0, FLOOR, WIDTH, 5, 0.2),
    times(
      6,
      (at) => `<path d="M${at * 120} ${FLOOR}L${300 + (at * 120 - 300) * 1.9} ${HEIGHT}" stroke="#000" stroke-width="2" opacity=".06"/>`,
    ),
    pick(kinds, index)(),
    box(298, 0, 3, 46, '#55524E') + '<circle cx="300" cy="56" r="12" fill="#FFF1C9"/>',
  )
}

function tower(x: number, foot: number, width: number, floors: number, colour: string, index: number): string {
  const [step, columns] = [24, Math.floor(width / 30)]
  const height = floors * step + 18
  const y = foot - height
  const gap = (width - columns * 20) / (columns + 1)
  const panes = times(floors, (row) =>
    times(
      columns,
      (at) =>
        box(x + gap + at * (20 + gap), y + 16 + row * step, 20, 13, (row * 5 + at * 3 + index) % 7 ? '#A9C9DB' : '#FFE7A8') +
        (at % 2 ? '' : shade(x + gap + at * (20 + gap) - 2, y + 29 + row * step, 24, 4, 0.2)),
    ),
  )
  return box(x, y, width, height, colour) + shade(x + width - 16, y, 16, height, 0.12) + box(x - 4, y - 6, width + 8, 8, '#FFFFFF') + panes
}

const tree = (x: number, foot: number, size: number, index: number) =>
  emoji(index % 2 ? 'deciduous-tree' : 'evergreen-tree', x, foot - size, size)

function facade(index: number): Picture {
  const stones = ['#E9D9C3', '#D9DEE2', '#E3C8B4', '#CFD9D2', '#F0E8DA', '#C9BFB2', '#DDD3E2']
  const sky = pick(['#BFE2F7', '#D9EEF8', '#FCE0C3', '#CFDDF3', '#C6E9E4'], index)
  const clouds = `<g fill="#fff" opacity=".8"><ellipse cx="${90 + index * 20}" cy="60" rx="46" ry="14"/><ellipse cx="${120 + index * 20}" cy="50" rx="30" ry="14"/></g>`
  const lawn = box(0, 372, WIDTH, 78, pick(['#8FC17F', '#7FB574'], index)) + `<path d="M250 450l30-78h40l30 78z" fill="#E2D9CB"/>`
  const villa = () => {
    const colour = pick(stones, index)
    const roof = pick(['#8C5A48', '#5D6470', '#A3674C'], index)
    return (
      `<path d="M96 206l130-84 130 84z" fill="${roof}"/><path d="M300 232l110-66 112 66z" fill="${roof}"/>` +
      box(116, 204, 220, 170, colour) +
      box(320, 230, 184, 144, colour) +
      shade(320, 230, 14, 144, 0.12) +
      [140, 216].map((x) => box(x, 226, 52, 46, '#FFFFFF') + box(x + 5, 231, 42, 36, '#A9C9DB')).join('') +
      box(142, 300, 50, 74, '#6B4A36', 3) +
      box(216, 300, 90, 52, '#FFFFFF') +
      box(221, 305, 80, 42, '#A9C9DB') +
      box(356, 276, 122, 98, '#F4F1EA') +
      times(5, (at) => shade(356, 290 + at * 18, 122, 2, 0.2)) +
      tree(16, 388, 110, 1) +
      tree(516, 392, 100, index)
    )
  }
  const towers = () => {
    const floors = 7 + (index % 5)
    return (
      tower(30, 372, 120, floors - 2, pick(stones, index + 2), index) +
      tower(452, 372, 122, floors - 3, pick(stones, index + 4), index + 2) +
      tower(178, 372, 244, floors + 2 > 13 ? 13 : floors + 2, pick(stones, index), index + 1) +
      box(270, 330, 60, 44, '#4F5A63') +
      box(262, 322, 76, 10, '#FFFFFF') +
      tree(116, 396, 84, index) +
      tree(410, 398, 80, index + 1) +
      tree(0, 400, 78, 1) +
      tree(530, 400, 72, 0)
    )
  }
  return scene(box(0, 0, WIDTH, HEIGHT, sky), clouds, lawn, isVilla(index) ? villa() : towers())
}

type Trade = [sign: string, goods: string, colour: string]

/** In the same order as the names of the demo shops. */
const trades: Trade[] = [
  ['奶茶', 'bubble-tea shaved-ice bubble-tea', '#E58FA0'],
  ['餐饮', 'steaming-bowl dumpling cooked-rice', '#C8503C'],
  ['水果', 'red-apple grapes watermelon', '#6FA85A'],
  ['便利店', 'bread canned-food cup-with-straw', '#3F7FB5'],
  ['花店', 'bouquet tulip sunflower', '#8C7BA6'],
  ['服装', 'dress t-shirt jeans', '#4F5A63'],
  ['烘焙', 'croissant birthday-cake baguette-bread', '#B5713C'],
  ['理发', 'scissors person-getting-haircut lotion-bottle', '#3F8C86'],
]

export function shopFront([sign, goods, colour]: Trade, index: number): Picture {
  const isLater = index >= trades.length
  const brick = pick(['#D9C7B0', '#C9CED3', '#B98873', '#E6DFD3'], index + (isLater ? 2 : 0))
  const stripes = times(12, (at) => `<path d="M${36 + at * 44} 150h44l${at < 6 ? -4 : 4} 44h-44z" fill="${at % 2 ? '#FFFFFF' : colour}"/>`)
  const doorX = isLater ? 60 : 420
  const glassX = isLater ? 190 : 60
  return scene(
    box(0, 0, WIDTH, HEIGHT, brick) + times(9, (row) => `<path d="M0 ${row * 18}h600" stroke="#000" stroke-width="2" opacity=".06"/>`),
    times(4, (at) => box(70 + at * 130, -30, 74, 62, '#FFFFFF') + box(76 + at * 130, -24, 62, 50, '#A9C9DB')),
    box(30, 60, 540, 90, colour, 6) +
      text(sign, 300, 123, Math.min(50, 440 / sign.length), '#FFFFFF', { spacing: sign.length > 3 ? 4 : 14 }),
    box(40, 150, 520, 236, '#3E3A37'),
    box(glassX, 190, 350, 176, '#FFF3D6') + shade(glassX, 318, 350, 48, 0.12),
    goods
      .split(' ')
      .map((name, at) => emoji(name, glassX + 22 + at * 110, 236, 86))
      .join(''),
    `<path d="M${glassX + 20} 190h60l-70 176h-10v-130z" fill="#fff" opacity=".35"/>`,
    box(doorX, 190, 120, 196, '#6B5646', 3) + box(doorX + 12, 202, 96, 172, '#CFE4EC') + box(doorX + 92, 274, 6, 42, '#FFFFFF', 3),
    isLater ? '' : stripes,
    box(0, 386, WIDTH, 64, '#B9B6B0') + times(8, (at) => shade(at * 78, 386, 3, 64, 0.12)) + shade(0, 386, WIDTH, 5, 0.2),
    emoji('potted-plant', isLater ? 500 : 10, 330, 76),
  )
}

/** Goods on the wall, with the counter in front of them. */
export function shopInside([sign, goods, colour]: Trade, index: number): Picture {
  const wood = pick(woods, index)
  const names = goods.split(' ').filter((name) => !name.startsWith('person'))
  const shelf = (row: number) =>
    times(6, (at) => emoji(pick(names, at + row), 72 + at * 80, 112 + row * 92, 58)) + box(50, 170 + row * 92, 500, 10, wood, 2)
  return scene(
    box(0, 0, WIDTH, HEIGHT, pick(walls, index)),
    floor(pick(['#D9D4CB', '#C9CED3'], index), true),
    box(0, 0, WIDTH, 84, colour) + text(sign, 300, 60, 42, '#FFFFFF', { spacing: 12 }),
    shelf(0) + shelf(1),
    box(90, 308, 420, 104, colour, 6) + times(8, (at) => shade(90 + at * 56, 320, 3, 92, 0.12)) + box(76, 296, 448, 16, wood, 4),
    box(420, 256, 66, 40, '#2B2F36', 4) + box(426, 261, 54, 28, '#7FB2D9'),
    plant(6, 424, 76),
  )
}

/** Tables for guests below a menu board. */
export function diner([sign, goods, colour]: Trade, index: number): Picture {
  const wood = pick(woods, index)
  const menu = goods.split(' ').map((name, at) => emoji(name, 236 + at * 46, 112, 36) + shade(238 + at * 46, 156, 32, 5, 0.3, 2))
  return scene(
    box(0, 0, WIDTH, HEIGHT, pick(walls, index)) + floor(wood),
    casement(40, 84, 140, 150, index) + casement(420, 84, 140, 150, index + 1),
    box(220, 64, 160, 114, colour, 6) +
      box(228, 102, 144, 68, '#FFFDF6', 4) +
      text(sign, 300, 92, 22, '#FFFFFF', { spacing: 4 }) +
      menu.join(''),
    [110, 300, 490].map((x) => pendant(x, 14, colour)).join(''),
    dining(40, 400, pick(woods, index + 2), pick(cloths, index)) + dining(366, 400, pick(woods, index + 2), pick(cloths, index)),
    plant(260, 404, 80),
  )
}

const desk = (x: number, foot: number, wood: string) =>
  box(x, foot - 52, 130, 9, wood, 3) +
  box(x + 8, foot - 44, 6, 44, '#8A9097') +
  box(x + 116, foot - 44, 6, 44, '#8A9097') +
  box(x + 36, foot - 100, 62, 40, '#2B2F36', 4) +
  box(x + 41, foot - 95, 52, 30, '#7FB2D9') +
  box(x + 62, foot - 60, 10, 8, '#2B2F36') +
  box(x + 44, foot - 42, 44, 30, '#4A545E', 8) +
  box(x + 64, foot - 14, 5, 14, '#4A545E')

function office(index: number): Picture {
  const wood = pick(woods, index)
  const ceiling =
    box(0, 0, WIDTH, 44, '#F4F5F6') + times(4, (at) => box(40 + at * 140, 18, 100, 9, '#FFFBE6', 3) + shade(40 + at * 140, 27, 100, 2, 0.1))
  const carpet =
    box(0, FLOOR, WIDTH, HEIGHT - FLOOR, pick(['#9AA3AB', '#A89F92', '#87949B', '#B7A78F'], index)) + shade(0, FLOOR, WIDTH, 4, 0.15)
  const glass = (height = 200) => casement(30, 66, 540, height, index + 1)
  const kinds = [
    () => glass() + [20, 168, 316, 464].map((x) => desk(x, 356, wood)).join('') + [70, 260, 440].map((x) => desk(x, 432, wood)).join(''),
    () =>
      box(0, 44, WIDTH, 274, '#B9755A') +
      times(16, (row) => `<path d="M0 ${52 + row * 17}h600" stroke="#fff" stroke-width="2" opacity=".25"/>`) +
      casement(70, 84, 150, 170, index) +
      casement(370, 84, 150, 170, index + 1) +
      pendant(295, 60, '#2F3338') +
      desk(70, 370, wood) +
      desk(230, 370, wood) +
      desk(390, 370, wood) +
      plant(530, 400, 74),
    () =>
      glass(230) +
      [130, 440].map((x) => box(x, 44, 40, 300, '#E4E2DD') + shade(x + 30, 44, 10, 300, 0.1)).join('') +
      `<path d="M60 450l150-130M300 450v-130M540 450l-150-130" stroke="#000" stroke-width="2" opacity=".1"/>`,
    () =>
      glass(140) +
      times(
        3,
        (at) => box(24 + at * 194, 220, 176, 120, pick(['#C9D6DF', '#E2D6C4'], index), 4) + box(24 + at * 194, 216, 176, 8, '#7D8790'),
      ) +
      [46, 240, 434].map((x) => desk(x, 410, wood)).join(''),
    () =>
      glass(160) +
      `<ellipse cx="300" cy="372" rx="220" ry="42" fill="${wood}"/><ellipse cx="300" cy="366" rx="220" ry="40" fill="#fff" opacity=".2"/>` +
      times(5, (at) => box(92 + at * 92, 262, 50, 64, '#4A545E', 10)) +
      emoji('laptop', 190, 330, 54) +
      emoji('laptop', 350, 330, 54) +
      times(4, (at) => box(130 + at * 96, 400, 54, 50, '#3B444D', 12)),
    () =>
      casement(330, 70, 220, 190, index, '#D8DEE2') +
      shelves(30, wood, index) +
      sofa(176, 356, 150, pick(cloths, index), index) +
      desk(370, 384, wood) +
      plant(540, 420, 60),
  ]
  return scene(box(0, 0, WIDTH, HEIGHT, pick(walls, index + 5)), ceiling, carpet, pick(kinds, index)())
}

/** A large hall with its steel frame. */
const hall = (wall: string, ground: string) =>
  box(0, 0, WIDTH, HEIGHT, wall) +
  `<path d="M0 0h600v70L300 26 0 70z" fill="#7C8790"/>` +
  times(7, (at) => box(at * 98 - 4, 40, 12, 280, '#8E99A3')) +
  times(6, (at) => box(at * 98 + 26, 86, 56, 34, '#CFE4EC')) +
  box(0, FLOOR, WIDTH, HEIGHT - FLOOR, ground) +
  shade(0, FLOOR, WIDTH, 5, 0.2) +
  `<path d="M120 450l110-130M480 450L370 320" stroke="#F2C230" stroke-width="7"/>`

function factory(index: number): Picture {
  const machine = (x: number, colour: string) =>
    box(x, 252, 118, 96, colour, 8) +
    box(x + 12, 264, 54, 36, '#CFE4EC', 4) +
    box(x + 78, 268, 26, 8, '#FFE08A') +
    box(x + 78, 284, 26, 8, '#9AD4A6') +
    shade(x, 330, 118, 18, 0.2)
  const crane =
    box(0, 136, WIDTH, 20, '#F2B430') +
    times(12, (at) => shade(at * 50, 136, 25, 20, 0.12)) +
    box(270, 150, 60, 26, '#4A545E', 4) +
    box(298, 176, 4, 60, '#4A545E') +
    `<path d="M290 236q10 20 20 0" fill="none" stroke="#4A545E" stroke-width="6"/>`
  const lines = [
    machine(40, '#6F8FA8') + machine(442, '#6F8FA8'),
    emoji('delivery-truck', 60, 236, 130) + emoji('package', 450, 280, 70),
    crane + machine(40, '#7D9A7E'),
    machine(30, '#C9785C') + machine(180, '#C9785C') + machine(450, '#C9785C') + emoji('robot', 336, 270, 76),
  ]
  return scene(
    hall(pick(['#DDE3E7', '#E6E2DA', '#D3DDE0', '#E3E6EC'], index), pick(['#9FA7AD', '#A9A399', '#8FA39B'], index)),
    pick(lines, index),
  )
}

function warehouse(index: number): Picture {
  const next = seededRandom(index + 41)
  const rack = (x: number) =>
    times(
      3,
      (row) =>
        times(4, (at) =>
          next() > 0.14
            ? box(
                x + 8 + at * 42,
                140 + row * 68,
                38,
                42,
                pick(['#C99A66', '#B98450', '#D8B083', index === 3 ? '#9CC9DE' : '#C99A66'], at + row),
                3,
              ) + shade(x + 8 + at * 42, 158 + row * 68, 38, 4, 0.15)
            : '',
        ) + box(x, 182 + row * 68, 180, 8, '#E0682E'),
    ) +
    box(x, 110, 8, 250, '#2F5F8C') +
    box(x + 172, 110, 8, 250, '#2F5F8C')
  return scene(
    hall(pick(['#E3E6EC', '#E9E5DC', '#D9E8EE', '#DCE5EA'], index), pick(['#A7ADB2', '#B3ABA0'], index)),
    rack(14) + rack(406),
    index % 2 ? emoji('package', 250, 330, 86) + emoji('package', 306, 286, 60) : emoji('delivery-truck', 226, 262, 140),
  )
}

function parking(index: number): Picture {
  const cars = ['automobile', 'sport-utility-vehicle~140', 'automobile~210', 'sport-utility-vehicle', 'automobile~60', 'pickup-truck']
  const pile = box(430, 210, 44, 100, '#F4F6F8', 6) + box(438, 220, 28, 26, '#3FB27F', 3) + emoji('high-voltage', 440, 254, 24)
  const bays = [60, 300, 540].map((x) => `<path d="M${x} 318l${(x - 300) * 0.5} 132" stroke="#fff" stroke-width="8"/>`).join('')
  return scene(
    box(0, 0, WIDTH, HEIGHT, '#DDE2E5') +
      box(0, 0, WIDTH, 60, '#B9C0C5') +
      box(0, 70, WIDTH, 12, pick(['#D9463B', '#3F7FB5'], index)) +
      times(3, (at) => box(60 + at * 200, 24, 120, 12, '#FFFBE6', 4)),
    box(0, 214, WIDTH, 36, pick(['#F2C230', '#8FC17F', '#6F9FC8'], index)) +
      box(0, FLOOR, WIDTH, HEIGHT - FLOOR, pick(['#7FA893', '#8793A0', '#9AA7A0'], index)) +
      bays,
    [24, 286, 540]
      .map((x) => box(x, 60, 38, 262, '#F4F5F6') + times(4, (at) => box(x, 240 + at * 20, 38, 10, at % 2 ? '#F2C230' : '#2B2D31')))
      .join(''),
    text(`${'ABC'[index % 3]}${108 + index * 7}`, 180, 176, 40, '#4A545E'),
    emoji(pick(cars, index), 96, 236, 170),
    index % 3 === 1 ? emoji(pick(cars, index + 2), 352, 248, 150) : index % 3 === 2 ? pile : '',
  )
}

function land(index: number): Picture {
  const soil = pick(['#C9A97E', '#A8BE83', '#BFB08F', '#B5C48A'], index)
  return scene(
    box(0, 0, WIDTH, HEIGHT, pick(skies, index)) +
      `<path d="M0 210q150-70 300-20t300-40v80H0z" fill="#9BBF9A"/>` +
      tower(400, 226, 70, 4, '#D9DEE2', index) +
      tower(480, 226, 90, 3, '#E3D6C4', index),
    box(0, 220, WIDTH, 230, soil) +
      `<path d="M0 450L210 226h50L170 450z" fill="#8E9399"/><path d="M84 450L232 226" stroke="#fff" stroke-width="4" stroke-dasharray="20 16"/>`,
    `<path d="M300 250h250l50 150H250z" fill="#fff" opacity=".22"/><path d="M300 250h250l50 150H250z" fill="none" stroke="#D9463B" stroke-width="5" stroke-dasharray="16 10"/>`,
    [
      [300, 250],
      [550, 250],
      [592, 398],
      [252, 398],
    ]
      .map(([x = 0, y = 0]) => box(x - 4, y - 30, 8, 34, '#F4F5F6') + box(x - 4, y - 22, 8, 8, '#D9463B'))
      .join(''),
    index % 2 ? emoji('building-construction', 350, 190, 130) : tree(20, 330, 110, 1) + tree(370, 320, 60, 0),
  )
}

type Cell = [name: string, weight: number]

/** A floor plan: rooms on both sides of a corridor, the living room with its balcony to the south. */
function plan([room, hall, bathrooms]: (typeof demoLayouts)[number]): Picture {
  const [LEFT, RIGHT] = [46, 554]
  const names = ['主卧', ...Array.from({ length: room - 1 }, (_, at) => `次卧${room > 2 ? at + 1 : ''}`)]
  const south = Math.max(1, Math.ceil(room / 2))
  const bedrooms = names.map((name): Cell => [name, name === '主卧' ? 1.3 : 1])
  const below: Cell[] = [...bedrooms.slice(0, 1), ...(hall ? [['客厅', 1.8] as Cell] : []), ...bedrooms.slice(1, south)]
  const baths = Array.from({ length: bathrooms }, (_, at): Cell => [bathrooms > 1 ? `卫${at + 1}` : '卫', 0.62])
  const above: Cell[] = [...bedrooms.slice(south), ...baths, ['厨房', 0.85], ...(hall > 1 ? [['餐厅', 1.1] as Cell] : [])]

  const fills: Record<string, string> = { 主: '#F6E7CF', 次: '#F6EEDD', 客: '#FBF3E2', 餐: '#FBF3E2', 厨: '#E3EEE6', 卫: '#DCEAF2' }
  const things: Record<string, string> = {
    主: 'bed',
    次: 'bed',
    客: 'couch-and-lamp',
    餐: 'fork-and-knife-with-plate',
    厨: 'cooking',
    卫: 'toilet',
  }
  const wall = (x: number, y: number, width: number, height: number) => box(x, y, width, height, '#3E4248')
  function band(cells: Cell[], top: number, height: number, doorY: number): string {
    const sum = cells.reduce((total, [, weight]) => total + weight, 0)
    let x = LEFT
    return cells
      .map(([name, weight], at) => {
        const [left, width] = [x, ((RIGHT - LEFT) * weight) / sum]
        x += width
        const middle = left + width / 2
        const size = Math.min(52, width - 26)
        // Width of the doorway. Living and dining rooms are open to the corridor.
        const door = name === '客厅' || name === '餐厅' ? width - 24 : 30
        const [hinge, way] = doorY > top ? [doorY, -1] : [doorY + 6, 1]
        // Furniture and lettering keep a little distance from the door.
        const centre = top + height / 2 + 9 * way
        const leaf =
          door > 30
            ? ''
            : `<path d="M${middle - 15} ${hinge}v${30 * way}a30 30 0 0 ${way > 0 ? 0 : 1} 30 ${-30 * way}" fill="none" stroke="#9AA0A6" stroke-width="2"/>`
        return (
          box(left, top, width, height, fills[name[0]!]!) +
          (at ? wall(left - 3, top, 6, height) : '') +
          wall(left, doorY, width, 6) +
          box(middle - door / 2, doorY, door, 6, '#FFFFFF') +
          leaf +
          emoji(things[name[0]!]!, middle - size / 2, centre - size / 2 - 12, size) +
          text(name, middle, centre + size / 2 + 10, 17, '#4A4D52')
        )
      })
      .join('')
  }
  const [top, corridor, lower, foot] = [56, 190, 222, 372]
  const sum = below.reduce((total, [, weight]) => total + weight, 0)
  // The balcony lies below the living room, which comes after the first bedroom.
  const [from, width] = [LEFT + ((RIGHT - LEFT) * 1.3) / sum + 10, ((RIGHT - LEFT) * 1.8) / sum - 20]
  const balcony =
    box(from, foot + 8, width, 34, '#EDF3EC') +
    `<path d="M${from} ${foot + 8}v34h${width}v-34" fill="none" stroke="#3E4248" stroke-width="4"/>` +
    box(from + 20, foot, width - 40, 8, '#A9C9DB') +
    text('阳台', from + width / 2, foot + 31, 15, '#4A4D52')
  const sills = [90, 250, 430].map((x) => box(x, top - 4, 70, 4, '#A9C9DB')).join('')
  return scene(
    box(0, 0, WIDTH, HEIGHT, '#FFFFFF'),
    box(LEFT, corridor, RIGHT - LEFT, lower - corridor, '#FBF3E2'),
    band(above, top, corridor - top, corridor - 3),
    band(below, lower, foot - lower, lower - 3),
    wall(LEFT - 8, top - 8, RIGHT - LEFT + 16, 8) +
      wall(LEFT - 8, foot, RIGHT - LEFT + 16, 8) +
      wall(LEFT - 8, top, 8, foot - top) +
      wall(RIGHT, top, 8, foot - top),
    box(LEFT - 8, corridor + 3, 8, 26, '#FFFFFF') + text('入户', LEFT - 24, corridor + 22, 13, '#8A9097'),
    sills,
    hall ? balcony : '',
    text(`${[`${room}室`, hall && `${hall}厅`, `${bathrooms}卫`].filter(Boolean).join('')}`, 300, 34, 20, '#222222'),
    `<path d="M566 16l8 22-8-6-8 6z" fill="#D9463B"/>`,
  )
}

const series = (paths: readonly string[], draw: (index: number) => Picture): Drawings =>
  Object.fromEntries(paths.map((path, index) => [path.slice(1), draw(index)]))

export const houseDrawings: Drawings = {
  ...series(housePictures.livings, living),
  ...series(housePictures.bedrooms, bedroom),
  ...series(housePictures.kitchens, kitchen),
  ...series(housePictures.baths, bath),
  ...series(housePictures.shells, shell),
  ...series(housePictures.facades, facade),
  ...series(housePictures.shops, (index) => shopFront(pick(trades, index), index)),
  ...series(housePictures.shopInsides, (index) => shopInside(pick(trades, index), index)),
  ...series(housePictures.offices, office),
  ...series(housePictures.plants, factory),
  ...series(housePictures.warehouses, warehouse),
  ...series(housePictures.parkings, parking),
  ...series(housePictures.lands, land),
  ...Object.fromEntries(demoLayouts.map((shape) => [planOf({ room: shape[0], living: shape[1], bath: shape[2] }).slice(1), plan(shape)])),
  'static/house/sample_layout.png': plan([4, 2, 2, 150]),
  'static/house/sample_home.png': living(3),
  'static/house/sample_building1.png': facade(4),
  'static/house/sample_building2.png': facade(8),
}
