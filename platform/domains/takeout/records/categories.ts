import type { MenuKind } from './menus'

export type ShopKind = MenuKind | 'stall' | 'pharmacy'

interface PlatformCategory {
  id: number
  name: string
  picture: string
  kinds: ShopKind[]
}

/** The platform's categories. Each of the five has a page of its own. */
export const platformCategories: (Omit<PlatformCategory, 'kinds'> & { children: PlatformCategory[] })[] = [
  {
    id: 1,
    name: '主食小吃',
    picture: 'noodles-beef',
    children: [
      { id: 11, name: '面条麻辣烫', picture: 'noodles-spicy', kinds: ['noodles', 'malatang'] },
      { id: 12, name: '炒菜盖饭', picture: 'rice-pork', kinds: ['rice', 'hangzhou', 'stall'] },
      { id: 13, name: '饺子粥点', picture: 'dish-5', kinds: ['dumplings', 'breakfast'] },
      { id: 14, name: '汉堡披萨', picture: 'dish-2', kinds: ['burgers', 'pizza'] },
      { id: 15, name: '烧烤龙虾', picture: 'skewers-meat', kinds: ['barbecue', 'crayfish'] },
      { id: 16, name: '寿司轻食', picture: 'dish-4', kinds: ['sushi', 'light'] },
    ],
  },
  {
    id: 2,
    name: '甜点饮品',
    picture: 'cup-pearl',
    children: [
      { id: 21, name: '奶茶果茶', picture: 'cup-grape', kinds: ['milkTea'] },
      { id: 22, name: '咖啡', picture: 'cup-latte', kinds: ['coffee'] },
      { id: 23, name: '蛋糕甜品', picture: 'dish-21', kinds: ['bakery'] },
    ],
  },
  {
    id: 3,
    name: '超市便利',
    picture: 'snacks-1',
    children: [
      { id: 31, name: '零食百货', picture: 'snacks-2', kinds: ['supermarket'] },
      { id: 32, name: '送药上门', picture: 'cold', kinds: ['pharmacy'] },
    ],
  },
  {
    id: 4,
    name: '果蔬生鲜',
    picture: 'fresh-1',
    children: [
      { id: 41, name: '新鲜水果', picture: 'fresh-3', kinds: ['fruit'] },
      { id: 42, name: '蔬菜肉蛋', picture: 'fresh-16', kinds: ['fresh'] },
    ],
  },
  {
    id: 5,
    name: '酒水配送',
    picture: 'drinks-1',
    children: [
      { id: 51, name: '红酒啤酒', picture: 'drinks-2', kinds: ['liquor'] },
      { id: 52, name: '饮料', picture: 'drinks-5', kinds: ['supermarket'] },
    ],
  },
]

const all = platformCategories.flatMap(({ children }) => children)

/** The kinds of shops in a category, which can be one of the five or a subcategory. */
export const kindsIn = (categoryId: number): ShopKind[] =>
  (platformCategories.find(({ id }) => id === categoryId)?.children ?? all.filter(({ id }) => id === categoryId)).flatMap(
    ({ kinds }) => kinds,
  )

export const categoryOf = (kind: ShopKind) => all.find(({ kinds }) => kinds.includes(kind))!

const folders: Record<string, string> = { dish: 'dishes' }

/** The path of a picture. "dish-2" and "fresh-3" are shared with other domains, "noodles-beef" is only for takeout. */
export function pictureOf(key: string): string {
  const [, series, number] = key.match(/^([a-z]+)-(\d+)$/) ?? []
  return series && number ? `/static/demo/${folders[series] ?? 'goods'}/${key}.png` : `/static/demo/takeout/${key}.png`
}
