import { demoPictures } from '../../../demoPictures'
import type { Draft, DataContext } from '../../../records'
import { formatTime } from '../../../times'
import { makePastOrder } from '../../localShops/demoRecords'
import { kilometres } from '../../localShops/nearby'
import { sumOf, toCents } from '../../money/cents'
import { demoUser, users } from '../../people/records'
import { userAddresses } from '../../places/addressBook'
import { deliveryFee, deliveryDuration } from './deliveries'
import { takeoutGoods } from './goods'
import type { Receiver, Rider, AfterSalesCase, TakeoutOrder, TakeoutStatus } from './orders'
import { takeoutShops, type TransType } from './shops'

const MINUTE = 60_000

export const riders: Rider[] = ['赵师傅', '钱师傅', '孙师傅', '李师傅'].map((name, index) => ({
  name,
  phone: `000-300000${index}`,
  pic: demoPictures.avatars[16 + index]!,
}))

export const toPickNo = (count: number) => String((count % 999) + 1).padStart(3, '0')

interface Plan {
  userId: number
  shopId: number
  /** Indexes in the shop's menu, with the quantity. */
  goods: [index: number, num: number][]
  minutesAgo: number
  status: TakeoutStatus
  transType?: TransType
  remark?: string
  isReviewed?: boolean
  serve?: Pick<AfterSalesCase, 'kind' | 'step' | 'reason' | 'supplement'>
}

const seller = demoUser.seller
const buyer = demoUser.buyer

/** Orders for every list of the demo seller's console, and past orders of the demo buyer. */
const plans: Plan[] = [
  {
    userId: buyer,
    shopId: 2,
    goods: [
      [0, 1],
      [1, 1],
    ],
    minutesAgo: 9 * 24 * 60,
    status: 6,
    transType: 1,
    isReviewed: true,
  },
  { userId: buyer, shopId: 7, goods: [[0, 2]], minutesAgo: 3 * 24 * 60, status: 6, transType: 1 },
  {
    userId: buyer,
    shopId: 9,
    goods: [
      [0, 1],
      [17, 2],
    ],
    minutesAgo: 26 * 60,
    status: 6,
    transType: 1,
  },
  { userId: seller, shopId: 11, goods: [[1, 2]], minutesAgo: 50 * 60, status: 6, transType: 1 },
  {
    userId: 6,
    shopId: 1,
    goods: [
      [3, 1],
      [10, 1],
    ],
    minutesAgo: 200,
    status: 6,
  },
  { userId: 8, shopId: 1, goods: [[0, 1]], minutesAgo: 170, status: 6, transType: 3 },
  {
    userId: 9,
    shopId: 1,
    goods: [
      [1, 2],
      [7, 1],
    ],
    minutesAgo: 130,
    status: 6,
    serve: { kind: 'refund', step: 'reviewed', reason: '商品漏送', supplement: '少了一份西兰花' },
  },
  { userId: 10, shopId: 1, goods: [[4, 1]], minutesAgo: 110, status: 8, remark: '放在前台就好' },
  {
    userId: 7,
    shopId: 1,
    goods: [
      [2, 1],
      [9, 2],
    ],
    minutesAgo: 38,
    status: 22,
  },
  { userId: 11, shopId: 1, goods: [[5, 1]], minutesAgo: 30, status: 23, transType: 3 },
  { userId: 12, shopId: 1, goods: [[6, 2]], minutesAgo: 24, status: 21, remark: '不要葱' },
  {
    userId: 13,
    shopId: 1,
    goods: [
      [0, 1],
      [10, 1],
    ],
    minutesAgo: 12,
    status: 2,
  },
  {
    userId: 5,
    shopId: 1,
    goods: [
      [3, 2],
      [11, 1],
    ],
    minutesAgo: 4,
    status: 1,
    remark: '少盐，多一点汤汁',
  },
  { userId: 4, shopId: 1, goods: [[1, 1]], minutesAgo: 2, status: 1, transType: 3 },
  {
    userId: buyer,
    shopId: 11,
    goods: [
      [0, 2],
      [2, 1],
    ],
    minutesAgo: 5 * 24 * 60,
    status: 6,
    transType: 1,
    serve: { kind: 'refund', step: 'refused', reason: '包装破损或洒漏', supplement: '汤洒了一半' },
  },
]

