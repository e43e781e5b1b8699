import type { LocalOrder, LocalOrderChild } from '@/api/localOrders'
import { readJsonText } from '@/core/jsonText'
import { dataOf, isSameId, succeeds, type ApiResponse, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import type { BasketServer } from '../cart/basket'

type Line = Pick<LocalOrderChild, 'prodId' | 'goodsInfo'>

const isRowOf = ({ prodId, goodsInfo }: Line) => {
  const skuId = readJsonText<{ skuId?: Id }>(goodsInfo)?.skuId
  return (row: { prodId: Id; skuId: Id }) => (skuId ? isSameId(row.skuId, skuId) : isSameId(row.prodId, prodId))
}

/** Puts the goods of an order back into the shop's basket, opens the shop, and names the goods that are no longer sold. */
export async function reorder(order: LocalOrder, request: Promise<ApiResponse>, baskets: BasketServer, openStore: () => unknown) {
  const isStillHere = nav.rememberPage()
  if (!(await succeeds(request))) return
  const groups = await dataOf(baskets.list({ shopId: order.storeId }), { quiet: true })
  if (!isStillHere()) return
  openStore()
  const rows = groups?.[0]?.baskets.filter(({ sku }) => sku)
  const unavailable = rows ? order.orderChildList.filter((line) => !rows.some(isRowOf(line))) : []
  if (unavailable.length) toast(`${unavailable.map(({ prodName }) => `“${prodName}”`).join('、')}已下架或售罄，未加入购物车`, 4000)
}
