import type { BasketGroup, BasketItem } from '@/api/basket'
import type { DealerBasketItem, PriceZone } from '@/api/dealer'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import { bandOfGoods, priceBands } from '../lifecycle/agency'
import { ON_SALE, products, shops, type Product } from '../records/goods'
import { dealers, showWarehouse, warehouseStores } from '../records/stores'
import { basketRows, type BasketRow } from '../records/orders'
import { findSku, catalogues, type GoodsKind } from '../records/skus'

const prefixes: Record<GoodsKind, string> = { mall: '/product/basket', warehouse: '/warehouse/basket', dealer: '/dealer/basket' }

/** Each kind of goods has its own basket, shared by all its shops. */
export function baskets(platform: Platform) {
  for (const kind of Object.keys(prefixes) as GoodsKind[]) serveBasket(platform, kind)
}

function serveBasket(platform: Platform, kind: GoodsKind) {
  const { api, db } = platform
  const prefix = prefixes[kind]
  const ownRows = (userId: number, ids?: string[]) =>
    db(basketRows).list((row) => row.kind === kind && row.userId === userId && (!ids || ids.includes(String(row.id))))

  const findShop = (id: number) => {
    const store = kind === 'warehouse' ? db(warehouseStores).get(id) : undefined
    return store ? showWarehouse(store) : db(shops).get(id)
  }

  function needSku(skuId: number, count: number) {
    const found = findSku(platform, kind, skuId)
    if (found?.product.status !== ON_SALE) throw refuse('商品已下架')
    if (!Number.isInteger(count) || count < 1) throw refuse('购买数量不正确')
    return found
  }

  const toItem = (row: BasketRow, { prodName, shopId, status }: Product): BasketItem => ({
    basketId: row.id,
    prodId: row.prodId,
    prodName,
    shopId,
    skuId: row.skuId,
    basketCount: row.count,
    checked: row.isChecked ? 1 : 0,
    sku: (status === ON_SALE && findSku(platform, kind, row.skuId)?.sku) || null,
  })

  // The agency basket is grouped by price band, and leaves out goods that are no longer on sale.
  if (kind === 'dealer')
    api.post(`${prefix}/list`, 'user', ({ user }) => {
      const items = ownRows(user.id).flatMap((row): DealerBasketItem[] => {
        const product = db(products).get(row.prodId)
        const item = product && toItem(row, product)
        return item?.sku ? [{ ...item, regionId: bandOfGoods(platform, row.prodId, 0).id }] : []
      })
      return ok<PriceZone[]>(priceBands.map(({ id, amount }) => ({ id, amount, baskets: items.filter(({ regionId }) => regionId === id) })))
    })
  else
    api.post(`${prefix}/list`, 'user', ({ user, text, number }) => {
      const groups = new Map<number, BasketGroup>()
      for (const row of ownRows(user.id).reverse()) {
        const product = db(catalogues[kind].goods).get(row.prodId)
        const shop = product && findShop(product.shopId)
        if (!shop || (number('shopId') && shop.id !== number('shopId'))) continue
        if (!product.prodName.toLowerCase().includes(text('keywords').toLowerCase())) continue
        const group = groups.get(shop.id) ?? { shop, baskets: [] }
        groups.set(shop.id, group)
        group.baskets.push(toItem(row, product))
      }
      return ok([...groups.values()])
    })

  api.post(`${prefix}/add`, 'user', ({ user, text, number }) => {
    if (kind === 'dealer' && db(dealers).get(user.id)?.status !== 1) throw refuse('您还不是产品代理')
    const skuId = number('skuId')
    const { product, storedSku } = needSku(skuId, number('basketCount'))
    const same = ownRows(user.id).find((row) => row.skuId === skuId)
    const count = number('basketCount') + (same?.count ?? 0)
    if (!storedSku.actualStocks) throw refuse('商品库存不足')
    if (count > storedSku.actualStocks) throw refuse(`库存仅剩${storedSku.actualStocks}件${same ? `，购物车中已有${same.count}件` : ''}`)
    const row = same ?? db(basketRows).add({ kind, userId: user.id, prodId: product.id, skuId, count, isChecked: false })
    row.count = count
    // The sale is credited to whoever has recommended the goods last.
    const origin = { showcaseId: text('showcaseId'), liveId: text('liveId') }
    if (origin.showcaseId || origin.liveId) row.origin = origin
    return ok(null, '添加购物车成功')
  })

  api.post(`${prefix}/update`, 'user', ({ user, number }) => {
    const row = db(basketRows).need(number('basketId'), '购物车中没有该商品', { kind, userId: user.id })
    const skuId = number('skuId') || row.skuId
    const { product, storedSku } = needSku(skuId, number('basketCount'))
    if (product.id !== row.prodId) throw refuse('该规格不属于此商品')
    const same = ownRows(user.id).find((other) => other !== row && other.skuId === skuId)
    if (same) db(basketRows).remove(same.id)
    const count = number('basketCount') + (same?.count ?? 0)
    // Sold-out goods keep their count until they are back in stock.
    Object.assign(row, { skuId, count: Math.min(count, storedSku.actualStocks || count) })
    return ok(null)
  })

  const change = (action: string, apply: (row: BasketRow) => void) =>
    api.post(`${prefix}/${action}`, 'user', ({ user, list }) => {
      ownRows(user.id, list('ids')).forEach(apply)
      return ok(null)
    })
  change('check', (row) => (row.isChecked = true))
  change('unCheck', (row) => (row.isChecked = false))
  change('del', ({ id }) => db(basketRows).remove(id))
}
