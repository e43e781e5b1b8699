import {
  bodyPicture,
  carBodies,
  demoBrands,
  demoCars,
  demoStores,
  INSIDES,
  odometerPicture,
  serviceBookPicture,
  type CarBody,
  type DemoCar,
} from '../../platform/domains/cars/catalogue'
import { seededRandom, picture, SCREEN_WIDTH, scaleToWidth, text, type Picture, type Drawings } from './draw'

// Draws the local platform's used cars from three sides, their interiors, brand badges and showrooms. Flat colours keep the files
// small.

const WIDTH = 480
const HEIGHT = 320
const GROUND = 268

/** The outline of a car seen from its left side; x runs from the nose to the tail. */
interface Side {
  nose: [x: number, y: number]
  /** Where the bonnet meets the windscreen. */
  cowl: [x: number, y: number]
  roof: [from: number, to: number, y: number]
  /** Where the rear window ends. */
  deck: [x: number, y: number]
  tail: [x: number, y: number]
  wheels: [front: number, back: number, radius: number]
  /** x of the pillars between the doors. */
  pillars: number[]
  sill: number
}

const sides: Record<CarBody, Side> = {
  轿车: { nose: [44, 206], cowl: [154, 178], roof: [216, 306, 134], deck: [382, 176], tail: [440, 186], wheels: [116, 362, 31], pillars: [252], sill: 248 },
  SUV: { nose: [46, 188], cowl: [146, 166], roof: [202, 368, 110], deck: [416, 164], tail: [430, 172], wheels: [116, 360, 36], pillars: [246, 342], sill: 240 },
  MPV: { nose: [42, 194], cowl: [112, 162], roof: [190, 398, 102], deck: [430, 160], tail: [440, 170], wheels: [110, 366, 32], pillars: [222, 322], sill: 248 },
  跑车: { nose: [34, 216], cowl: [174, 190], roof: [238, 288, 152], deck: [398, 186], tail: [444, 192], wheels: [112, 366, 34], pillars: [288], sill: 250 },
  皮卡: { nose: [34, 186], cowl: [128, 166], roof: [176, 268, 112], deck: [290, 168], tail: [448, 170], wheels: [100, 370, 36], pillars: [216], sill: 240 },
  越野车: { nose: [52, 174], cowl: [142, 160], roof: [172, 404, 98], deck: [416, 160], tail: [420, 166], wheels: [116, 352, 40], pillars: [238, 330], sill: 232 },
  旅行车: { nose: [42, 204], cowl: [152, 178], roof: [212, 372, 132], deck: [426, 176], tail: [440, 186], wheels: [114, 362, 32], pillars: [250, 342], sill: 248 },
} // prettier-ignore

const GLASS = '#2F3E4E'
const shade = (path: string, opacity = 0.16) => `<path d="${path}" fill="#000" opacity="${opacity}"/>`

/** A wheel with one of five kinds of rims. */
function wheel(x: number, y: number, radius: number, kind: number): string {
  const spokes = [5, 10, 6, 8, 7][kind % 5]!
  const rim = radius * 0.66
  const lines = Array.from({ length: spokes }, (_, at) => {
    const turn = (at / spokes) * Math.PI * 2 + 0.3
    return `M${x} ${y}l${(Math.cos(turn) * rim).toFixed(1)} ${(Math.sin(turn) * rim).toFixed(1)}`
  }).join('')
  const metal = kind % 3 === 1 ? '#5B6068' : '#DFE3E8'
  return `<circle cx="${x}" cy="${y}" r="${radius}" fill="#22242A"/><circle cx="${x}" cy="${y}" r="${rim}" fill="#3B3F47" stroke="${metal}" stroke-width="3"/>
    <path d="${lines}" stroke="${metal}" stroke-width="${spokes > 7 ? 3 : 6}"/><circle cx="${x}" cy="${y}" r="5" fill="${metal}"/>`
}

