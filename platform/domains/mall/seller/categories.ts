import type { CommonCategory, MerchantService, SellerCategory } from '@/api/storeGoods'
import type { Platform } from '../../../platform'
import { ok } from '../../../replies'
import { categories, type Category } from '../records/goods'
import type { StoreConsole } from './consoles'

/** A category with its parents, from the top level down. */
export function categoryPath(db: Platform['db'], id: number): Category[] {
  const category = db(categories).get(id)
  return category ? [...categoryPath(db, category.parentId), category] : []
}

/** In percent. Lower for the first three categories, whose goods are expensive. */
export const maxCommission = (categoryId: number) => (categoryId < 40000 ? 10 : 20)

const promises: MerchantService[] = [
  { id: 1, serveName: '七天无理由退货', remark: '签收之日起七天内，商品完好即可申请退货。' },
  { id: 2, serveName: '48小时发货', remark: '付款后48小时内发出商品。' },
  { id: 3, serveName: '正品保证', remark: '商品均为正品，假一赔十。' },
  { id: 4, serveName: '破损包赔', remark: '运输途中破损，签收后48小时内联系商家可获赔付。' },
  { id: 5, serveName: '赠送运费险', remark: '退货时由保险承担寄回的运费。' },
]

const all = <Row>(rows: Row[]) => ({ code: 200, msg: '查询成功', rows, total: rows.length })
const MAX_COMMON_CATEGORIES = 6

/** The categories that sellers can file goods under, and the services they can promise. */
export function serveGoodsCategories({ storeApi, db }: Platform, { kind, role, prefix, goods }: StoreConsole) {
  const below = (parentId: number) =>
    all(
      db(categories)
        .list({ parentId })
        .map(({ id, categoryName }): SellerCategory => ({ categoryId: id, categoryName, parentId })),
    )

  storeApi.get(`${prefix}/goods/category/categoryList`, role, () => below(0))
  storeApi.get(`${prefix}/goods/category/childCategoryList`, role, ({ number }) => below(number('parentId') || -1))
  storeApi.get(`${prefix}/store/merchantServices/list`, role, () => all(promises))

  storeApi.get(`${prefix}/store/storeCategory/list`, role, ({ shopId }) => {
    // Paths of a warehouse start with "全部" and end at the second level, so that the seller still chooses the third.
    const toPath = (id: number) => {
      const path = categoryPath(db, id)
      return kind === 'mall' ? path : [{ id: 0, categoryName: '全部' }, ...path.slice(0, 2)]
    }
    const paths = db(goods)
      .list({ shopId })
      .map(({ categoryId }) => toPath(categoryId))
    const used = new Map(paths.map((path) => [path.at(-1)!.id, path]))
    return all(
      [...used].slice(0, MAX_COMMON_CATEGORIES).map(([id, path]): CommonCategory => ({
        id,
        categoryIds: path.map((one) => one.id).join('>'),
        categoryNames: path.map(({ categoryName }) => categoryName).join('>'),
      })),
    )
  })

  if (kind === 'mall') storeApi.get('/store/goods/prod/maxCommission', role, ({ number }) => ok(maxCommission(number('categoryId'))))
}
