import type { OwnerPapers } from '@/api/shops'
import { demoPictures, largePicturePath } from '../../../demoPictures'
import { table, type DataContext } from '../../../records'
import { demoPosition } from '../../localShops/nearby'
import type { LocalShop } from '../../localShops/records'
import { demoUser } from '../../people/records'
import { categoryOf, pictureOf, type ShopKind } from './categories'

/** 1 delivered by the platform's rider, 2 delivered by the shop, 3 collected by the buyer. */
export type TransType = 1 | 2 | 3

/** `businessType` is "1" for food and "2" for a pharmacy. */
export interface TakeoutShop extends LocalShop, Partial<OwnerPapers> {
  kind: ShopKind
  /** The minimum order in yuan. */
  moq: number | string
  /** The shop's delivery fee template. */
  delivertyId: number
  transTypes: TransType[]
  // What the owner has sent with the application.
  licenseCAddress?: string
  licenseBusinessScope?: string
  foodLicense?: string
}

const ALWAYS = '00:00-24:00'

/** Name, kind, minimum order, and opening hours unless the shop never closes. The first belongs to the demo seller. */
const lines = `
林夏的小厨房 rice 20
老街片儿川面馆 noodles 15
湖畔人家杭帮菜 hangzhou 40 10:30-21:30
蜀小碗麻辣烫 malatang 20
一品饺子馆 dumplings 18
千味大排档 stall 20
青柠奶茶铺 milkTea 15
云上咖啡 coffee 18 07:30-22:00
安心大药房 pharmacy 15
炭火记烧烤 barbecue 30
麦田汉堡 burgers 20
鲜果集 fruit 20
樱町寿司 sushi 35 10:00-21:30
邻里便利超市 supermarket 15
小满烘焙 bakery 25 08:00-21:00
早安粥铺 breakfast 12
虾小霸龙虾馆 crayfish 60
窑火披萨 pizza 39
轻盈沙拉 light 25
康宁药房 pharmacy 20
菜篮子生鲜 fresh 25 06:30-21:00
酒拾光 liquor 50
阿婆牛肉面 noodles 15
米多多盖饭 rice 18
茶屿手作茶 milkTea 16
金牌小笼 dumplings 15 06:30-20:30
江南春小馆 hangzhou 35 10:30-21:00
川香冒菜 malatang 22
半山咖啡馆 coffee 20 08:00-21:30
脆皮炸鸡屋 burgers 20
仁和堂大药房 pharmacy 15
串门烤串 barbecue 28 16:00-02:00
果然新鲜 fruit 19
甜橙蛋糕店 bakery 30 09:00-21:00
巷口早餐车 breakfast 10 05:30-13:00
一碗山野面 noodles 16
柴火小炒饭 rice 17
桃子家果茶 milkTea 15
石库门本帮菜 hangzhou 45 10:30-21:30
番茄麻辣烫 malatang 19
手心饺子 dumplings 16
小镇披萨房 pizza 45 10:00-22:00
海町定食屋 sushi 38 10:30-21:00
绿叶能量碗 light 28 09:30-20:30
百姓缘药店 pharmacy 12
天天便利店 supermarket 12
田园到家 fresh 30 07:00-20:00
微醺酒窖 liquor 60 11:00-24:00
龙门虾客 crayfish 68 15:00-02:00
豆豆咖啡车 coffee 15 07:00-19:00
花开牛奶冰 bakery 18
城北汉堡工坊 burgers 25
健民药房 pharmacy 18 08:00-22:00`

export const demoShops = lines
  .trim()
  .split('\n')
  .map((line, index) => {
    const [businessName = '', kind = '', moq = '', workTime = ALWAYS] = line.split(' ')
    return { id: index + 1, businessName, kind: kind as ShopKind, moq: Number(moq), workTime }
  })

/** The shop's number among those of its kind, from 0. Menus and prices vary with it. */
export const variantOf = (shopId: number) => {
  const { kind } = demoShops[shopId - 1]!
  return demoShops.slice(0, shopId - 1).filter((shop) => shop.kind === kind).length
}

export const frontPicture = (shopId: number) => `/static/demo/takeout/front-${shopId}.png`
export const interiorPicture = (kind: ShopKind) => `/static/demo/takeout/inside-${kind}.png`

export const takeoutShops = table<TakeoutShop>('takeoutShops', () =>
  demoShops.map((shop, index) => ({
    ...shop,
    ...demoPosition(index),
    ownerId: index ? 0 : demoUser.seller,
    businessType: shop.kind === 'pharmacy' ? '2' : '1',
    logoPic: pictureOf(logoOf(shop.kind, variantOf(shop.id))),
    // Enlarged, the picture of a medicine box would only show part of a word.
    background: shop.kind === 'pharmacy' ? interiorPicture(shop.kind) : largePicturePath(pictureOf(categoryOf(shop.kind).picture)),
    isAuditing: 2,
    delivertyId: shop.id * 10,
    transTypes: index === 0 || shop.kind === 'fresh' ? [2, 3] : [1, 3],
    // No real phone number has this prefix.
    phone: `000-2${String(index).padStart(6, '0')}`,
    licenseImageId: demoPictures.licences[0]!,
    foodLicense: shop.kind === 'pharmacy' ? demoPictures.papers.medicine : demoPictures.papers.food,
    imgFront: frontPicture(shop.id),
    imgLobby: interiorPicture(shop.kind),
    ...(index === 0 && {
      licenseCAddress: '浙江省杭州市西湖区',
      address: '文三路478号华星时代广场2楼',
      storeOwer: '林夏',
      storeOwerCard: '330106199003070028',
      bankName: '招商银行',
      bankAccountName: '林夏',
      bankCAccount: '6225880100001234',
    }),
  })),
)

/** Only the demo shops. Users may have opened others before a table creates its demo records. */
export const listDemoShops = ({ db }: Pick<DataContext, 'db'>) => db(takeoutShops).list(({ id }) => id <= demoShops.length)

const logos: Record<ShopKind, string> = {
  noodles: 'noodles-greens noodles-beef noodles-egg',
  rice: 'rice-beef rice-chicken rice-fried',
  hangzhou: 'fry-ribs soup-fish fry-seafood',
  stall: 'fry-beef',
  dumplings: 'dish-5 soup-wonton dish-5',
  malatang: 'soup-hot noodles-spicy soup-hot',
  barbecue: 'skewers-meat skewers-chicken',
  crayfish: 'fry-crayfish dish-34',
  burgers: 'dish-2 dish-14 dish-12',
  pizza: 'dish-3 dish-8',
  sushi: 'dish-4 rice-eel',
  light: 'dish-17 dish-10',
  breakfast: 'soup-porridge dish-31',
  milkTea: 'cup-lemon cup-cheese cup-peach',
  coffee: 'cup-latte cup-coffee dish-40',
  bakery: 'dish-40 dish-21 soup-milk',
  fruit: 'fresh-1 fresh-3',
  fresh: 'fresh-16 fresh-13',
  supermarket: 'snacks-1 snacks-5',
  liquor: 'drinks-1 drinks-4',
  pharmacy: 'vitamin iodine band cold mask',
}

function logoOf(kind: ShopKind, variant: number) {
  const keys = logos[kind].split(' ')
  return keys[variant % keys.length]!
}