function drawSide(body: CarBody, paint: string, kind: number): string {
  const { nose, cowl, roof, deck, tail, wheels, pillars, sill } = sides[body]
  const [from, to, top] = roof
  const [front, back, radius] = wheels
  const axle = GROUND - radius
  const isBoxy = body === '越野车'
  const isPickup = body === '皮卡'
  const hood = isBoxy ? `L${nose[0] + 6} ${cowl[1] + 4}L${cowl[0]} ${cowl[1]}` : `Q${nose[0] + 26} ${cowl[1] + 8} ${cowl[0]} ${cowl[1]}`
  const lower = `M${nose[0] + 6} ${sill}Q${nose[0] - 6} ${sill - 6} ${nose[0]} ${nose[1]}${hood}L${deck[0]} ${deck[1]}Q${tail[0]} ${deck[1]} ${tail[0]} ${tail[1] + 10}L${tail[0] - 2} ${sill - 6}Q${tail[0] - 4} ${sill} ${tail[0] - 12} ${sill}Z`
  const bow = isBoxy ? 0 : 6
  const cabin = `M${cowl[0]} ${cowl[1] + 2}L${from - 6} ${top + 4}Q${from} ${top} ${from + 10} ${top - bow / 2}Q${(from + to) / 2} ${top - bow} ${to - 10} ${top}Q${to} ${top + 1} ${to + 7} ${top + 7}L${deck[0]} ${deck[1] + 2}Z`
  // The windows follow the cabin's outline, slightly inset.
  const sillOfGlass = Math.min(cowl[1], deck[1]) - 2
  const high = top + 10
  const reach = (ends: [number, number], at: number, y: number) => ends[0] + ((ends[1] - ends[0]) * (at - y)) / (at - top)
  const left = (y: number) => reach([cowl[0], from], cowl[1], y) + 14
  const right = (y: number) => reach([deck[0], to], deck[1], y) - 12
  const edges = [left, ...pillars.map((x) => () => x), right]
  const windows = edges
    .slice(1)
    .map((end, at) => {
      const start = edges[at]!
      const inset = at ? 4 : 0
      return `M${start(sillOfGlass) + inset} ${sillOfGlass}L${start(high) + inset} ${high}L${end(high) - 3} ${high}L${end(sillOfGlass) - 3} ${sillOfGlass}Z`
    })
    .join('')
  const doors = [left(sillOfGlass) + 8, ...pillars, ...(isPickup ? [deck[0] - 8] : [])]
    .map((x) => `M${x} ${sillOfGlass + 6}V${sill - 12}`)
    .join('')
  const handles = [...pillars, ...(pillars.length > 1 ? [] : [isPickup ? deck[0] - 8 : Math.min(to + 34, back - 30)])]
    .map((x) => `<rect x="${x - 24}" y="${sillOfGlass + 16}" width="18" height="5" rx="2" fill="#fff" opacity=".75"/>`)
    .join('')
  const arches = [front, back]
    .map(
      (x) =>
        `<path d="M${x - radius - 7} ${sill + 2}V${axle}a${radius + 7} ${radius + 7} 0 0 1 ${2 * radius + 14} 0V${sill + 2}Z" fill="#1D1F24"/>`,
    )
    .join('')
  const rails =
    ['SUV', '旅行车', '越野车', 'MPV'].includes(body) && kind % 2
      ? `<path d="M${from + 10} ${top - 7}H${to - 16}" stroke="#3A3F47" stroke-width="5" stroke-linecap="round"/>`
      : ''
  const extras = {
    越野车: `<rect x="${tail[0] - 2}" y="${tail[1] - 6}" width="18" height="58" rx="7" fill="#25272C"/><path d="M${nose[0] - 8} ${sill - 18}h34v14h-34Z" fill="#33373E"/>`,
    跑车: `<path d="M${tail[0] - 44} ${deck[1] - 12}h46l-6 8h-38Z" fill="${paint}" stroke="#000" stroke-opacity=".25"/><path d="M${deck[0] - 62} ${sill - 36}l34-10v18Z" fill="#23262C"/>`,
    皮卡: `<path d="M${deck[0] + 6} ${deck[1] + 4}H${tail[0] - 4}" stroke="#000" stroke-opacity=".35" stroke-width="5"/>`,
  }[body as string]
  return `<ellipse cx="240" cy="${GROUND + 1}" rx="212" ry="9" fill="#000" opacity=".25"/>
    <path d="${cabin}" fill="${kind % 4 === 3 && !isPickup ? '#2B2D33' : paint}"/><path d="${lower}" fill="${paint}"/>
    <path d="${windows}" fill="${GLASS}"/><path d="M${left(high) + 18} ${high}h16L${left(sillOfGlass) + 40} ${sillOfGlass}h-16Z" fill="#fff" opacity=".16"/>
    ${shade(`M${nose[0]} ${sill - 22}H${tail[0] - 2}V${sill - 6}Q${tail[0] - 4} ${sill} ${tail[0] - 12} ${sill}H${nose[0] + 6}Z`)}
    <path d="M${nose[0] + 22} ${cowl[1] + 24}L${tail[0] - 12} ${cowl[1] + 16}" stroke="#fff" stroke-width="3" opacity=".35"/>
    <path d="${doors}" stroke="#000" stroke-width="2" opacity=".28"/>${handles}${arches}
    <path d="M${nose[0] + 1} ${nose[1]}l${isBoxy ? 18 : 34} -6v13l-${isBoxy ? 18 : 28} 5Z" fill="#F5F8FB" stroke="#000" stroke-opacity=".3"/>
    <path d="M${tail[0] + 1} ${tail[1] + 8}h-26v11h25Z" fill="#D8262F" stroke="#4A1014"/>
    <path d="M${left(sillOfGlass) + 4} ${sillOfGlass - 8}q-20 -4 -20 8q8 6 20 2Z" fill="${paint}" stroke="#000" stroke-opacity=".35"/>
    ${rails}${extras ?? ''}${wheel(front, axle, radius, kind)}${wheel(back, axle, radius, kind)}`
}

