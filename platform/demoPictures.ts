// Paths of the pictures in demo records. "npm run pictures" generates the files.

/** The mall's goods categories. `key` is the prefix of their picture files. */
export const goodsCategories = [
  { key: 'phones', name: '手机数码' },
  { key: 'computers', name: '电脑办公' },
  { key: 'appliances', name: '家用电器' },
  { key: 'women', name: '女装' },
  { key: 'men', name: '男装' },
  { key: 'shoes', name: '鞋靴' },
  { key: 'bags', name: '箱包' },
  { key: 'beauty', name: '美妆护肤' },
  { key: 'care', name: '个护清洁' },
  { key: 'snacks', name: '食品零食' },
  { key: 'drinks', name: '酒水茶饮' },
  { key: 'fresh', name: '生鲜水果' },
  { key: 'kids', name: '母婴玩具' },
  { key: 'home', name: '家居家纺' },
  { key: 'kitchen', name: '厨具餐具' },
  { key: 'sports', name: '运动户外' },
  { key: 'jewels', name: '珠宝手表' },
  { key: 'books', name: '图书文具' },
  { key: 'pets', name: '宠物生活' },
  { key: 'cars', name: '汽车用品' },
] as const

export type GoodsCategory = (typeof goodsCategories)[number]['key']

/** The colours in which goods of a category are sold, each with the hex value that tints its picture. */
export const goodsColours: Partial<Record<GoodsCategory, Record<string, string>>> = {
  phones: { 曜石黑: '2e3138', 云雾白: 'f3f4f7', 远山青: '5f9e97' },
  computers: { 深空灰: '6c7078', 月光银: 'dfe2e8' },
  appliances: { 雅白: 'f5f3ee', 深灰: '5b5f66' },
  women: { 雾霾蓝: '86a3bf', 燕麦白: 'efe6d3', 珊瑚红: 'ee7b6c' },
  men: { 雾霾蓝: '6f90b3', 燕麦白: 'efe6d3', 炭黑: '35373c' },
  shoes: { 米白: 'f1e9da', 黑色: '33343a' },
  bags: { 焦糖棕: 'b5713c', 经典黑: '303136', 奶油白: 'f5ecda' },
}

const series = (name: string, count: number, view = '') =>
  Array.from({ length: count }, (_, index) => `/static/demo/${name}-${index + 1}${view}.png`)

/** Index of the colour that a product's main picture shows. */
export const mainColourIndex = (key: GoodsCategory, at: number) => at % Object.keys(goodsColours[key]!).length
const colourPictures = (key: GoodsCategory, at: number) =>
  Object.keys(goodsColours[key]!).map((_, colour) =>
    colour === mainColourIndex(key, at)
      ? `/static/demo/goods/${key}-${at + 1}.png`
      : `/static/demo/goods/${key}-${at + 1}-${colour + 1}.png`,
  )

const goodsPictures = (kind = '') =>
  Object.fromEntries(goodsCategories.map(({ key }) => [key, series(`goods/${key}${kind}`, 16)])) as Record<GoodsCategory, string[]>

export const demoPictures = {
  goods: goodsPictures(),
  /** The same goods in another setting. */
  goodsViews: goodsPictures('-view'),
  /** The same goods in each of their colours. */
  goodsInColours: Object.fromEntries(
    (Object.keys(goodsColours) as GoodsCategory[]).map((key) => [key, Array.from({ length: 16 }, (_, at) => colourPictures(key, at))]),
  ) as Partial<Record<GoodsCategory, string[][]>>,
  banners: series('banners/home', 5),
  shops: series('shops/shop', 40),
  licences: series('shops/licence', 1),
  /** Pictures of the other documents that merchants hand in. */
  papers: {
    lease: '/static/demo/documents/lease.png',
    food: '/static/demo/documents/food.png',
    medicine: '/static/demo/documents/medicine.png',
    bankAccount: '/static/demo/documents/bank-account.png',
    property: '/static/demo/documents/property.png',
  },
  /** The side with the portrait first. */
  identityCards: ['/static/usedCar/IDCardOpposite.png', '/static/usedCar/IDCardFront.png'],
  dishes: series('dishes/dish', 40),
  medicine: series('medicine/medicine', 12),
  cars: series('cars/car', 24, '-side'),
  houses: series('houses/house', 16),
  rooms: series('houses/room', 14),
  services: series('services/service', 20),
  avatars: series('avatars/avatar', 40),
}

/** Path of the larger picture of a dish or service, which fills the screen's width on its detail page. */
export const largePicturePath = (path: string) =>
  path.replace(/^(\/static\/demo\/(?:takeout|life|dishes)\/[\w-]+)(?<!-large)\.png$/, '$1-large.png')

/** A video of the first product in each of these categories. */
export const demoVideos: Partial<Record<GoodsCategory, string>> = Object.fromEntries(
  ['phones', 'appliances', 'women', 'shoes', 'bags', 'beauty'].map((key) => [key, `/static/demo/videos/${key}.mp4`]),
)
