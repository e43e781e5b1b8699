import { table, type DataContext } from '../../../records'
import type { MenuCategory } from '../../localShops/categories'
import type { DetailRow, MerchantGoods } from '../../localShops/goodsConsole'
import { skuIdOf, type LocalSku } from '../../localShops/records'
import type { ShopSpecification } from '../../mall/records/shopSettings'
import { categoryOf, pictureOf, type ShopKind } from './categories'
import { medicines, type MedicineInsert } from './medicines'
import { choices, menus, stallMenu } from './menus'
import { listDemoShops, takeoutShops, variantOf } from './shops'

export interface TakeoutGoods extends MerchantGoods {
  /** The price in the merchant's form. `price` is what buyers see and pay. */
  typedPrice?: number
  /** Yuan. */
  packFee: number
  offlineVerification: 0 | 1
  /** A delivery fee template of its own; 0 for the shop's. */
  storeDeliveryId: number
  /** "1" needs a prescription, "2" does not; absent for food. */
  medicineType?: '1' | '2'
  /** The rows of the package insert as JSON text, as the console sends them. */
  content?: string
  indicationTags?: string[]
  insert?: MedicineInsert
}

interface MenuEntry {
  group: string
  name: string
  price: number
  picture: string
  choices: string[]
  medicine?: (typeof medicines)[number]
}

/** The platform's category "饮料". */
const DRINKS = 52

const isFood = (kind: ShopKind) => !['pharmacy', 'supermarket', 'liquor', 'fruit', 'fresh'].includes(kind)

function readMenu(kind: ShopKind): MenuEntry[] {
  if (kind === 'pharmacy') return medicines.map((medicine) => ({ ...medicine, picture: medicine.picture, choices: [], medicine }))
  let group = ''
  return (kind === 'stall' ? stallMenu : menus[kind])
    .trim()
    .split('\n')
    .flatMap((line) => {
      const [name = '', price, picture = '', ...names] = line.split(' ')
      if (price) return [{ group, name, price: Number(price), picture, choices: names }]
      group = name
      return []
    })
}

/** Shops of a kind sell most of the same goods, at slightly different prices. */
function menuOf(shopId: number, kind: ShopKind): MenuEntry[] {
  const variant = variantOf(shopId)
  return readMenu(kind)
    .filter((_, index) => !variant || index % 6 !== variant)
    .map((entry) => ({ ...entry, price: entry.price + (variant && entry.price > 10 ? variant * 1.5 - 2 : 0) }))
}

const groupsOf = (shopId: number, kind: ShopKind) => [...new Set(menuOf(shopId, kind).map(({ group }) => group))]
const choicesOf = (shopId: number, kind: ShopKind) => [...new Set(menuOf(shopId, kind).flatMap((entry) => entry.choices))]

export const shopCategories = table<MenuCategory>('shopCategories', ({ db }) => [
  ...listDemoShops({ db }).flatMap(({ id, kind }) =>
    groupsOf(id, kind).map((name, index) => ({ id: id * 100 + index, shopId: id, name, sort: index + 1, status: 4 as const })),
  ),
  { shopId: 1, name: '拒绝外带', sort: 9, status: 3, reason: '分类名称不规范' },
])

const propIdOf = (shopId: number, index: number) => shopId * 100 + index

export const shopProps = table<ShopSpecification>('shopProps', ({ db }) =>
  listDemoShops({ db }).flatMap(({ id, kind }) =>
    choicesOf(id, kind).map((propName, index) => ({
      id: propIdOf(id, index),
      shopId: id,
      propName,
      sort: index + 1,
      values: choices[propName]!.map(([propValue], at) => ({ valueId: propIdOf(id, index) * 100 + at, propValue, pic: '', sort: at })),
    })),
  ),
)

const toPrice = (yuan: number) => Math.round(yuan * 100) / 100

