import type { BuyItem } from '@/api/basket'
import type { DealerOrderDetail, DealerOrderGoods, DealerSettlement } from '@/api/dealer'
import type { ProductCard } from '@/api/goods'
import type { OrderReceiverInfo } from '@/api/orders'
import type { Platform } from '../../../platform'
import { ok, refuse, rows, warn } from '../../../replies'
import { formatTime } from '../../../times'
import { sumOf, toCents, toYuan, type Cents } from '../../money/cents'
import { userAddresses } from '../../places/addressBook'
import { agencyDrafts, bandOf, bandOfGoods, priceBands, type AgencyDraft } from '../lifecycle/agency'
import { freightOf } from '../lifecycle/freight'
import { cancelUnpaid, statusOf } from '../lifecycle/orderLife'
import { readReceiver } from '../lifecycle/addresses'
import { ON_SALE, products, shops, toAgencyGoods } from '../records/goods'
import { orders, type Order } from '../records/orders'
import { dealers } from '../records/stores'
import { findSku } from '../records/skus'
import { createOrders, readBuyList, type BoughtLine } from './checkout'
import { toCard } from './goods'
import { toChild, toMallOrder } from './orders'

const groupByBand = (list: DealerOrderGoods[]) =>
  priceBands.map(({ id, amount }) => {
    const goodsList = list.filter(({ regionId }) => regionId === id)
    return { id, amount, goodsList: goodsList.length ? goodsList : null }
  })

/** An agent's order for its detail page, with the goods grouped by price band. */
function toDetail(platform: Platform, order: Order): DealerOrderDetail {
  const {
    id,
    orderNumber,
    orderStatus,
    createTime = '',
    actualPay = 0,
    totalPrice = 0,
    transportFee = 0,
    remark,
    storeName,
    storePic,
  } = toMallOrder(platform, order)
  const goodsList = order.lines.map((line): DealerOrderGoods => {
    const { prodId, prodName, skuId, skuName, skuPic, skuPrice, skuNum, storeId } = line.goods
    const { deliveryCode, logisticsNo, logisticsInfo, receiverInfo, isServe, serveStatus, serveIds, isComment } = toChild(
      platform,
      order,
      line,
    )
    return {
      childId: line.id,
      orderId: order.id,
      prodId,
      prodName,
      skuId,
      skuName,
      skuPic,
      price: skuPrice,
      num: skuNum,
      storeId,
      storeName,
      storePic,
      regionId: bandOfGoods(platform, prodId, skuPrice).id,
      orderStatus: `${line.status}`,
      isServe,
      serveStatus,
      severList: serveIds,
      isComment,
      deliveryCode,
      logisticsNo,
      logisticsInfo,
      receiverInfo,
    }
  })
  const discount = toYuan(sumOf(order.lines, (line) => line.discount))
  return {
    id,
    orderStatus,
    orderNumber,
    createTime,
    actualPrice: actualPay,
    totalPrice,
    discount,
    transportFee,
    remark,
    region: groupByBand(goodsList),
  }
}

/** A quantity of one SKU for one address. */
interface Allocation extends BuyItem {
  address?: number | string
}

const subtotalOf = (lines: BoughtLine[]) => sumOf(lines, ({ total }) => total)

/** Freight by shop id. Every address that a shop sends to is charged separately. */
function freightsOf(platform: Platform, lines: BoughtLine[]): Map<number, Cents> {
  const groups = new Map<string, BoughtLine[]>()
  for (const line of lines) {
    const key = `${line.product.shopId}/${line.receiver!.confirm_id}`
    groups.set(key, [...(groups.get(key) ?? []), line])
  }
  const freights = new Map<number, Cents>()
  for (const group of groups.values()) {
    const { product, receiver } = group[0]!
    freights.set(product.shopId, (freights.get(product.shopId) ?? 0) + freightOf(platform, product.shopId, group, receiver!))
  }
  return freights
}

