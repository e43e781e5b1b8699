/*
 * Builds the demo services from the catalogue, along with the menu categories, specifications and
 * promises that they refer to. The tables are linked by ids computed from the shop's id, not by
 * lookups. A change to one id formula therefore has to be repeated wherever that id is computed
 * again.
 */
import { largePicturePath } from '../../../demoPictures'
import { table } from '../../../records'
import type { MenuCategory } from '../../localShops/categories'
import type { DetailRow, MerchantGoods } from '../../localShops/goodsConsole'
import { skuIdOf } from '../../localShops/records'
import type { ShopSpecification } from '../../mall/records/shopSettings'
import { categoryOf, demoShops, servicesOf, type CatalogueEntry, type DemoShop } from './catalogue'

/**
 * `makeTickets` copies `serviceType`, `validDay` (as an end time) and `employeeNum` into each
 * ticket, so later edits here leave existing tickets as they were.
 */
export interface LifeService extends MerchantGoods {
  /** 1 at the shop, 2 at the customer's door. */
  serviceType: 1 | 2
  /** Days for which a ticket can be used. */
  validDay: number
  /**
   * Id of a booking template. Demo services use the shop's id, which is also the id of that shop's
   * standard template in `bookingTemplates`.
   */
  storeAppointmentId: number
  /** How many employees a visit needs. */
  employeeNum: number
  /** Ids of `servicePromises`, joined with ",". */
  prodGuarantee: string
  /** HTML with the detail pictures. */
  brief: string
  notes: DetailRow[]
}

export const servicePromises = [
  { id: 1, serveName: '准时上门', remark: '超过预约时间30分钟未到，可免费取消并获得补偿。' },
  { id: 2, serveName: '不满意重做', remark: '服务后24小时内不满意，免费重新服务一次。' },
  { id: 3, serveName: '实名认证', remark: '服务人员均已通过平台的实名与技能认证。' },
  { id: 4, serveName: '明码标价', remark: '按页面价格收费，现场不加价。' },
  { id: 5, serveName: '意外保障', remark: '服务过程中造成的损失由平台保险赔付。' },
]

/**
 * The Set keeps groups in order of first appearance. Category ids are built from positions in this
 * list, so the order must be the same on every call.
 */
const groupsOf = (shop: DemoShop) => [...new Set(servicesOf(shop).map(({ group }) => group))]

export const lifeCategories = table<MenuCategory>('lifeCategories', () => [
  ...demoShops.flatMap((shop) =>
    groupsOf(shop).map((name, index) => ({ id: shop.id * 100 + index, shopId: shop.id, name, sort: index + 1, status: 4 as const })),
  ),
  { shopId: 1, name: '拒绝往来', sort: 9, status: 3, reason: '分类名称不规范' },
])

/** Every service has the same single specification, with a single value. */
export const lifeProps = table<ShopSpecification>('lifeProps', () =>
  demoShops.map(({ id }) => ({
    id,
    shopId: id,
    propName: '默认',
    sort: 0,
    values: [{ valueId: id, propValue: '默认', pic: '', sort: 0 }],
  })),
)

const detailsOf = ({ serviceType, unit, group }: CatalogueEntry): DetailRow[] => {
  // The text before "·" is the amount and the text after it the people. A unit without "·" leaves
  // `people` undefined, and the staff row is left out.
  const [amount = '', people] = unit.split('·')
  return [
    { title: '服务内容', description: amount },
    ...(people ? [{ title: '服务人员', description: people }] : []),
    { title: '服务方式', description: serviceType === 2 ? '上门服务，工具自带' : '到店出示券码即可' },
    { title: '服务分类', description: group },
  ]
}

const notesOf = ({ serviceType }: CatalogueEntry): DetailRow[] => [
  { title: '使用方法', description: serviceType === 2 ? '购买后在订单中预约上门时间' : '营业时间内到店出示券码' },
  { title: '温馨提示', description: serviceType === 2 ? '请保证服务时家中有人' : '高峰时段可能需要等位' },
]

const DAY = 24 * 3600_000
const STOCK = 500

export const lifeServices = table<LifeService>('lifeServices', ({ schedule }) =>
  demoShops.flatMap((shop) =>
    servicesOf(shop).map((entry, index): LifeService => {
      // The fourth service of shop 2 gets 2003. Ids stay unique as long as a shop has at most 1000
      // services.
      const id = shop.id * 1000 + index
      const { name: prodName, price, picture: pic, serviceType } = entry
      // Services at even positions show a higher former price: a price of 99 gives ceil(123.75) =
      // 124. The others have no `oriPrice` key at all.
      const oriPrice = index % 2 ? {} : { oriPrice: Math.ceil(price * 1.25) }
      // `shopCategoryIds` repeats the id formula of `lifeCategories`, and `properties` pairs the
      // property id with the value id from `lifeProps`, both equal to the shop's id. `createdAt`
      // lies 20 to 69 days back, so `lifeReviews` does not skip these services as too new.
      return {
        id,
        shopId: shop.id,
        prodName,
        pic,
        imgs: pic,
        price,
        ...oriPrice,
        serviceType,
        soldNum: Math.round(260 / (1 + (index % 13)) + ((shop.id * 31 + index * 7) % 40)),
        // One of the demo seller's services is off sale.
        status: shop.id === 1 && index === 11 ? 0 : 1,
        skuList: [
          { id: skuIdOf(id, 0), properties: `${shop.id}:${shop.id};`, skuName: entry.unit, price, ...oriPrice, pic, actualStocks: STOCK },
        ],
        categoryId: categoryOf(shop.kind).id,
        shopCategoryIds: shop.id * 100 + groupsOf(shop).indexOf(entry.group),
        totalStocks: STOCK,
        validDay: [30, 60, 90][index % 3]!,
        storeAppointmentId: shop.id,
        employeeNum: entry.staff,
        prodGuarantee: serviceType === 2 ? '1,3,4' : '3,4',
        brief: `<ul><li type='images'><img src='${largePicturePath(pic)}' width="100%"></li></ul>`,
        details: detailsOf(entry),
        notes: notesOf(entry),
        createdAt: schedule.now() - (20 + (index % 50)) * DAY,
      }
    }),
  ),
)