/** For the front and rear views: half the width, the top of the roof, the lower edge of the windows, and the wheels' radius. */
const faces: Record<CarBody, [half: number, roof: number, belt: number, radius: number]> = {
  轿车: [112, 124, 172, 24],
  SUV: [114, 96, 156, 30],
  MPV: [112, 88, 156, 26],
  跑车: [122, 144, 182, 28],
  皮卡: [118, 92, 152, 32],
  越野车: [114, 84, 148, 34],
  旅行车: [112, 122, 172, 26],
}

/** What the front and rear views have in common: tyres, cabin, windows and lower body. */
function drawEnd(body: CarBody, paint: string, details: (at: { half: number; roof: number; belt: number }) => string): string {
  const [half, roof, belt, radius] = faces[body]
  const lean = ['越野车', 'MPV', '皮卡'].includes(body) ? 16 : 30
  const tyre = (x: number) => `<rect x="${x}" y="${GROUND - radius * 1.7}" width="36" height="${radius * 1.7}" rx="9" fill="#22242A"/>`
  const bottom = GROUND - radius * 0.62
  return `<ellipse cx="240" cy="${GROUND + 1}" rx="${half + 14}" ry="8" fill="#000" opacity=".25"/>${tyre(240 - half + 4)}${tyre(240 + half - 40)}
    <path d="M${240 - half + 8} ${belt + 6}L${240 - half + lean} ${roof + 6}Q240 ${roof - 8} ${240 + half - lean} ${roof + 6}L${240 + half - 8} ${belt + 6}Z" fill="${paint}"/>
    <path d="M${240 - half + 20} ${belt}L${240 - half + lean + 8} ${roof + 13}Q240 ${roof + 2} ${240 + half - lean - 8} ${roof + 13}L${240 + half - 20} ${belt}Z" fill="${GLASS}"/>
    <path d="M${240 - half} ${belt + 20}Q${240 - half + 4} ${belt} ${240 - half + 24} ${belt - 2}H${240 + half - 24}Q${240 + half - 4} ${belt} ${240 + half} ${belt + 20}V${bottom - 10}Q${240 + half} ${bottom} ${240 + half - 14} ${bottom}H${240 - half + 14}Q${240 - half} ${bottom} ${240 - half} ${bottom - 10}Z" fill="${paint}"/>
    <path d="M${240 - half} ${bottom - 22}H${240 + half}V${bottom - 10}Q${240 + half} ${bottom} ${240 + half - 14} ${bottom}H${240 - half + 14}Q${240 - half} ${bottom} ${240 - half} ${bottom - 10}Z" fill="#2A2D33"/>
    ${details({ half, roof, belt })}`
}

