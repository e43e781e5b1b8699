/** The used-car catalogue: brands with their series, demo cars and demo stores. "npm run pictures" draws their pictures. */

export const carBodies = ['轿车', 'SUV', 'MPV', '跑车', '皮卡', '越野车', '旅行车'] as const
export type CarBody = (typeof carBodies)[number]

export const carFuels = ['汽油', '电动', '混合动力', '插电式混合动力', '柴油'] as const
export type CarFuel = (typeof carFuels)[number]

export interface Series {
  id: number
  brandId: number
  name: string
  structure: CarBody
  fuelType: CarFuel
  /** Litres; 0 for an electric car. */
  displacement: number
  seats: number
  /** Price of the new car in 10,000 yuan; 0 when it is no longer made. */
  price: number
}

/** The best-known brands come first. Each series has name, body, fuel, litres, seats and price. */
const lines: [letter: string, name: string, series: string][] = [
  ['B', '奔驰', '骏领 轿车 汽油 2.0 5 43.8|远峰 SUV 汽油 2.0 5 56.8|驰风 跑车 汽油 3.0 4 88.6|悦行 MPV 汽油 2.0 7 48.9'],
  ['Y', '云骋', 'S3 轿车 汽油 1.5 5 9.98|S7 SUV 汽油 1.5 5 13.68|E5 轿车 电动 0 5 15.8|E8 SUV 电动 0 6 23.9'],
  ['H', '海岳', 'H5 SUV 汽油 2.0 5 16.98|H9 越野车 柴油 2.4 7 23.58|拓山 皮卡 柴油 2.0 5 12.38'],
  ['C', '晨野', '晨曦 轿车 汽油 1.5 5 7.99|晨峰 SUV 混合动力 1.5 5 14.58|晨旅 旅行车 汽油 1.5 5 11.6'],
  ['D', '东澜', '澜悦 轿车 混合动力 1.8 5 13.98|澜动 SUV 混合动力 2.5 5 21.68|澜享 MPV 混合动力 2.5 7 29.98'],
  ['W', '望舒', 'M1 轿车 电动 0 4 5.98|M3 SUV 电动 0 5 12.98|M9 MPV 电动 0 7 35.98'],
  ['N', '宁远', '宁致 轿车 汽油 1.6 5 8.68|宁越 SUV 汽油 2.0 5 15.88|宁途 旅行车 汽油 2.0 5 18.9'],
  ['Q', '青骓', 'Q6 SUV 插电式混合动力 1.5 5 17.98|Q8 越野车 插电式混合动力 2.0 5 31.98|Q2 轿车 插电式混合动力 1.5 5 10.98'],
  ['K', '凯图', '凯悦 轿车 汽油 1.4 5 10.9|凯途 SUV 汽油 1.4 5 17.59|凯乐 轿车 汽油 2.0 5 22.8'],
  ['L', '凌朔', 'L5 轿车 汽油 2.0 5 32.6|L7 SUV 汽油 2.0 5 39.9|LS 跑车 汽油 2.5 2 62.5'],
  ['S', '山泽', '拓野 越野车 汽油 2.0 5 19.88|拓疆 皮卡 汽油 2.0 5 14.68|拓界 SUV 汽油 1.5 7 12.89'],
  ['A', '安途', '安行 轿车 汽油 1.5 5 6.49|安家 MPV 汽油 1.5 7 8.98|安跃 SUV 汽油 1.5 5 7.69'],
  ['F', '飞鹭', '飞羽 轿车 汽油 1.5 5 11.28|飞翼 跑车 电动 0 4 45.8|飞屿 SUV 电动 0 5 20.98'],
  ['G', '格岚', '格调 旅行车 汽油 2.0 5 34.8|格致 轿车 汽油 2.0 5 30.69|格林 SUV 插电式混合动力 2.0 7 51.99'],
  ['J', '骏川', '川行 MPV 汽油 1.5 7 5.58|川越 皮卡 柴油 2.0 5 9.58|川达 SUV 汽油 1.5 7 6.99'],
  ['M', '牧云', '牧野 越野车 电动 0 4 14.9|牧歌 旅行车 电动 0 5 24.8|牧光 轿车 电动 0 5 19.9'],
  ['R', '锐行', 'R1 轿车 汽油 1.4 5 8.49|R3 跑车 汽油 1.5 4 13.99|R5 SUV 汽油 1.4 5 12.49'],
  ['T', '腾洛', '洛城 轿车 汽油 1.5 5 9.39|洛川 SUV 汽油 1.5 5 11.99|洛野 皮卡 汽油 2.4 5 16.8'],
  ['X', '翔禾', '禾悦 轿车 电动 0 4 3.98|禾风 轿车 电动 0 5 8.98|禾田 MPV 电动 0 5 7.9'],
  ['Z', '逐浪', 'Z4 跑车 汽油 2.0 2 49.8|Z6 SUV 汽油 3.0 5 72.8|Z8 旅行车 汽油 2.0 5 0'],
  ['E', '峨峰', '峨行 越野车 汽油 3.0 7 58.8|峨悦 SUV 汽油 2.0 7 26.8'],
]

