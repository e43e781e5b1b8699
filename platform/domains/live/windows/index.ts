import type { ShowcaseBalance, ShowcaseEarning, ShowcaseEntry, ShowcaseGoodsDetail, UserShowcaseGoods } from '@/api/showcase'
import type { Platform } from '../../../platform'
import { nestedPage, ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { formatTime } from '../../../times'
import { ON_SALE, products, shops, toPublicGoods, type Product } from '../../mall/records/goods'
import { sumOf, toCents, toYuan } from '../../money/cents'
import { users } from '../../people/records'
import { hasBlockBetween } from '../../people/relations'
import { liveRooms } from '../records/liveRooms'
import { commissionRateOf, windowGoods, type WindowGoods } from '../records/windows'
import { earningsOf, settleCommissions } from './commissions'
import { readLiveId, promotableGoods } from './promotableGoods'
import { scoreOf, serveWindowShops } from './shops'

const DAY = 24 * 3600_000

/** Adds goods to a user's shop window, or to that of a live stream. Goods that are already there are not added twice. */
export function addToWindow({ db, schedule }: Platform, userId: number, liveId: number, prodIds: number[]) {
  for (const prodId of new Set(prodIds)) {
    const product = db(products).need(prodId, '商品不存在或已下架', { status: ON_SALE })
    if (!commissionRateOf(product)) throw refuse(`“${product.prodName}”不支持推广`)
    const entry = { userId, liveId, prodId }
    if (!db(windowGoods).find(entry)) db(windowGoods).add({ ...entry, createdAt: schedule.now() })
  }
}

/** Shop windows: their goods, and the commissions that they earn. */
export function serveShopWindows(platform: Platform) {
  const { api, db, schedule } = platform
  serveWindowShops(platform)

  /** Commissions take a week, so a daily check is enough. */
  const settleDaily = () => {
    settleCommissions(platform)
    schedule.after(DAY, settleDaily)
  }
  schedule.after(DAY, settleDaily)

  /** The id of the user's own live stream that a request means; 0 for none. */
  const needOwnLiveId = (call: Call<'user'>) => {
    const liveId = readLiveId(call)
    return liveId && db(liveRooms).need(liveId, '直播间不存在', { userId: call.user.id }).id
  }

  type WindowItem = { entry: WindowGoods; product: Product }

  /** The goods of a shop window, by price or sales if requested, otherwise the latest first. */
  function listWindow(userId: number, liveId: number, { words = '', price = '', soldNum = '' }): WindowItem[] {
    const found = db(windowGoods)
      .list({ userId, liveId })
      .reverse()
      .flatMap((entry): WindowItem[] => {
        const product = db(products).get(entry.prodId)
        return product?.status === ON_SALE && product.prodName.toLowerCase().includes(words.toLowerCase()) ? [{ entry, product }] : []
      })
    const signOf = (order: string) => ({ asc: 1, desc: -1 })[order] ?? 0
    return found.sort(
      (a, b) => signOf(price) * (a.product.price - b.product.price) || signOf(soldNum) * (a.product.soldNum - b.product.soldNum),
    )
  }

  api.post('/product/showcase/mine/:pageNum/:pageSize', 'user', (call) => {
    const { user, text } = call
    const found = listWindow(user.id, needOwnLiveId(call), {
      words: text('prodName'),
      price: text('priceSort'),
      soldNum: text('soldNumSort'),
    })
    const { describe } = promotableGoods(platform, call)
    return rows(found, call, ({ entry, product }): ShowcaseEntry => {
      const { shopName, monthSalesCount, positiveRating, liveRatio } = describe(product)
      const { id: prodId, prodName, pic, price, soldNum, shopId } = product
      return {
        id: entry.id,
        userId: user.id,
        prodId,
        prodName,
        pic,
        price,
        soldNum,
        monthSalesCount,
        positiveRating,
        distribution: liveRatio,
        earn: Math.round((toCents(price) * liveRatio) / 100) / 100,
        businessId: shopId,
        storeName: shopName,
        businessName: shopName,
      }
    })
  })

  // Any user's shop window. A shared link puts its goods first.
  api.post('/product/showcase/list/:pageNum/:pageSize', 'user', (call) => {
    const { user, text, number } = call
    const owner = db(users).need(text('userId'), '用户不存在').id
    const first = number('prodId')
    const found = hasBlockBetween(platform, user.id, owner)
      ? []
      : listWindow(owner, readLiveId(call), { words: text('keywords'), price: text('price'), soldNum: text('soldNum') })
    found.sort((a, b) => Number(b.product.id === first) - Number(a.product.id === first))
    return nestedPage(found, call, ({ product }): UserShowcaseGoods => {
      const { id, prodName, pic, price, soldNum, shopId, skuList } = product
      const totalStocks = sumOf(skuList, ({ actualStocks }) => actualStocks)
      return { id, prodId: id, userId: owner, prodName, pic, price, soldNum, totalStocks, shopId, liveRatio: commissionRateOf(product) }
    })
  })

  api.post('/product/showcase/addV0', 'user', (call) => {
    const { data } = Object(call.body) as { data?: { prodId?: unknown }[] }
    const prodIds = (Array.isArray(data) ? data : []).map((goods) => Number(goods?.prodId))
    if (!prodIds.length) throw refuse('请选择商品')
    addToWindow(platform, call.user.id, needOwnLiveId(call), prodIds)
    return ok(null, '添加成功')
  })

  api.post('/product/showcase/del', 'user', ({ user, list }) => {
    const ids = list('id').map(Number)
    db(windowGoods).removeAll(({ id, userId }) => userId === user.id && ids.includes(id))
    return ok(null, '移除成功')
  })

  api.post('/product/showcase/detail/:goodsId', 'user', (call) => {
    const product = db(products).need(call.text('goodsId'), '商品不存在或已下架', { status: ON_SALE })
    const shop = db(shops).get(product.shopId)
    return ok<ShowcaseGoodsDetail>({
      ...toPublicGoods(product),
      ...promotableGoods(platform, call).describe(product),
      shopName: shop?.businessName ?? '',
      shopLogo: shop?.storeBannerId ?? '',
      exp: scoreOf(platform, product.shopId),
    })
  })

  // Commissions.
  api.post('/order/showcase/balance', 'user', ({ user }) => {
    settleCommissions(platform)
    const earnings = earningsOf(platform, user.id)
    const total = (state: number) =>
      toYuan(
        sumOf(
          earnings.filter((earning) => earning.state === state),
          ({ amount }) => amount,
        ),
      )
    return ok<ShowcaseBalance>({ total: total(3), unsettled: total(1), expired: total(4) })
  })

  /** Reads days such as "2024-3-5" or "2024-03-05". */
  const readDay = (text: string): number | undefined => {
    const [year, month, day] = text.split('-').map(Number)
    return year && month && day ? new Date(year, month - 1, day).getTime() : undefined
  }

  api.post('/order/showcase/balance/list/:pageNum/:pageSize', 'user', ({ user, text, number, ...page }) => {
    settleCommissions(platform)
    const from = readDay(text('startTime')) ?? 0
    const end = readDay(text('endTime'))
    const until = end === undefined ? Infinity : end + DAY
    const found = earningsOf(platform, user.id).filter(({ state, commission, order }) => {
      // A paid commission counts on the day of the payout, an open one on the day of the order.
      const time = commission.settledAt ?? order.createdAt
      return state === number('status') && time >= from && time < until
    })
    return rows(found, page, ({ order, line, amount }): ShowcaseEarning => {
      const shop = db(shops).get(order.storeId)
      return {
        id: line.id,
        storePic: shop?.storeBannerId ?? '',
        storeName: shop?.businessName ?? '',
        goodsInfo: JSON.stringify(line.goods),
        createTime: formatTime(order.createdAt),
        earn: toYuan(amount),
      }
    })
  })
}
