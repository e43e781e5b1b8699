import type { SellerCategory } from '@/api/takeoutSellerGoods'
import type { Platform } from '../../platform'
import type { TableDefinition } from '../../records'
import { ok, refuse, rows } from '../../replies'
import type { Role } from '../../tokens'

/** A category of a shop's menu, or an application to change one. */
export interface MenuCategory {
  id: number
  shopId: number
  name: string
  sort: number
  /** 4 in use, 1 under review, 3 refused. */
  status: 1 | 3 | 4
  /** The category that an application wants to change. */
  targetId?: number
  oldName?: string
  /** Whether the application is to delete the category. */
  isDeletion?: boolean
  reason?: string
}

interface CategoryConsoleOptions {
  table: TableDefinition<MenuCategory>
  role: Role
  /** Path prefix of its endpoints, such as "/city-store/shopProdCategory". */
  base: string
  /** Whether the category contains goods. */
  isUsed: (categoryId: number) => boolean
}

const REVIEW_DELAY = 5000

const toRow = (category: MenuCategory): SellerCategory => ({
  shopCategoryId: category.id,
  storeId: category.shopId,
  parentId: 0,
  shopCategoryName: category.name,
  sort: category.sort,
  status: category.status,
  oldShopCategoryName: category.targetId ? (category.oldName ?? '') : '',
  newShopCategoryName: category.isDeletion ? '删除' : category.name,
  reason: category.reason ?? '',
})

/** Merchants apply for changes of their categories. The simulated operator refuses names that contain "拒绝". */
export function serveCategoryConsole({ storeApi, db, schedule }: Platform, { table, role, base, isUsed }: CategoryConsoleOptions) {
  function review(application: MenuCategory) {
    schedule.after(REVIEW_DELAY, () => {
      if (application.name.includes('拒绝')) return Object.assign(application, { status: 3, reason: '分类名称不规范' })
      if (!application.targetId) return Object.assign(application, { status: 4 })
      const category = db(table).get(application.targetId)
      db(table).remove(application.id)
      if (!application.isDeletion) return category && Object.assign(category, { name: application.name, sort: application.sort })
      // Goods may have been added to the category during the review.
      if (!isUsed(application.targetId)) db(table).remove(application.targetId)
    })
  }

  function readName(text: string) {
    if (!text || text.length > 30) throw refuse('请输入1-30个字符的分类名称')
    return text
  }

  storeApi.get(`${base}/list`, role, (call) => {
    const own = db(table).list(({ shopId, status }) => shopId === call.shopId && (!call.text('status') || status === call.number('status')))
    return rows(
      own.sort((a, b) => a.sort - b.sort),
      call,
      toRow,
    )
  })

  storeApi.get(`${base}/:id`, role, ({ shopId, text }) => ok(toRow(db(table).need(text('id'), '分类不存在', { shopId }))))

  storeApi.post(`${base}/add`, role, ({ shopId, text, number }) => {
    const name = readName(text('shopCategoryName'))
    if (db(table).find({ shopId, name })) throw refuse('分类名称已存在')
    review(db(table).add({ shopId, name, sort: number('sort'), status: 1 }))
    return ok(null, '申请成功')
  })

  storeApi.post(`${base}/update`, role, ({ shopId, text, number }) => {
    const category = db(table).need(text('shopCategoryId'), '分类不存在', { shopId, status: 4 })
    if (db(table).find({ targetId: category.id, status: 1 })) throw refuse('该分类的修改正在审核中')
    const isDeletion = text('isDel') === '1'
    if (isDeletion && isUsed(category.id)) throw refuse('分类下还有商品，不能删除')
    const application = { shopId, targetId: category.id, oldName: category.name, status: 1 as const }
    const wanted = isDeletion
      ? { name: category.name, sort: category.sort, isDeletion }
      : { name: readName(text('newShopCategoryName')), sort: number('sort') }
    review(db(table).add({ ...application, ...wanted }))
    return ok(null, '申请成功')
  })
}