/** One specification for each combination of the choices; the first choice varies slowest. */
function combine(entry: MenuEntry, shopId: number, goodsId: number, shopChoices: string[]): LocalSku[] {
  let combinations = [{ properties: '', names: [] as string[], price: entry.price }]
  for (const choice of entry.choices) {
    const propId = propIdOf(shopId, shopChoices.indexOf(choice))
    combinations = combinations.flatMap((combination) =>
      choices[choice]!.map(([name, extra = 0, times = 1], at) => ({
        properties: `${combination.properties}${propId}:${propId * 100 + at};`,
        names: [...combination.names, name],
        price: toPrice(combination.price * times + extra),
      })),
    )
  }
  return combinations.map(({ properties, names, price }, index) => ({
    id: skuIdOf(goodsId, index),
    properties,
    skuName: names.join(' ') || '标准',
    price,
    pic: pictureOf(entry.picture),
    actualStocks: 300,
    weight: 0.4,
  }))
}

const detailsOf = (kind: ShopKind, { group, medicine }: MenuEntry): DetailRow[] =>
  medicine
    ? [
        { title: '规格', description: medicine.insert.specification },
        { title: '有效期', description: medicine.insert.shelfLife },
      ]
    : isFood(kind)
      ? [
          { title: '分类', description: group },
          { title: '制作', description: '接单后现做' },
          { title: '温馨提示', description: '送到后请尽快享用，口感最佳' },
        ]
      : [
          { title: '分类', description: group },
          { title: '储存', description: '请置于阴凉干燥处' },
        ]

/** Goods of the demo seller that are refused or off sale. */
const offTheShelf: Record<number, Pick<TakeoutGoods, 'status' | 'reason'>> = {
  1008: { status: 2, reason: '商品信息与图片不符' },
  1012: { status: 0 },
}

export const takeoutGoods = table<TakeoutGoods>('takeoutGoods', ({ db, schedule }) =>
  listDemoShops({ db }).flatMap(({ id: shopId, kind }) => {
    const groups = groupsOf(shopId, kind)
    const shopChoices = choicesOf(shopId, kind)
    return menuOf(shopId, kind).map((entry, index): TakeoutGoods => {
      const id = shopId * 1000 + index
      const skuList = combine(entry, shopId, id, shopChoices)
      const { price } = skuList[0]!
      return {
        id,
        shopId,
        shopCategoryIds: shopId * 100 + groups.indexOf(entry.group),
        prodName: entry.name,
        pic: pictureOf(entry.picture),
        imgs: pictureOf(entry.picture),
        categoryId: kind === 'supermarket' && entry.group === '饮料' ? DRINKS : categoryOf(kind).id,
        price,
        ...(index % 3 === 0 && price > 10 && { oriPrice: Math.ceil(price * 1.2) }),
        soldNum: Math.round(420 / (1 + (index % 17)) + ((shopId * 37 + index * 11) % 60)),
        totalStocks: 300,
        packFee: isFood(kind) ? (price > 15 ? 1 : 0.5) : 0,
        offlineVerification: 0,
        storeDeliveryId: 0,
        status: 1,
        ...offTheShelf[id],
        skuList,
        details: detailsOf(kind, entry),
        ...(entry.medicine && {
          medicineType: entry.medicine.needsPrescription ? '1' : '2',
          indicationTags: entry.medicine.tags,
          insert: entry.medicine.insert,
        }),
        createdAt: schedule.now() - (30 + (index % 40)) * 24 * 3600_000,
      }
    })
  }),
)

/** What people search for: the best-selling dishes, and the shops. */
export function takeoutSearchNames({ db }: Pick<DataContext, 'db'>): string[] {
  const dishes = db(takeoutGoods)
    .list({ status: 1 })
    .sort((a, b) => b.soldNum - a.soldNum)
    .map(({ prodName }) => prodName.replace(/[（ ].*$/, ''))
  const shops = db(takeoutShops).list({ isAuditing: 2 })
  return [...new Set([...dishes, ...shops.map(({ businessName }) => businessName)])]
}
