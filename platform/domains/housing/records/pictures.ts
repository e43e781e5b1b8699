import type { HouseLayout } from '@/api/houseListings'

// "npm run pictures" draws the files.

const series = (name: string, count: number) => Array.from({ length: count }, (_, index) => `/static/demo/housing/${name}-${index + 1}.png`)

/** Whether the facade picture with this index shows a villa. */
export const isVilla = (index: number) => index % 7 === 3

export const housePictures = {
  livings: series('living', 68),
  bedrooms: series('bedroom', 16),
  kitchens: series('kitchen', 8),
  baths: series('bath', 6),
  /** Unfinished, empty homes. */
  shells: series('shell', 4),
  towers: series('facade', 14).filter((_, index) => !isVilla(index)),
  villas: series('facade', 14).filter((_, index) => isVilla(index)),
  facades: series('facade', 14),
  /** In the order of the demo shops' names, which the pictures go through twice. */
  shops: series('shop', 16),
  shopInsides: series('inside-shop', 8),
  offices: series('office', 12),
  plants: series('plant', 4),
  warehouses: series('warehouse', 4),
  parkings: series('parking', 6),
  lands: series('land', 4),
  papers: ['/static/house/mine_certify_photo08.png'],
}

/** The layouts of the demo homes; `areaSize` is in square metres. */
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

export const planOf = ({ room, living, bath }: Pick<HouseLayout, 'room' | 'living' | 'bath'>) =>
  `/static/demo/housing/plan-${room}-${living}-${bath}.png`
