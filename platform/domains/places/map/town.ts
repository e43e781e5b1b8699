/**
 * Makes up the streets and places of the local map service from coordinates alone, so that there is a town everywhere, and always
 * the same one.
 */
import type { Position } from '@/kit/device/location'
import { cities, distance, regionAt } from './regionsOnMap'

/** A point on the street grid. Whole numbers are crossings, about 260 m apart. */
export type Point = [x: number, y: number]

/** The number of blocks around the globe: a map tile at zoom 15 is four blocks wide. */
const BLOCKS = 4 * 2 ** 15

/** A pseudo-random number from 0 to 1, always the same for a point of the grid. */
export function pseudoRandom(x: number, y: number, salt = 0): number {
  let hash = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(salt + 1, 1274126177)
  hash = Math.imul(hash ^ (hash >>> 13), 1103515245)
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32
}

/** How far a point of the grid is shifted, so that streets are not straight. */
const bendOf = ([x, y]: Point): Point => [
  0.9 * Math.sin(y / 9) + 0.35 * Math.sin(y / 4.1 + 1),
  0.9 * Math.sin(x / 10 + 2) + 0.35 * Math.sin(x / 4.7),
]

/** Converts a point of the grid to its place on the map, in blocks from the upper left corner. */
export function toMap(point: Point): Point {
  const [x, y] = bendOf(point)
  return [point[0] + x, point[1] + y]
}

function toGrid(onMap: Point): Point {
  let point = onMap
  for (let step = 0; step < 8; step += 1) {
    const [x, y] = bendOf(point)
    point = [onMap[0] - x, onMap[1] - y]
  }
  return point
}

const gridAt = ({ longitude, latitude }: Position): Point => {
  const radians = (latitude * Math.PI) / 180
  return toGrid([((longitude + 180) / 360) * BLOCKS, ((1 - Math.asinh(Math.tan(radians)) / Math.PI) / 2) * BLOCKS])
}

function positionAt(point: Point): Position {
  const [x, y] = toMap(point)
  return {
    longitude: Number(((x / BLOCKS) * 360 - 180).toFixed(6)),
    latitude: Number(((Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / BLOCKS))) * 180) / Math.PI).toFixed(6)),
  }
}

const streetNames =
  '人民 中山 解放 和平 建设 朝晖 望江 学院 文苑 体育场 庆春 凤鸣 清波 长青 新华 光明 胜利 迎宾 桂花 梅园 松涛 临江 永宁 金山 银河 东风 向阳 环城 百花'.split(
    ' ',
  )

export type StreetRank = 'lane' | 'road' | 'avenue'
export const streetRankOf = (line: number): StreetRank => (line % 16 === 0 ? 'avenue' : line % 4 === 0 ? 'road' : 'lane')

/** Streets from north to south are numbered by `x`, those from west to east by `y`. */
export function streetName(axis: 'x' | 'y', line: number): string {
  const name = streetNames[(line * 7 + (axis === 'x' ? 0 : 13)) % streetNames.length]!
  return name + { lane: axis === 'x' ? '巷' : '弄', road: axis === 'x' ? '路' : '街', avenue: '大道' }[streetRankOf(line)]
}

type Kind = 'home' | 'office' | 'school' | 'hospital' | 'mall' | 'park' | 'shop'

export interface TownPlace {
  kind: Kind
  name: string
  /** The street and house number. */
  street: string
  phone: string
  position: Position
}

const prefixes =
  '翠湖 嘉禾 锦绣 湖畔 云栖 枫林 紫荆 晨光 和睦 清泉 玉兰 星河 银杏 学府 书香 橡树 蓝天 丽景 阳光 春晓 悦景 听雨 南风 北辰 观澜 映月 青禾 白鹭'.split(
    ' ',
  )

const landmarks: [kind: Kind, share: number, endings: string[]][] = [
  ['park', 0.12, ['公园', '植物园', '文化公园']],
  ['school', 0.1, ['小学', '中学', '幼儿园', '实验学校']],
  ['hospital', 0.04, ['医院', '社区卫生服务中心']],
  ['mall', 0.1, ['商场', '购物广场', '菜市场', '生活广场']],
  ['office', 0.2, ['大厦', '写字楼', '科技园', '国际中心']],
  ['home', 1, ['花园', '小区', '公寓', '苑', '家园', '名邸']],
]
const shops = ['超市', '水果店', '小吃店', '饭庄', '便利店', '食品店', '早餐店', '烘焙店', '茶饮店', '生鲜超市', '食府', '药店']

const choose = <T>(list: readonly T[], part: number) => list[Math.floor(part * list.length)]!

