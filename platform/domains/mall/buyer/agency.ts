import type { BuyItem } from '@/api/basket'
import type { DealerOrderDetail, DealerOrderGoods, DealerSettlement } from '@/api/dealer'
import type { ProductCard } from '@/api/goods'
import type { OrderReceiverInfo } from '@/api/orders'
import type { Platform } from '../../../platform'
import { ok, refuse, rows, warn } from '../../../replies'
import { formatTime } from '../../../times'
import { sumOf, toCents, toYuan, type Cents } from '../../money/cents'
import { userAddresses } from '../../places/addressBook'
import { agencyDrafts, bandOf, bandOfGoods, priceBands, type AgencyDraft } from '../course/agency'
import { freightOf } from '../course/freight'
import { cancelUnpaid, statusOf } from '../course/orderLife'
import { readReceiver } from '../course/places'
import { ON_SALE, products, shops, toAgencyGoods } from '../records/goods'
import { orders, type Order } from '../records/orders'
import { dealers } from '../records/stores'
import { findSku } from '../records/units'
import { createOrders, readLines, type BoughtLine } from './checkout'
import { toCard } from './goods'
import { toChild, toMallOrder } from './orders'

const byBand = (list: DealerOrderGoods[]) =>
  priceBands.map(({ id, amount }) => {
    const goodsList = list.filter(({ regionId }) => regionId === id)
    return { id, amount, goodsList: goodsList.length ? goodsList : null }
  })

/** An agent's order as its own page reads it: the goods by price band. */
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
    region: byBand(goodsList),
  }
}

/** What is ordered, each unit once for each address. */
interface Allocation extends BuyItem {
  address?: number | string
}

const totalOf = (lines: BoughtLine[]) => sumOf(lines, ({ total }) => total)

/** Every shop sends to each address for itself. */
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
  const [total, freight] = [totalOf(lines), sumOf(freights.values(), (part) => part)]
  return {
    orderNumber,
    createTime: formatTime(createdAt),
    totalAmount: toYuan(total),
    freight: toYuan(freight),
    discount: '0.00',
    actualPay: toYuan(total + freight),
  }
}

/** The storefront of the agency, and how agents order there. */
export function agency(platform: Platform) {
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

  /** Units that go to one address stand in one line. */
  function readAllocation(userId: number, buyList: unknown): BoughtLine[] {
    const known = new Map(readLines(platform, 'dealer', buyList).map((line) => [line.sku.id, line]))
    const home = db(userAddresses)
      .list({ userId })
      .sort((a, b) => Number(b.isDefault) - Number(a.isDefault))[0]
    const lines = new Map<string, BoughtLine>()
    for (const { skuId, num, address = home?.id } of buyList as Allocation[]) {
      const line = known.get(Number(skuId))!
      const key = `${skuId}/${address}`
      const count = Number(num) + (lines.get(key)?.num ?? 0)
      const receiver: OrderReceiverInfo = readReceiver(platform, userId, { confirm_id: address })
      lines.set(key, { ...line, num: count, total: toCents(line.sku.price) * count, receiver })
    }
    return [...lines.values()]
  }

  /** Why these goods cannot be ordered together yet. */
  function findLack(lines: BoughtLine[]): string | undefined {
    const small = priceBands.find(({ id, amount }) => {
      const own = lines.filter(({ product }) => bandOf(product.price).id === id)
      return own.length && totalOf(own) < toCents(amount)
    })
    return small && `${small.name}商品合计未满${small.amount}元`
  }

  const submittedAs = (userId: number, checkoutNumber: string) =>
    db(orders).list({ kind: 'dealer', userId, checkoutNumber, isDeleted: false })

  /** What the buyer has submitted and not paid holds its stock; the order that takes its place may have it. */
  function readAgain(earlier: Order[], userId: number, buyList: unknown): BoughtLine[] {
    const held = earlier.flatMap(({ lines }) =>
      lines.map(({ goods }) => ({ kept: findSku(platform, 'dealer', Number(goods.skuId))?.kept, num: goods.skuNum })),
    )
    for (const { kept, num } of held) if (kept) kept.actualStocks += num
    try {
      return readAllocation(userId, buyList)
    } finally {
      for (const { kept, num } of held) if (kept) kept.actualStocks -= num
    }
  }

  // The same goods keep their number until they are paid.
  api.post('/dealer/order/settlement', 'user', ({ user, body }) => {
    needAgent(user.id)
    const { buyList } = Object(body) as { buyList?: BuyItem[] }
    const wanted = (Array.isArray(buyList) ? buyList : []).map(({ skuId, num }) => ({ skuId: Number(skuId), num: Number(num) }))
    const isSame = (draft: AgencyDraft) => JSON.stringify(draft.buyList) === JSON.stringify(wanted)
    const isOpen = ({ orderNumber }: AgencyDraft) => submittedAs(user.id, orderNumber).every((order) => statusOf(order) === 6)
    const known = db(agencyDrafts).find((draft) => draft.userId === user.id && isSame(draft) && isOpen(draft))
    const lines = readAgain(known ? submittedAs(user.id, known.orderNumber) : [], user.id, buyList)
    const lack = findLack(lines)
    if (lack) throw warn(lack)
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

  // What is submitted again, with other addresses, takes the place of the earlier order.
  api.post('/dealer/order/submit', 'user', ({ user, body, text, number }) => {
    needAgent(user.id)
    const draft = db(agencyDrafts).find({ userId: user.id, orderNumber: text('orderNumber') })
    if (!draft) throw refuse('订单不存在，请重新结算')
    const earlier = submittedAs(user.id, draft.orderNumber)
    if (earlier.some((order) => statusOf(order) !== 6)) throw refuse('订单已支付或已取消，请重新下单')
    const lines = readAgain(earlier, user.id, (Object(body) as { buyList?: unknown }).buyList)
    const lack = findLack(lines)
    if (lack) throw refuse(lack)
    const freights = freightsOf(platform, lines)
    if (number('submit') === 1) {
      for (const order of earlier) {
        cancelUnpaid(platform, order)
        order.isDeleted = true
      }
      const offer = { lines, discounts: new Map(), freights }
      createOrders(platform, {
        kind: 'dealer',
        userId: user.id,
        offer,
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
    const total = totalOf(lines)
    const sums = { actualPrice: toYuan(total + freight), totalPrice: toYuan(total), discount: '0.00', transportFee: toYuan(freight) }
    return { id, orderStatus: null, orderNumber, createTime: formatTime(createdAt), ...sums, region: byBand(goodsList) }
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