const plate = (y: number, isGreen: boolean) =>
  `<rect x="212" y="${y}" width="56" height="18" rx="2" fill="${isGreen ? '#7CCB8A' : '#2456B8'}" stroke="#fff"/><path d="M219 ${y + 9}h6m4 0h6m6 0h20" stroke="${isGreen ? '#1E2A22' : '#fff'}" stroke-width="5"/>`

function drawFront(body: CarBody, paint: string, kind: number, isElectric: boolean): string {
  return drawEnd(body, paint, ({ half, belt }) => {
    const lamp = (side: -1 | 1) => {
      const x = 240 + side * (half - 8)
      if (body === '越野车')
        return `<circle cx="${240 + side * (half - 26)}" cy="${belt + 34}" r="15" fill="#F5F8FB" stroke="#2A2D33" stroke-width="4"/>`
      return `<path d="M${x} ${belt + 22}l${-side * 46} 8v${8 + (kind % 3) * 3}l${side * 44} 4Z" fill="#F5F8FB" stroke="#2A2D33" stroke-width="2"/>`
    }
    const bars = Array.from({ length: 2 + (kind % 3) }, (_, at) => `M196 ${belt + 36 + at * 8}h88`).join('')
    const grille = isElectric
      ? `<path d="M${240 - half + 54} ${belt + 34}H${240 + half - 54}" stroke="#fff" stroke-width="3" opacity=".8"/>`
      : `<path d="M188 ${belt + 28}h104l-10 34h-84Z" fill="#23262C"/><path d="${bars}" stroke="#9AA2AC" stroke-width="2"/>`
    const mirror = (side: -1 | 1) =>
      `<rect x="${240 + side * (half + 6) - 10}" y="${belt - 16}" width="20" height="14" rx="6" fill="${paint}" stroke="#000" stroke-opacity=".3"/>`
    return `<path d="M${240 - half + 30} ${belt + 10}Q240 ${belt + 2} ${240 + half - 30} ${belt + 10}" fill="none" stroke="#000" stroke-width="2" opacity=".2"/>${grille}${lamp(-1)}${lamp(1)}${mirror(-1)}${mirror(1)}${plate(belt + 64, isElectric)}`
  })
}

function drawBack(body: CarBody, paint: string, kind: number, isElectric: boolean): string {
  return drawEnd(body, paint, ({ half, belt }) => {
    const isUpright = ['SUV', 'MPV', '越野车', '皮卡'].includes(body)
    const lamp = (side: -1 | 1) => {
      const x = 240 + side * (half - 4)
      return isUpright
        ? `<path d="M${x} ${belt + 14}l${-side * 20} 0v44l${side * 18} 2Z" fill="#D8262F" stroke="#4A1014" stroke-width="2"/>`
        : `<path d="M${x} ${belt + 18}l${-side * 52} 4v14l${side * 50} 4Z" fill="#D8262F" stroke="#4A1014" stroke-width="2"/>`
    }
    const bar =
      kind % 2 && !isUpright ? `<path d="M${240 - half + 40} ${belt + 27}H${240 + half - 40}" stroke="#D8262F" stroke-width="4"/>` : ''
    const spare = body === '越野车' ? wheel(240, belt + 30, 34, kind) : plate(belt + 42, isElectric)
    const pipes = isElectric
      ? ''
      : `<path d="M${240 - half + 34} ${Math.min(belt + 92, 248)}h18m${2 * half - 104} 0h18" stroke="#C9CED6" stroke-width="6" stroke-linecap="round"/>`
    return `<path d="M${240 - half + 26} ${belt + 8}H${240 + half - 26}V${belt + 68}H${240 - half + 26}Z" fill="none" stroke="#000" stroke-width="2" opacity=".18"/>${bar}${lamp(-1)}${lamp(1)}${spare}${pipes}`
  })
}

