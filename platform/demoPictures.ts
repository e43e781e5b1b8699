// Paths of the pictures that demo records show. "npm run pictures" draws the files.

/** The mall's goods categories: the key of their pictures and their name. */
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

const series = (name: string, count: number) =>
  Array.from({ length: count }, (_, index) => `/static/demo/${name}-${index + 1}.png`)

const ofGoods = (kind = '') =>
  Object.fromEntries(goodsCategories.map(({ key }) => [key, series(`goods/${key}${kind}`, 16)])) as Record<GoodsCategory, string[]>

export const demoPictures = {
  goods: ofGoods(),
  /** The same goods in another setting. */
  goodsViews: ofGoods('-view'),
  banners: series('banners/home', 5),
  shops: series('shops/shop', 40),
  licences: series('shops/licence', 1),
  dishes: series('dishes/dish', 40),
  medicine: series('medicine/medicine', 12),
  cars: series('cars/car', 24),
  houses: series('houses/house', 16),
  rooms: series('houses/room', 14),
  services: series('services/service', 20),
  avatars: series('avatars/avatar', 40),
}

/** A video of each of these categories' first goods. */
export const demoVideos: Partial<Record<GoodsCategory, string>> = Object.fromEntries(
  ['phones', 'appliances', 'women', 'shoes', 'bags', 'beauty'].map((key) => [key, `/static/demo/videos/${key}.mp4`]),
)
