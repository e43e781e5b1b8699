/** Draws the town as square map tiles of 256 px. */
import { pseudoRandom, landmarkOf, streetRankOf, streetName, toMap, type Point, type StreetRank, type TownPlace } from './town'

const SIZE = 256

/**
 * Homes have no entry, so their blocks keep the background colour.
 */
const groundColours: Partial<Record<TownPlace['kind'], string>> = {
  park: '#d3ecc4',
  school: '#fbf1dc',
  hospital: '#fbe6e6',
  mall: '#fcecdf',
  office: '#eceef5',
}
const textColours: Record<TownPlace['kind'], string> = {
  park: '#4f8a3c',
  school: '#a0762a',
  hospital: '#c0504d',
  mall: '#c46a2b',
  office: '#5a6a92',
  home: '#77736a',
  shop: '#77736a',
}
/**
 * `width` is in blocks, `minWidth` in pixels, and `from` is the lowest zoom at which the rank is
 * drawn. At zoom 12 a block is 8 px, so a road would be 1.28 px wide and gets 1.6 instead.
 */
const streetStyles: Record<StreetRank, { fill: string; edge: string; width: number; minWidth: number; from: number }> = {
  lane: { fill: '#ffffff', edge: '#e6e2d9', width: 0.08, minWidth: 1, from: 14 },
  road: { fill: '#ffffff', edge: '#d9d4c8', width: 0.16, minWidth: 1.6, from: 12 },
  avenue: { fill: '#ffe6a8', edge: '#ecc879', width: 0.22, minWidth: 2.2, from: 0 },
}

/**
 * Includes `to` if a step lands on it: 0 to 5 by 2 gives 0, 2, 4. It is empty if `to` lies more
 * than a step's fraction below `from`.
 */
const range = (from: number, to: number, step = 1) =>
  Array.from({ length: Math.max(0, Math.floor((to - from) / step) + 1) }, (_, index) => from + index * step)

