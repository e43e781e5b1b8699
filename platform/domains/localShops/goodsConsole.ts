import { largePicturePath } from '../../demoPictures'
import type { Platform } from '../../platform'
import type { TableDefinition } from '../../records'
import { ok, refuse, rows } from '../../replies'
import type { Call } from '../../routes'
import type { Role } from '../../tokens'
import type { LocalGoods } from './records'

/** A line of a description. */
export interface DetailRow {
  title: string
  description: string
}

/** Goods as their merchant manages them. `status`: 0 off sale, 1 on sale, 2 refused, 3 under review. */
export interface MerchantGoods extends LocalGoods {
  /** Picture addresses joined with ",". */
  imgs: string
  /** Id of the platform's category. */
  categoryId: number
  totalStocks: number
  details: DetailRow[]
  /** Why they were refused. */
  reason?: string
  createdAt: number
}

interface GoodsConsoleOptions<Goods extends MerchantGoods> {
  table: TableDefinition<Goods>
  role: Role
  /** Path prefix of its endpoints, such as "/wmstore/takeout". */
  base: string
  /** Goods as the console reads them. */
  show: (goods: Goods) => object
}

const REVIEW_DELAY = 5000

export const readDetailRows = (sent: unknown): DetailRow[] =>
  (Array.isArray(sent) ? sent : []).map((entry) => {
    const { title, description } = Object(entry) as Record<string, unknown>
    return { title: String(title ?? ''), description: String(description ?? '') }
  })

export const toDetailRows = ({ id, details }: Pick<MerchantGoods, 'id' | 'details'>) =>
  details.map((row, index) => ({ ...row, id: id * 100 + index, prodId: id }))

/** Goods in the merchant's console: lists, descriptions, and the review before they go on sale. */
export function goodsConsole<Goods extends MerchantGoods>(
  { storeApi, db, schedule }: Platform,
  { table, role, base, show }: GoodsConsoleOptions<Goods>,
) {
  function need(shopId: number, id: string) {
    const goods = db(table).get(id)
    if (goods?.shopId !== shopId) throw refuse('商品不存在')
    return goods
  }
  const needGoods = ({ shopId, text }: Call) => need(shopId, text('prodId'))

  storeApi.get(`${base}/prod/list`, role, (call) => {
    const { shopId, text, number } = call
    // The list of goods off sale also shows those under review.
    const statuses = text('status') === '0' ? [0, 3] : [number('status')]
    const found = db(table).list(
      (goods) =>
        goods.shopId === shopId &&
        (!text('status') || statuses.includes(goods.status)) &&
        (!number('shopCategoryIds') || goods.shopCategoryIds === number('shopCategoryIds')) &&
        goods.prodName.toLowerCase().includes(text('prodName').toLowerCase()),
    )
    return rows(
      found.sort((a, b) => b.createdAt - a.createdAt),
      call,
      show,
    )
  })

  storeApi.get(`${base}/prod/:prodId`, role, (call) => {
    const goods = needGoods(call)
    return ok({ ...show(goods), pic: largePicturePath(goods.pic) })
  })

  storeApi.get(`${base}/ProdDetailsDescription/list`, role, (call) => rows(toDetailRows(needGoods(call)), { ...call, pageSize: 1000 }))

  storeApi.post(`${base}/ProdDetailsDescription/addOrUpdate`, role, ({ shopId, body }) => {
    const { list } = Object(body) as { list?: { prodId?: unknown }[] }
    const goodsId = Array.isArray(list) ? list.find((row) => row?.prodId)?.prodId : undefined
    need(shopId, String(goodsId)).details = readDetailRows(list)
    return ok(null, '保存成功')
  })

  /** Takes goods off sale during the simulated review, which refuses names that contain "拒绝". */
  function review(goods: Goods) {
    Object.assign(goods, { status: 3, reason: '' })
    schedule.after(REVIEW_DELAY, () => {
      if (goods.status !== 3) return
      const isRefused = goods.prodName.includes('拒绝')
      Object.assign(goods, { status: isRefused ? 2 : 1, reason: isRefused ? '商品信息与图片不符' : '' })
    })
  }

  return { needGoods, review }
}