/** The background behind a car: one of six places in flat colours. */
function place(index: number): string {
  const next = seededRandom(index + 3)
  const blocks = (colour: string) =>
    Array.from({ length: 7 }, (_, at) => {
      const height = 50 + Math.round(next() * 90)
      return `<rect x="${at * 72 - 8}" y="${214 - height}" width="62" height="${height}" fill="${colour}"/>`
    }).join('')
  const places = [
    () =>
      `<rect width="480" height="320" fill="#E9EDF2"/><path d="M0 40h480M0 90h480" stroke="#fff" stroke-width="10"/><rect y="214" width="480" height="106" fill="#C9D0D8"/>`,
    () =>
      `<rect width="480" height="320" fill="#CFE6F7"/>${blocks('#AFCBE3')}<rect y="214" width="480" height="106" fill="#8B929C"/><path d="M0 298h480" stroke="#fff" stroke-width="5" stroke-dasharray="50 34"/>`,
    () =>
      `<rect width="480" height="320" fill="#DDF0EC"/><path d="M0 214V150q110-70 230-12t250-26v102Z" fill="#9CCBAE"/><rect y="214" width="480" height="106" fill="#B9BDB4"/>`,
    () =>
      `<rect width="480" height="320" fill="#F7E3D0"/><circle cx="392" cy="92" r="34" fill="#FFF3DC"/><rect y="160" width="480" height="54" fill="#8FBBD0"/><rect y="214" width="480" height="106" fill="#D9C7A9"/>`,
    () =>
      `<rect width="480" height="320" fill="#D8D2C8"/><path d="M60 214V60h150v154m60 0V60h150v154" fill="#C3BBAE"/><path d="M60 98h150M60 136h150M60 174h150M270 98h150M270 136h150M270 174h150" stroke="#AFA698" stroke-width="4"/><rect y="214" width="480" height="106" fill="#A8A39B"/>`,
    () =>
      `<rect width="480" height="320" fill="#E3E0F2"/>${blocks('#CBC6E4')}<rect y="206" width="480" height="114" fill="#9CA0AE"/><path d="M70 320l34-106m136 106v-106m170 106l-34-106" stroke="#fff" stroke-width="5" opacity=".8"/>`,
  ]
  return places[index % places.length]!()
}

const drawCar = ({ id, series, colour: [, paint], pictures }: DemoCar): [path: string, drawing: Picture][] => {
  const isElectric = ['电动', '插电式混合动力'].includes(series.fuelType)
  const shown = (car: string) => picture(WIDTH, HEIGHT, place(id) + car)
  return [
    [pictures.side, shown(drawSide(series.structure, paint, id))],
    [pictures.front, shown(drawFront(series.structure, paint, id, isElectric))],
    [pictures.back, shown(drawBack(series.structure, paint, id, isElectric))],
  ]
}

/** The car as seen while walking around it once; `at` runs from 0 to 1. */
export function drawWalkRound({ id, series, colour: [, paint] }: DemoCar, at: number): Picture {
  const isElectric = ['电动', '插电式混合动力'].includes(series.fuelType)
  const side = drawSide(series.structure, paint, id)
  const front = drawFront(series.structure, paint, id, isElectric)
  const back = drawBack(series.structure, paint, id, isElectric)
  const view = [side, front, side, back][Math.round(at * 4) % 4]!
  // Between two views the car is drawn narrower, which looks like turning.
  const away = Math.abs(at * 4 - Math.round(at * 4))
  const width = Math.min(1, Math.cos(away * 2) + 0.12) * (Math.round(at * 4) % 4 === 2 ? -1 : 1)
  const ground = `<g transform="translate(${-40 + 40 * Math.cos(at * Math.PI * 2)} 0) scale(1.17 1)">${place(id)}</g>`
  const car = `<g transform="translate(240 0) scale(${width.toFixed(3)} 1) translate(-240 0)">${view}</g>`
  return scaleToWidth(picture(WIDTH, HEIGHT, ground + car), SCREEN_WIDTH)
}

const interiors: [trim: string, seat: string][] = [
  ['#3A3D44', '#55585F'],
  ['#5A4436', '#A8784F'],
  ['#3B3E46', '#D9CFBF'],
  ['#2C2F36', '#8E2B2F'],
  ['#494F58', '#8A929C'],
  ['#34424D', '#6C8797'],
]