const brandLogo = (id: number) => `/static/demo/cars/brand-${id}.png`

export const demoBrands = lines.map(([firstLetter, name], index) => ({ id: index + 1, name, firstLetter, logo: brandLogo(index + 1) }))

export const demoSeries: Series[] = lines.flatMap(([, brand, series], at) =>
  series.split('|').map((line, index) => {
    const [name, structure, fuelType, displacement, seats, price] = line.split(' ')
    return {
      id: (at + 1) * 100 + index + 1,
      brandId: at + 1,
      name: `${brand}${name}`,
      structure: structure as CarBody,
      fuelType: fuelType as CarFuel,
      displacement: Number(displacement),
      seats: Number(seats),
      price: Number(price),
    }
  }),
)

export const brandOf = ({ brandId }: Series) => demoBrands[brandId - 1]!

const trims: Record<'engine' | 'motor', string[]> = {
  engine: ['手动舒适型', '自动豪华型', '自动旗舰型'],
  motor: ['标准续航版', '长续航版', '长续航四驱版'],
}

/** Model names of a series, which are also the titles of its cars. */
export const modelsOf = ({ name, displacement }: Series) =>
  displacement ? trims.engine.map((trim) => `${name} ${displacement.toFixed(1)}L ${trim}`) : trims.motor.map((trim) => `${name} ${trim}`)

/** Names of the colours, with the paint used in the pictures. */
const carColours: [name: string, paint: string][] = [
  ['珍珠白', '#F1F2F0'],
  ['赤霞红', '#C3272B'],
  ['曜石黑', '#2B2D33'],
  ['海湾蓝', '#2A6FB5'],
  ['月光银', '#B9BFC7'],
  ['墨玉绿', '#2F6B55'],
  ['琥珀橙', '#E2762B'],
  ['深空灰', '#6A717C'],
  ['香槟金', '#CDB385'],
  ['冰晶蓝', '#8FC3DE'],
  ['咖啡棕', '#71503C'],
  ['柠檬黄', '#E8BE2F'],
]

export interface DemoCar {
  id: number
  series: Series
  colour: [name: string, paint: string]
  pictures: { side: string; front: string; back: string; inside: string; seats: string }
  /**
   * A video of a walk around the car; empty except for every fourth car. "npx tsx scripts/pictures/recordCarVideos.ts" makes
   * them.
   */
  video: string
}

export const INSIDES = 6

export const demoCars: DemoCar[] = demoSeries.map((series, index) => {
  const id = index + 1
  const pathOf = (view: string) => `/static/demo/cars/car-${id}-${view}.png`
  return {
    id,
    series,
    colour: carColours[(index * 5 + Math.floor(index / 12)) % carColours.length]!,
    pictures: {
      side: pathOf('side'),
      front: pathOf('front'),
      back: pathOf('back'),
      inside: `/static/demo/cars/inside-${(index % INSIDES) + 1}.png`,
      seats: `/static/demo/cars/seats-${(index % INSIDES) + 1}.png`,
    },
    video: id % 4 === 1 ? `/static/demo/cars/car-${id}.mp4` : '',
  }
})

export const odometerPicture = '/static/demo/cars/odometer.png'
export const serviceBookPicture = '/static/demo/cars/service-book.png'
export const bodyPicture = (body: CarBody) => `/static/demo/cars/body-${carBodies.indexOf(body) + 1}.png`

/** The first belongs to a demo account. */
const demoStoreNames = [
  '林夏优选二手车', '青禾名车行', '钱塘好车汇', '安心车市', '西溪车坊', '运河二手车', '之江精品车', '城北车港', '老周车行', '北山车行', '丰潭名车', '一诺车行',
] // prettier-ignore

export const demoStores = demoStoreNames.map((name, index) => ({ id: index + 1, name, logo: `/static/demo/cars/store-${index + 1}.png` }))
