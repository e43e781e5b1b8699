import type { Platform } from '../../platform'
import { ok, refuse, Refusal } from '../../replies'
import { findSku, localBaskets, type BasketRow, type Family, type LocalShop } from './records'
import { readPlace } from './nearby'

const MAX_QUANTITY = 999

/** Baskets. Each shop has its own; the app reads one of them, or all. */
export function serveBaskets(platform: Platform, family: Family) {
  const { api, db } = platform
  const { name, prefix } = family

  const ownRows = (userId: number, shopId = 0) =>
    db(localBaskets).list((row) => row.family === name && row.userId === userId && (!shopId || row.shopId === shopId))

  function needSku(skuId: number, count: number, needsStock = true) {
    const found = findSku(platform, family, skuId)
    const shop = found && db(family.shops).get(found.goods.shopId)
    if (found?.goods.status !== 1 || shop?.isAuditing !== 2) throw refuse('商品已下架')
    if (!Number.isInteger(count) || count < 1 || count > MAX_QUANTITY) throw refuse('购买数量不正确')
    if (needsStock && count > found.sku.actualStocks) throw refuse(`“${found.goods.prodName}”库存不足`)
    return found
  }

  /** Adds to the basket, with one row for each specification. */
  function addToBasket(userId: number, skuId: number, count: number) {
    const existingRow = db(localBaskets).find({ family: name, userId, skuId })
    const { goods } = needSku(skuId, (existingRow?.count ?? 0) + count)
    if (existingRow) existingRow.count += count
    else db(localBaskets).add({ family: name, userId, shopId: goods.shopId, skuId, count })
  }

  const showRow = ({ id, skuId, count, shopId }: BasketRow) => {
    const found = findSku(platform, family, skuId)
    if (found?.goods.status !== 1) return []
    const { goods, sku } = found
    return [
      {
        basketId: id,
        prodId: goods.id,
        prodName: goods.prodName,
        shopId,
        skuId,
        basketCount: count,
        sku: { ...sku, prodId: goods.id, prodName: goods.prodName },
        product: family.showBasketGoods(goods),
      },
    ]
  }

  api.post(`${prefix}/basket/list`, 'user', (call) => {
    const own = ownRows(call.user.id, call.number('shopId'))
    const shopIds = [...new Set(own.map(({ shopId }) => shopId))].sort((a, b) => a - b)
    const groups = shopIds.flatMap((shopId) => {
      const shop = db(family.shops).get(shopId) as LocalShop
      const baskets = own.filter((row) => row.shopId === shopId).flatMap(showRow)
      return baskets.length ? [{ shop: { id: shopId, ...family.showShop(platform, shop, readPlace(call)) }, baskets }] : []
    })
    return ok(groups)
  })

  api.post(`${prefix}/basket/add`, 'user', ({ user, number }) => {
    addToBasket(user.id, number('skuId'), number('basketCount') || 1)
    return ok(null)
  })

  api.post(`${prefix}/basket/update`, 'user', ({ user, text, number }) => {
    const row = db(localBaskets).need(text('basketId'), '购物车中没有此商品', { family: name, userId: user.id })
    const skuId = number('skuId') || row.skuId
    // The stock may have become smaller than the row, which can then still be reduced.
    const isReduced = skuId === row.skuId && number('basketCount') < row.count
    if (needSku(skuId, number('basketCount'), !isReduced).goods.shopId !== row.shopId) throw refuse('商品规格不存在')
    db(localBaskets).removeAll((other) => other !== row && other.family === name && other.userId === user.id && other.skuId === skuId)
    Object.assign(row, { skuId, count: number('basketCount') })
    return ok(null)
  })

  api.post(`${prefix}/basket/del`, 'user', ({ user, list }) => {
    const ids = list('ids')
    db(localBaskets).removeAll((row) => row.family === name && row.userId === user.id && ids.includes(String(row.id)))
    return ok(null)
  })

  /** Puts the goods of an earlier order into the basket again, as far as they are still sold. */
  return function refillBasket(userId: number, lines: { skuId: number; num: number }[]) {
    const wereAdded = lines.map(({ skuId, num }) => {
      try {
        addToBasket(userId, skuId, num)
        return true
      } catch (error) {
        if (error instanceof Refusal) return false
        throw error
      }
    })
    if (!wereAdded.includes(true)) throw refuse('商品已下架或售罄')
  }
}