function toSettlement({ orderNumber, createdAt }: AgencyDraft, lines: BoughtLine[], freights: Map<number, Cents>): DealerSettlement {
  const [total, freight] = [subtotalOf(lines), sumOf(freights.values(), (part) => part)]
  return {
    orderNumber,
    createTime: formatTime(createdAt),
    totalAmount: toYuan(total),
    freight: toYuan(freight),
    discount: '0.00',
    actualPay: toYuan(total + freight),
  }
}

/** The agency's storefront, and ordering from it. */
export function serveAgency(platform: Platform) {
  const { api, db, schedule } = platform

  api.get('/dealer/region', 'anyone', () => ok(priceBands.map(({ id, name }) => ({ id, name }))))

  api.post('/dealer/region/product/list/:pageNum/:pageSize', 'anyone', (call) => {
    const words = call.text('prodName').toLowerCase().split(/\s+/).filter(Boolean)
    const found = db(products)
      .list(({ status, prodName }) => status === ON_SALE && words.every((word) => prodName.toLowerCase().includes(word)))
      .map(toAgencyGoods)
      .filter(({ price }) => bandOf(price).id === call.number('regionId'))
    return rows(found, call, (product): ProductCard => toCard(product))
  })

  const needAgent = (userId: number) => {
    if (db(dealers).get(userId)?.status !== 1) throw refuse('您还不是产品代理')
  }

  /** Reads the ordered goods, with one line for each SKU and address. */
  function readAllocation(userId: number, buyList: unknown): BoughtLine[] {
    const known = new Map(readBuyList(platform, 'dealer', buyList).map((line) => [line.sku.id, line]))
    const defaultAddress = db(userAddresses)
      .list({ userId })
      .sort((a, b) => Number(b.isDefault) - Number(a.isDefault))[0]
    const lines = new Map<string, BoughtLine>()
    for (const { skuId, num, address = defaultAddress?.id } of buyList as Allocation[]) {
      const line = known.get(Number(skuId))!
      const key = `${skuId}/${address}`
      const count = Number(num) + (lines.get(key)?.num ?? 0)
      const receiver: OrderReceiverInfo = readReceiver(platform, userId, { confirm_id: address })
      lines.set(key, { ...line, num: count, total: toCents(line.sku.price) * count, receiver })
    }
    return [...lines.values()]
  }

  /** Returns the message for a price band whose goods do not reach its minimum amount, if there is one. */
  function minimumOrderProblem(lines: BoughtLine[]): string | undefined {
    const small = priceBands.find(({ id, amount }) => {
      const linesInBand = lines.filter(({ product }) => bandOf(product.price).id === id)
      return linesInBand.length && subtotalOf(linesInBand) < toCents(amount)
    })
    return small && `${small.name}商品合计未满${small.amount}元`
  }

  const listCheckoutOrders = (userId: number, checkoutNumber: string) =>
    db(orders).list({ kind: 'dealer', userId, checkoutNumber, isDeleted: false })

  /** Reads the goods as if the earlier unpaid orders had released their stock, because the new order replaces them. */
  function readRevisedAllocation(earlier: Order[], userId: number, buyList: unknown): BoughtLine[] {
    const reserved = earlier.flatMap(({ lines }) =>
      lines.map(({ goods }) => ({ storedSku: findSku(platform, 'dealer', Number(goods.skuId))?.storedSku, num: goods.skuNum })),
    )
    for (const { storedSku, num } of reserved) if (storedSku) storedSku.actualStocks += num
    try {
      return readAllocation(userId, buyList)
    } finally {
      for (const { storedSku, num } of reserved) if (storedSku) storedSku.actualStocks -= num
    }
  }

  // Checking out the same goods again returns the same order number for as long as the order is unpaid.
  api.post('/dealer/order/settlement', 'user', ({ user, body }) => {
    needAgent(user.id)
    const { buyList } = Object(body) as { buyList?: BuyItem[] }
    const wanted = (Array.isArray(buyList) ? buyList : []).map(({ skuId, num }) => ({ skuId: Number(skuId), num: Number(num) }))
    const isSame = (draft: AgencyDraft) => JSON.stringify(draft.buyList) === JSON.stringify(wanted)
    const isOpen = ({ orderNumber }: AgencyDraft) => listCheckoutOrders(user.id, orderNumber).every((order) => statusOf(order) === 6)
    const known = db(agencyDrafts).find((draft) => draft.userId === user.id && isSame(draft) && isOpen(draft))
    const lines = readRevisedAllocation(known ? listCheckoutOrders(user.id, known.orderNumber) : [], user.id, buyList)
    const problem = minimumOrderProblem(lines)
    if (problem) throw warn(problem)
    const now = schedule.now()
    const draft =
      known ??
      db(agencyDrafts).add({
        userId: user.id,
        orderNumber: `D${now}${user.id}${db(agencyDrafts).count() + 1}`,
        buyList: wanted,
        createdAt: now,
      })
    return ok(toSettlement(draft, lines, freightsOf(platform, lines)))
  })

  // Without `submit`, only the new amounts are returned. Submitting again, for example with other addresses, replaces the earlier
  // unpaid orders.
  api.post('/dealer/order/submit', 'user', ({ user, body, text, number }) => {
    needAgent(user.id)
    const draft = db(agencyDrafts).find({ userId: user.id, orderNumber: text('orderNumber') })
    if (!draft) throw refuse('订单不存在，请重新结算')
    const earlier = listCheckoutOrders(user.id, draft.orderNumber)
    if (earlier.some((order) => statusOf(order) !== 6)) throw refuse('订单已支付或已取消，请重新下单')
    const lines = readRevisedAllocation(earlier, user.id, (Object(body) as { buyList?: unknown }).buyList)
    const problem = minimumOrderProblem(lines)
    if (problem) throw refuse(problem)
    const freights = freightsOf(platform, lines)
    if (number('submit') === 1) {
      for (const order of earlier) {
        cancelUnpaid(platform, order)
        order.isDeleted = true
      }
      const quote = { lines, discounts: new Map(), freights }
      createOrders(platform, {
        kind: 'dealer',
        userId: user.id,
        quote,
        receiver: lines[0]!.receiver!,
        signature: '',
        checkoutNumber: draft.orderNumber,
      })
    }
    return ok(toSettlement(draft, lines, freights))
  })

  function toDraftDetail({ id, orderNumber, buyList, createdAt }: AgencyDraft, userId: number): DealerOrderDetail {
    const lines = readAllocation(userId, buyList)
    const goodsList = lines.map(({ product, sku, num, receiver }): DealerOrderGoods => {
      const shop = db(shops).get(product.shopId)
      return {
        childId: sku.id,
        orderId: id,
        prodId: product.id,
        prodName: product.prodName,
        skuId: sku.id,
        skuName: sku.skuName,
        skuPic: sku.pic,
        price: sku.price,
        num,
        storeId: product.shopId,
        storeName: shop?.businessName,
        storePic: shop?.storeBannerId,
        regionId: bandOf(product.price).id,
        receiverInfo: JSON.stringify(receiver),
        logisticsInfo: '[]',
      }
    })
    const freight = sumOf(freightsOf(platform, lines).values(), (part) => part)
    const total = subtotalOf(lines)
    const sums = { actualPrice: toYuan(total + freight), totalPrice: toYuan(total), discount: '0.00', transportFee: toYuan(freight) }
    return { id, orderStatus: null, orderNumber, createTime: formatTime(createdAt), ...sums, region: groupByBand(goodsList) }
  }

  api.get('/dealer/order/info/:key', 'user', ({ user, text }) => {
    const key = text('key')
    const own = db(orders).list({ kind: 'dealer', userId: user.id, isDeleted: false })
    const order =
      own.find(({ id, orderNumber }) => [String(id), orderNumber].includes(key)) ?? own.find(({ checkoutNumber }) => checkoutNumber === key)
    if (order) return ok(toDetail(platform, order))
    const draft = db(agencyDrafts).find({ userId: user.id, orderNumber: key })
    if (!draft) throw refuse('订单不存在')
    return ok(toDraftDetail(draft, user.id))
  })
}