/** The tile as an SVG. `column` and `row` count from the upper left corner of the world. */
export function drawTile(zoom: number, column: number, row: number): string {
  // Pixels per block. Zoom 15 gives 64, so a tile spans 4 blocks, which must agree with `BLOCKS`
  // in the town.
  const scale = 64 * 2 ** (zoom - 15)
  const span = SIZE / scale
  const left = column * span
  const top = row * span
  // Bends the grid point first, then measures from the tile's corner, so neighbouring tiles agree
  // on where a point lies.
  const toPixels = (point: Point) => toMap(point).map((value, axis) => Number(((value - (axis ? top : left)) * scale).toFixed(1))) as Point
  const path = (points: Point[]) => points.map(toPixels).join(' ')

  /** Streets and labels just outside the tile may reach into it. */
  const margin = Math.ceil(2 + 60 / scale)
  // Samples curves more coarsely when zoomed out: at zoom 12 a tile spans 32 blocks and the step
  // is 4. From zoom 14 on it is 1.
  const step = Math.max(1, 2 ** Math.floor(Math.log2(span / 8)))
  // Aligns samples to multiples of the step in the whole world, not to the tile, so that lines
  // meet at tile borders.
  const start = (edge: number) => Math.floor((edge - margin) / step) * step
  const columns = range(start(left), left + span + margin + step, step)
  const rows = range(start(top), top + span + margin + step, step)
  const blocks = zoom < 13 ? [] : columns.flatMap((x) => rows.map((y) => ({ x, y, place: landmarkOf(x, y) })))
  // The order of the parts is the order of painting: later ones cover earlier ones.
  const parts: string[] = []

  // Tells whether a pixel lies inside the tile or less than `reach` outside. For x = 300 the
  // overhang is 44, which is near for a reach of 50.
  const isNear = ([x, y]: Point, reach: number) => Math.max(-x, -y, x - SIZE, y - SIZE) < reach

  for (const { x, y, place } of blocks) {
    if (!isNear(toPixels([x + 0.5, y + 0.5]), scale)) continue
    const fill = groundColours[place.kind]
    if (fill && (zoom >= 15 || place.kind === 'park'))
      parts.push(
        `<polygon fill="${fill}" points="${path([
          [x, y],
          [x + 1, y],
          [x + 1, y + 1],
          [x, y + 1],
        ])}"/>`,
      )
    // Below zoom 15, parks are the only blocks drawn, without their ponds.
    if (zoom < 15) continue
    if (place.kind === 'park') {
      const [pondX, pondY] = toPixels([x + 0.5, y + 0.66])
      parts.push(`<ellipse cx="${pondX}" cy="${pondY}" rx="${scale * 0.2}" ry="${scale * 0.11}" fill="#b9def4"/>`)
      continue
    }
    for (const [index, corner] of [
      [0.16, 0.14],
      [0.56, 0.14],
      [0.16, 0.6],
      [0.56, 0.6],
    ].entries()) {
      // Between 0.2 and 0.32 blocks, so a house starting at 0.16 ends before the next at 0.56.
      // Each house has its own salt and thus its own width.
      const width = 0.2 + pseudoRandom(x, y, 20 + index) * 0.12
      const [houseX, houseY] = [x + corner[0]!, y + corner[1]!]
      parts.push(
        `<polygon fill="#e8e4db" points="${path([
          [houseX, houseY],
          [houseX + width, houseY],
          [houseX + width, houseY + 0.24],
          [houseX, houseY + 0.24],
        ])}"/>`,
      )
    }
  }

  const drawStreets = (rank: StreetRank) => {
    const { fill, edge, width, minWidth, from } = streetStyles[rank]
    if (zoom < from) return
    // Looks at each whole line, since the rank depends on its number, while the points along a
    // line follow the coarser step.
    const lines = [
      ...range(Math.floor(left - margin), left + span + margin)
        .filter((x) => streetRankOf(x) === rank)
        .map((x) => rows.map((y): Point => [x, y])),
      ...range(Math.floor(top - margin), top + span + margin)
        .filter((y) => streetRankOf(y) === rank)
        .map((y) => columns.map((x): Point => [x, y])),
    ].map((line) => `<polyline points="${path(line)}"/>`)
    const strokeWidth = Math.max(minWidth, width * scale)
    const draw = (colour: string, size: number) =>
      parts.push(`<g fill="none" stroke="${colour}" stroke-width="${size.toFixed(1)}" stroke-linejoin="round">${lines.join('')}</g>`)
    // All edges of a rank are painted before its fills, so the fills cover the edges at crossings
    // and leave them open.
    draw(edge, strokeWidth + 1.6)
    draw(fill, strokeWidth)
  }

  // Lanes come before the rivers and disappear under them; roads and avenues come after and cross
  // them like bridges.
  drawStreets('lane')
  const rivers = range(Math.floor((top - margin - 10) / 48), (top + span + margin) / 48).map((index) => {
    // Rivers lie 48 blocks apart and swing at most 8 blocks from their middle line, before the
    // bend of the grid. The curve depends on grid coordinates alone, so it continues in the next
    // tile.
    const flow = columns.map((x): Point => [x, index * 48 + 24.5 + 6 * Math.sin(x / 17 + index) + 2 * Math.sin(x / 6.1)])
    return `<polyline points="${path(flow)}"/>`
  })
  parts.push(
    `<g fill="none" stroke="#b9def4" stroke-width="${Math.max(2, scale * 1.3).toFixed(1)}" stroke-linejoin="round">${rivers.join('')}</g>`,
  )
  drawStreets('road')
  drawStreets('avenue')

  const addText = ([x, y]: Point, text: string, ink: string) => {
    // Text is centred on its point, so a label from just outside can reach in. Each tile draws its
    // own part of it.
    if (isNear([x, y], 50)) parts.push(`<text x="${x}" y="${y}" fill="${ink}">${text}</text>`)
  }

  if (zoom >= 14)
    for (const x of columns)
      for (const y of rows) {
        // Street names appear every eight blocks, and not on lanes.
        if (streetRankOf(y) !== 'lane' && x % 8 === 2) addText(toPixels([x + 0.5, y + 0.05]), streetName('y', y), '#8d867a')
        // Names of north-south streets are written downwards, one character every 12 px.
        if (streetRankOf(x) !== 'lane' && y % 8 === 6) {
          const [textX, textY] = toPixels([x, y + 0.3])
          for (const [index, sign] of [...streetName('x', x)].entries()) addText([textX, textY + index * 12], sign, '#8d867a')
        }
      }
  for (const { x, y, place } of blocks)
    if (zoom >= 16 || (zoom === 15 && pseudoRandom(x, y, 5) < 0.3)) {
      // The same point in the block as the landmark's own position, with the dot above it and the
      // name below.
      const [textX, textY] = toPixels([x + 0.5, y + 0.45])
      parts.push(`<circle cx="${textX}" cy="${textY - 12}" r="3" fill="${textColours[place.kind]}"/>`)
      addText([textX, textY + 3], place.name, textColours[place.kind])
    }

  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 ${SIZE} ${SIZE}"><rect width="${SIZE}" height="${SIZE}" fill="#f7f5f0"/>${parts.join('')}<style>text{font:11px "PingFang SC","Noto Sans CJK SC","Microsoft YaHei",sans-serif;text-anchor:middle;stroke:#fff;stroke-width:2.5px;stroke-linejoin:round;paint-order:stroke}</style></svg>`
}