function dashboard(index: number): Picture {
  const [trim, seat] = interiors[index]!
  return picture(
    WIDTH,
    HEIGHT,
    `<rect width="480" height="320" fill="#BFDDEE"/><path d="M0 120q240-40 480 0v30H0Z" fill="#9DB8A4"/><path d="M0 0h480v20Q240 4 0 20ZM0 0h34L0 150ZM480 0h-34l34 150Z" fill="#1F2126"/>
    <path d="M0 146q240-42 480 0v174H0Z" fill="${trim}"/><path d="M0 178q240-34 480 0v14q-240-32-480 0Z" fill="${seat}"/>
    <rect x="206" y="150" width="112" height="70" rx="6" fill="#12151B"/><path d="M216 204l26-18 18 10 22-22 26 14" fill="none" stroke="#4DA3FF" stroke-width="4"/>
    <path d="M206 240h112v80H206Z" fill="#1E2127"/><path d="M262 252v40" stroke="#C9CED6" stroke-width="9" stroke-linecap="round"/><circle cx="262" cy="252" r="12" fill="#33373E" stroke="#C9CED6" stroke-width="3"/>
    <rect x="60" y="158" width="104" height="34" rx="14" fill="#12151B"/><circle cx="90" cy="176" r="11" fill="none" stroke="#fff" stroke-width="3"/><circle cx="134" cy="176" r="11" fill="none" stroke="#fff" stroke-width="3"/>
    <circle cx="112" cy="244" r="66" fill="none" stroke="#16181D" stroke-width="17"/><path d="M48 244h128M112 246v62" stroke="#16181D" stroke-width="16"/><circle cx="112" cy="244" r="22" fill="#2A2D34" stroke="#8A929C" stroke-width="2"/>
    <rect x="348" y="166" width="96" height="15" rx="7" fill="#15181D"/><path d="M356 240h104v80H340Z" fill="${seat}"/>`,
  )
}

function backSeats(index: number): Picture {
  const [trim, seat] = interiors[index]!
  const one = (x: number, width: number) =>
    `<rect x="${x + width / 2 - 26}" y="48" width="52" height="38" rx="12" fill="${seat}" stroke="#000" stroke-opacity=".25" stroke-width="3"/><rect x="${x}" y="84" width="${width}" height="136" rx="18" fill="${seat}" stroke="#000" stroke-opacity=".25" stroke-width="3"/><path d="M${x + 18} 112h${width - 36}M${x + 18} 140h${width - 36}M${x + 18} 168h${width - 36}" stroke="#000" stroke-width="2" opacity=".18"/>`
  return picture(
    WIDTH,
    HEIGHT,
    `<rect width="480" height="320" fill="${trim}"/><path d="M70 0h340l20 74H50Z" fill="#BFDDEE"/><path d="M0 30l44 46v150L0 290ZM480 30l-44 46v150l44 64Z" fill="#1F2126"/>
    ${one(60, 118)}${one(184, 112)}${one(302, 118)}<path d="M44 214h392l24 72q-220 26-440 0Z" fill="${seat}" stroke="#000" stroke-opacity=".25" stroke-width="3"/><path d="M184 216l-12 80M296 216l12 80" stroke="#000" stroke-width="3" opacity=".25"/>
    <path d="M0 300h480v20H0Z" fill="#1B1D22"/>`,
  )
}

const badgeColours = ['#1F4E8C', '#B3262E', '#1E7A5A', '#C26A1B', '#5B3E96', '#2B2D33', '#0F7C8F', '#8A6D3B']

/** A brand's badge: its letter on a simple shape. */
function badge(letter: string, index: number): Picture {
  const colour = badgeColours[index % badgeColours.length]!
  const shapes = [
    '<circle cx="60" cy="60" r="52"/>',
    '<path d="M60 6l46 20v38q-6 34-46 50Q20 98 14 64V26Z"/>',
    '<rect x="10" y="10" width="100" height="100" rx="30"/>',
    '<ellipse cx="60" cy="60" rx="56" ry="40"/>',
    '<path d="M34 10h52l28 50-28 50H34L6 60Z"/>',
  ]
  const shape = shapes[index % shapes.length]!
  return picture(
    120,
    120,
    `<g fill="${colour}">${shape}</g><g fill="none" stroke="#fff" stroke-width="3" opacity=".7" transform="translate(60 60) scale(.86) translate(-60 -60)">${shape}</g>${text(letter, 60, 79, 52, '#fff')}`,
  )
}