export function makeDemoOrders({ db, schedule }: DataContext): Draft<TakeoutOrder>[] {
  const now = schedule.now()
  return plans.map(({ userId, shopId, goods, minutesAgo, status, transType = 2, remark = '', isReviewed = false, serve }, index) => {
    const id = index + 1
    const shop = db(takeoutShops).need(shopId, '')
    const menu = db(takeoutGoods).list({ shopId })
    const user = db(users).need(userId, '')
    const savedAddress = db(userAddresses).find({ userId })
    const receiver: Receiver = {
      addressId: savedAddress?.id ?? 0,
      consignee: savedAddress?.consignee ?? user.nickName,
      phone: savedAddress?.phone ?? `000-1000${String(userId).padStart(3, '0')}`,
      address: savedAddress?.info ?? `文苑路${60 + index * 4}号${(index % 5) + 1}幢${index + 1}02室`,
      longitude: savedAddress?.longitude ?? shop.longitude + 0.004 + index * 0.0004,
      latitude: savedAddress?.latitude ?? shop.latitude - 0.003,
    }
    const isPickup = transType === 3
    const km = isPickup ? 0 : kilometres(shop, receiver)
    const fee = isPickup ? 0 : deliveryFee({ db }, shop, { km, weight: 0.4 })
    const packFee = sumOf(goods, ([at, num]) => toCents(menu[at]!.packFee) * num)
    const createdAt = now - minutesAgo * MINUTE
    const expectAt = createdAt + (isPickup ? 20 * MINUTE : deliveryDuration(km))
    const timeIfReached = (minutes: number, statuses: TakeoutStatus[]) => (statuses.includes(status) ? createdAt + minutes * MINUTE : 0)
    const order = makePastOrder({
      id,
      letter: 'T',
      userId,
      shopId,
      goods,
      menu,
      fees: packFee + fee,
      remark,
      isReviewed,
      payWay: 1,
      paidAt: createdAt,
    })
    const [firstLine] = order.lines
    return {
      ...order,
      status,
      transType,
      packFee,
      deliveryFee: fee,
      ...(!isPickup && { receiver }),
      km,
      reserveDeliveryTime: '',
      selfTakeTime: isPickup ? formatTime(expectAt).slice(11, 16) : '',
      selfTakePhone: isPickup ? receiver.phone : '',
      startsAt: 0,
      expectAt,
      cutleryNum: 1,
      pickNo: toPickNo(index),
      pickCode: isPickup ? String(183920 + index * 7) : '',
      acceptedAt: timeIfReached(1, [2, 3, 4, 5, 6, 8, 21, 22, 23]),
      readyAt: timeIfReached(15, [4, 5, 6, 8, 21, 22, 23]),
      leftAt: timeIfReached(18, [4, 5, 6, 8, 22]),
      arrivedAt: timeIfReached(34, [5, 6]),
      ...(transType === 1 && { rider: riders[index % riders.length]! }),
      serves: serve
        ? [
            {
              ...serve,
              id: id * 100,
              lines: [{ lineId: firstLine!.id, num: 1, amount: firstLine!.price }],
              amount: firstLine!.price,
              supplementPic: firstLine!.pic,
              rejectReason: serve.step === 'refused' ? '送达时包装完好，骑手已拍照留存' : '',
              rejectPic: '',
              appliedAt: now - 30 * MINUTE,
              reviewedAt: now - 28 * MINUTE,
              answeredAt: serve.step === 'refused' ? now - 20 * MINUTE : 0,
              paidAt: 0,
            },
          ]
        : [],
      isSettled: status === 6,
      revision: 0,
    }
  })
}
