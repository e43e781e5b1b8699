import type { Platform } from '../../platform'
import { formatTime } from '../../times'
import { shops } from '../mall/records/goods'
import { serveStatusOf } from '../mall/lifecycle/afterSalesStatus'
import { receiverOf } from '../mall/lifecycle/orderLife'
import { orders, type Order, type ServeStep } from '../mall/records/orders'

/** A notice about a parcel or an after-sales case. It is derived from the order on every request, so it is always up to date. */
interface Notice {
  id: string
  content: object
  msg?: string
  createdAt: number
}

const ordersOf = ({ db }: Platform, userId: number) => db(orders).list({ userId, kind: 'mall', isDeleted: false })

const shopOf = ({ db }: Platform, { storeId }: Order) => db(shops).get(storeId)

const parcelStates: Record<string, number> = { 103: 1, 1002: 0, 1001: 0, 5: 5, 301: 3 }

export function parcelNotices(platform: Platform, userId: number): Notice[] {
  return ordersOf(platform, userId).flatMap((order) => {
    const parcels = new Set(order.lines.flatMap(({ parcels }) => parcels))
    return [...parcels].map(({ logisticsNo, deliveryCode, trace, isSigned }): Notice => {
      const lines = order.lines.filter((line) => line.parcels.some((parcel) => parcel.logisticsNo === logisticsNo))
      const shop = shopOf(platform, order)
      return {
        id: logisticsNo,
        createdAt: trace[0] ? new Date(trace[0].time).getTime() : order.createdAt,
        content: {
          store: { storePic: shop?.storeBannerId ?? '', storeName: shop?.businessName ?? '' },
          trans: {
            lastResult: {
              com: deliveryCode,
              num: logisticsNo,
              state: String(parcelStates[trace[0]?.statusCode ?? ''] ?? 0),
              ischeck: isSigned ? '1' : '0',
              data: trace,
            },
          },
          products: lines.map((line) => {
            const { province_name = '', city_name = '', area_name = '', address = '' } = receiverOf(order, line)
            return {
              orderId: order.id,
              orderChildId: line.id,
              address: province_name + city_name + area_name + address,
              skuPic: line.goods.skuPic,
            }
          }),
        },
      }
    })
  })
}

const headlines: Record<ServeStep, string> = {
  applied: '您的售后申请已提交，等待商家处理',
  agreed: '商家已同意您的售后申请',
  sentBack: '您寄回的商品正在运送途中',
  returned: '商家已收到您寄回的商品',
  replaced: '商家已寄出换货商品，请注意查收',
  done: '您的售后已完成',
  refused: '商家拒绝了您的售后申请',
  withdrawn: '您的售后申请已关闭',
}
/**
 * Sent as `serveSchedule`: 1 applied, 2 the shop reviews, 3 the shop receives the goods, 4 the shop handles the case, 5 done,
 * anything else cancelled.
 */
const progress: Record<ServeStep, string> = {
  applied: '1',
  agreed: '2',
  sentBack: '3',
  returned: '4',
  replaced: '4',
  done: '5',
  refused: '6',
  withdrawn: '6',
}
const typeNames = { 1: '退款', 2: '退货退款', 3: '换货' }

export function serveNotices(platform: Platform, userId: number): Notice[] {
  return ordersOf(platform, userId).flatMap(({ lines }) =>
    lines.flatMap(({ goods, serves }) =>
      serves.map((serve): Notice => ({
        id: String(serve.id),
        msg: headlines[serve.step],
        createdAt: Math.max(serve.createdAt, serve.reviewedAt),
        content: {
          // Despite its name, this is the id with which the app opens the after-sales case.
          orderId: serve.id,
          refund: `${typeNames[serve.type]}${serveStatusOf(serve) === 3 ? '完成' : '通知'}`,
          goodsInfo: { skuName: goods.skuName, skuPic: goods.skuPic },
          serveSchedule: progress[serve.step],
        },
      })),
    ),
  )
}

/** A notice in the shape of a message. */
export const toNoticeMessage =
  (userId: number, msgType: 2 | 3) =>
  ({ id, content, msg, createdAt }: Notice) => ({
    id,
    msg,
    msgType,
    contentType: 1,
    content: JSON.stringify(content),
    receiver: userId,
    receiverType: 1,
    createTime: formatTime(createdAt),
  })