/** A showroom with the store's name and a car in the window. */
function showroom(name: string, index: number): Picture {
  const colour = badgeColours[(index * 3) % badgeColours.length]!
  const car = demoCars[index * 5]!
  return picture(
    240,
    240,
    `<rect width="240" height="240" fill="#DCE8F2"/><rect x="14" y="34" width="212" height="174" fill="#F7F9FB"/><rect x="8" y="30" width="224" height="54" rx="5" fill="${colour}"/>
    ${text(name, 120, 67, Math.min(30, Math.floor(200 / name.length)), '#fff')}<rect x="26" y="98" width="188" height="104" fill="#BCD5E5"/><path d="M120 98v104" stroke="#fff" stroke-width="4"/>
    <g transform="translate(28 82) scale(.385)">${drawSide(car.series.structure, car.colour[1], index)}</g><rect y="206" width="240" height="34" fill="#AEB6BF"/>`,
  )
}

const odometer = picture(
  WIDTH,
  HEIGHT,
  `<rect width="480" height="320" fill="#15181E"/><circle cx="150" cy="160" r="112" fill="#20242C" stroke="#4A515C" stroke-width="6"/><circle cx="330" cy="160" r="112" fill="#20242C" stroke="#4A515C" stroke-width="6"/>
  <path d="M72 220A98 98 0 1 1 228 220M252 220A98 98 0 1 1 408 220" fill="none" stroke="#E8ECF1" stroke-width="5" stroke-dasharray="3 17"/><path d="M150 160L92 204M330 160l-46 54" stroke="#FF4B3E" stroke-width="6" stroke-linecap="round"/>
  <circle cx="150" cy="160" r="13" fill="#59616D"/><circle cx="330" cy="160" r="13" fill="#59616D"/><rect x="176" y="246" width="128" height="38" rx="6" fill="#0A0C10" stroke="#4A515C"/>${text('总里程 km', 240, 272, 20, '#9FE3C0')}`,
)

const serviceBook = picture(
  WIDTH,
  HEIGHT,
  `<rect width="480" height="320" fill="#B99A78"/><rect x="70" y="24" width="340" height="276" rx="6" fill="#FFFDF7"/>${text('保养记录', 240, 66, 30, '#333')}
  <path d="M94 88h292v188H94ZM94 126h292M94 164h292M94 202h292M94 240h292M186 88v188M300 88v188" fill="none" stroke="#8A929C" stroke-width="2"/>
  <path d="M106 146h62M106 184h58M106 222h62M204 146h74M204 184h64M204 222h78" stroke="#5B6068" stroke-width="6"/><g fill="none" stroke="#D8262F" stroke-width="4" opacity=".8"><circle cx="342" cy="146" r="15"/><circle cx="346" cy="184" r="15"/><circle cx="340" cy="222" r="15"/></g>`,
)

const silhouette = (body: CarBody) => picture(200, 110, `<g transform="translate(0 -28) scale(.417)">${drawSide(body, '#7FA8E0', 0)}</g>`)

const inPublic = (path: string) => path.slice(1)

export const carDrawings: Drawings = Object.fromEntries(
  [
    ...demoCars.flatMap(drawCar),
    ...Array.from({ length: INSIDES }, (_, at): [string, Picture][] => [
      [`/static/demo/cars/inside-${at + 1}.png`, dashboard(at)],
      [`/static/demo/cars/seats-${at + 1}.png`, backSeats(at)],
    ]).flat(),
    ...demoBrands.map(({ firstLetter, logo }, index): [string, Picture] => [logo, badge(firstLetter, index)]),
    ...demoStores.map(({ name, logo }, index): [string, Picture] => [logo, showroom(name, index)]),
    ...carBodies.map((body): [string, Picture] => [bodyPicture(body), silhouette(body)]),
    [odometerPicture, odometer] as [string, Picture],
    [serviceBookPicture, serviceBook] as [string, Picture],
    // Pictures on a car's detail page fill the width of the screen.
  ].map(([path, drawing]) => [inPublic(path), drawing.width === WIDTH ? scaleToWidth(drawing, SCREEN_WIDTH) : drawing]),
)
