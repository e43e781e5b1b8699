import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { couponsForPurchase } from '../../localShops/coupons'
import {
  discountOf,
  findDuplicateOrders,
  newOrder,
  placeOrder,
  readBuyList,
  cancelReplacedOrders,
  totalDue,
  subtotalOf,
} from '../../localShops/orders'
import { sumOf, toYuan } from '../../money/cents'
import { userAddresses } from '../../places/addressBook'
import { life } from '../family'
import { lifeOrders } from '../records/orders'
import type { LifeService } from '../records/services'
import { contactAt } from './addresses'
import { needApprovedShop } from './shops'

const MAX_TICKETS = 999

/** Quotes and creates orders. Appointments are made after the payment, one for each ticket. */
export function serveLifeCheckout(platform: Platform) {
  const { api, db, schedule } = platform

  function readOrder({ user, body, text, number }: Call<'user'>) {
    const { buyList, receiverInfo } = Object(body) as { buyList?: unknown; receiverInfo?: { confirm_id?: unknown } }
    const lines = readBuyList(platform, life, buyList)
    const [first] = lines
    if (!first) throw refuse('请选择服务')
    const shop = needApprovedShop(platform, first.goods.shopId)
    if (lines.some(({ goods }) => goods.shopId !== shop.id)) throw refuse('请按店铺结算')
    if (sumOf(lines, ({ num }) => num) > MAX_TICKETS) throw refuse(`一次最多购买${MAX_TICKETS}份`)

    const coupons = couponsForPurchase(platform, life, user.id, shop.id, subtotalOf(lines))
    const coupon = coupons.usable.find(({ id }) => id === number('couponId'))
    const discount = discountOf(coupon, lines)
    const addressId = receiverInfo?.confirm_id
    const address = addressId ? db(userAddresses).need(String(addressId), '上门地址不存在', { userId: user.id }) : undefined
    const isHomeVisit = lines.some(({ goods }) => (goods as LifeService).serviceType === 2)
    return { shop, lines, coupons, coupon, discount, address, isHomeVisit, remark: text('remark').slice(0, 200) }
  }

  const toQuoteReply = ({ lines, coupons, discount }: ReturnType<typeof readOrder>) => ({
    totalAmount: toYuan(subtotalOf(lines)),
    discount: toYuan(discount),
    freight: toYuan(0),
    actualPay: toYuan(subtotalOf(lines) - discount),
    usableCoupon: coupons.usableCoupon,
    unavailableCoupons: coupons.unavailableCoupons,
  })

  function create(call: Call<'user'>) {
    const signature = JSON.stringify([call.user.id, call.body])
    const [repeated] = findDuplicateOrders(platform, lifeOrders, signature)
    if (repeated) return ok({ orderNumber: repeated.orderNumber, actualPay: toYuan(totalDue(repeated)) })

    cancelReplacedOrders(platform, life, lifeOrders, call.user.id, Object(call.body).buyList)
    const input = readOrder(call)
    const { shop, lines, coupon, address, isHomeVisit, remark } = input
    if (call.number('couponId') && !coupon) throw refuse('优惠券不可用，请重新选择')
    if (isHomeVisit && !address) throw refuse('请填写收货地址')
    const now = schedule.now()
    const orderNumber = `L${now}${String(db(lifeOrders).count() + 1).padStart(4, '0')}`
    const base = newOrder(lines, {
      userId: call.user.id,
      shopId: shop.id,
      orderNumber,
      checkoutNumber: orderNumber,
      fees: 0,
      remark,
      signature,
      createdAt: now,
      coupon,
    })
    const order = db(lifeOrders).add({
      ...base,
      ...(isHomeVisit && address && { contact: contactAt(platform, shop, address) }),
      tickets: [],
    })
    placeOrder(platform, life, order)
    return ok({ ...toQuoteReply(input), orderNumber, actualPay: toYuan(totalDue(order)) })
  }

  api.post('/city/order/buy', 'user', (call) => {
    if (call.number('submit') === 1) return create(call)
    // The cart asks for a quote before anything is selected.
    const isEmpty = !readBuyList(platform, life, Object(call.body).buyList).length
    const nothing = toYuan(0)
    return ok(isEmpty ? { totalAmount: nothing, discount: nothing, freight: nothing, actualPay: nothing } : toQuoteReply(readOrder(call)))
  })
}
