import type { HouseLayout } from '@/api/houseListings'

// "npm run pictures" draws the files.

const series = (name: string, count: number) => Array.from({ length: count }, (_, index) => `/static/demo/housing/${name}-${index + 1}.png`)

/** Of the buildings from outside. */
export const isVilla = (index: number) => index % 7 === 3

export const housePictures = {
  livings: series('living', 68),
  bedrooms: series('bedroom', 16),
  kitchens: series('kitchen', 8),
  baths: series('bath', 6),
  /** A home before anything is in it. */
  shells: series('shell', 4),
  towers: series('facade', 14).filter((_, index) => !isVilla(index)),
  villas: series('facade', 14).filter((_, index) => isVilla(index)),
  facades: series('facade', 14),
  /** In the order of the names of the demo shops, twice. */
  shops: series('shop', 16),
  shopInsides: series('inside-shop', 8),
  offices: series('office', 12),
  plants: series('plant', 4),
  warehouses: series('warehouse', 4),
  parkings: series('parking', 6),
  lands: series('land', 4),
  papers: ['/static/house/mine_certify_photo08.png'],
}

/** What the demo homes look like inside: rooms, living rooms, bathrooms and square metres. */
export const demoLayouts: readonly [room: number, living: number, bath: number, areaSize: number][] = [
  [2, 1, 1, 76],
  [1, 1, 1, 48],
  [3, 2, 1, 98],
  [3, 2, 2, 118],
  [1, 0, 1, 32],
  [2, 2, 1, 86],
  [4, 2, 2, 143],
  [3, 1, 1, 89],
  [2, 1, 1, 69],
  [4, 2, 3, 176],
  [5, 2, 3, 228],
]

/** The floor plan of a home with these rooms. */
export const planOf = ({ room, living, bath }: Pick<HouseLayout, 'room' | 'living' | 'bath'>) =>
  `/static/demo/housing/plan-${room}-${living}-${bath}.png`