function makePlace(kind: Kind, ending: string, x: number, y: number, at: Point): TownPlace {
  const salt = kind === 'shop' ? 11 : 7
  const number = (y % 200) * 4 + (kind === 'shop' ? 3 : 1)
  return {
    kind,
    name: choose(prefixes, pseudoRandom(x, y, salt)) + ending,
    street: `${streetName('x', x)}${number}号`,
    // 000 is not a real area code.
    phone: kind === 'home' || kind === 'park' ? '' : `000-${String(Math.floor(pseudoRandom(x, y, salt + 1) * 1e7)).padStart(7, '0')}`,
    position: positionAt(at),
  }
}

/** The place that fills a block, such as a school or a housing estate. */
export function landmarkOf(x: number, y: number): TownPlace {
  let left = pseudoRandom(x, y)
  const [kind, , endings] = landmarks.find(([, share]) => (left -= share) < 0) ?? landmarks.at(-1)!
  return makePlace(kind, choose(endings, pseudoRandom(x, y, 1)), x, y, [x + 0.5, y + 0.45])
}

const shopOf = (x: number, y: number) => makePlace('shop', choose(shops, pseudoRandom(x, y, 2)), x, y, [x + 0.15, y + 0.2])

/** Every district has these at its centre. */
const publicPlaces = ['人民政府', '图书馆', '体育中心', '人民医院'] as const

let civicPlaces: TownPlace[] | undefined
const listCivicPlaces = (): TownPlace[] =>
  (civicPlaces ??= cities.flatMap(({ districts }) =>
    districts.flatMap((district) =>
      publicPlaces.map((ending, index) => {
        const [x, y] = gridAt(district.position).map(Math.floor) as Point
        const place = makePlace('office', ending, x + index, y, [x + index + 0.6, y + 0.7])
        return { ...place, name: district.name + ending }
      }),
    ),
  ))

/** The blocks around a position, nearest first. */
function* blocksAround(center: Position, rings: number) {
  const [x, y] = gridAt(center).map(Math.floor) as Point
  for (let ring = 0; ring <= rings; ring += 1)
    for (let row = -ring; row <= ring; row += 1)
      for (let column = -ring; column <= ring; column += Math.abs(row) === ring ? 1 : 2 * ring) yield [x + column, y + row] as Point
}

export interface PlaceSearch {
  center: Position
  matches: (place: TownPlace) => boolean
  /** The search radius, in degrees. */
  radius: number
  count: number
}

/** How far the search goes, in blocks. */
const RINGS = 50

/** The matching places around a position, nearest first. */
export function findPlaces({ center, matches, radius, count }: PlaceSearch): TownPlace[] {
  const found = listCivicPlaces().filter((place) => distance(place.position, center) < radius && matches(place))
  for (const [x, y] of blocksAround(center, RINGS)) {
    if (found.length > count * 2) break
    found.push(...[landmarkOf(x, y), shopOf(x, y)].filter(matches))
  }
  return found.sort((a, b) => distance(a.position, center) - distance(b.position, center)).slice(0, count)
}

/** The address at a position, and the name of the place there. */
export function describe(position: Position) {
  const [x, y] = gridAt(position).map(Math.floor) as Point
  const place = landmarkOf(x, y)
  return { ...regionAt(position), street: place.street, place: place.name }
}

/**
 * The corners of a route along the streets. It follows a main road between both ends if there is one, otherwise the street
 * half-way.
 */
function cornersBetween([startX, startY]: Point, [endX, endY]: Point): Point[] {
  const isInBlock = Math.abs(endX - startX) < 1 && Math.abs(endY - startY) < 1
  if (isInBlock) {
    const corner: Point = [endX, startY]
    return [[startX, startY], corner, [endX, endY]]
  }
  const middle = (startY + endY) / 2
  const road = Math.round(middle / 4) * 4
  const street = road > Math.min(startY, endY) && road < Math.max(startY, endY) ? road : Math.round(middle)
  return [
    [startX, startY],
    [Math.round(startX), startY],
    [Math.round(startX), street],
    [Math.round(endX), street],
    [Math.round(endX), endY],
    [endX, endY],
  ]
}

export function findRoute(from: Position, to: Position): Position[] {
  const corners = cornersBetween(gridAt(from), gridAt(to))
  const route = corners.slice(1).flatMap((corner, index) => {
    const before = corners[index]!
    const steps = Math.ceil(Math.hypot(corner[0] - before[0], corner[1] - before[1]) * 2)
    const part = (step: number, axis: 0 | 1) => before[axis] + ((corner[axis] - before[axis]) * (step + 1)) / steps
    return Array.from({ length: steps }, (_, step): Point => [part(step, 0), part(step, 1)])
  })
  return [from, ...route.map(positionAt)]
}
