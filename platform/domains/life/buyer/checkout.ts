import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { sortCoupons } from '../../localShops/coupons'
import { discountOf, findRepeated, newOrder, placeOrder, readBuyList, replaceOpen, toPay, valueOf } from '../../localShops/orders'
import { sumOf, toYuan } from '../../money/cents'
import { userAddresses } from '../../places/addressBook'
import { life } from '../family'
import { lifeOrders } from '../records/orders'
import type { LifeService } from '../records/services'
import { contactAt } from './addresses'
import { needOpenShop } from './shops'

const MOST_TICKETS = 999

/** The quote and the creation of orders. Appointments are made after the payment, ticket by ticket. */
export function lifeCheckout(platform: Platform) {
  const { api, db, schedule } = platform

  function readOrder({ user, body, text, number }: Call<'user'>) {
    const { buyList, receiverInfo } = Object(body) as { buyList?: unknown; receiverInfo?: { confirm_id?: unknown } }
    const lines = readBuyList(platform, life, buyList)
    const [first] = lines
    if (!first) throw refuse('请选择服务')
    const shop = needOpenShop(platform, first.goods.shopId)
    if (lines.some(({ goods }) => goods.shopId !== shop.id)) throw refuse('请按店铺结算')
    if (sumOf(lines, ({ num }) => num) > MOST_TICKETS) throw refuse(`一次最多购买${MOST_TICKETS}份`)

    const coupons = sortCoupons(platform, life, user.id, shop.id, valueOf(lines))
    const coupon = coupons.usable.find(({ id }) => id === number('couponId'))
    const discount = discountOf(coupon, lines)
    const addressId = receiverInfo?.confirm_id
    const address = addressId ? db(userAddresses).need(String(addressId), '上门地址不存在', { userId: user.id }) : undefined
    const isAtDoor = lines.some(({ goods }) => (goods as LifeService).serviceType === 2)
    return { shop, lines, coupons, coupon, discount, address, isAtDoor, remark: text('remark').slice(0, 200) }
  }

  const toQuote = ({ lines, coupons, discount }: ReturnType<typeof readOrder>) => ({
    totalAmount: toYuan(valueOf(lines)),
    discount: toYuan(discount),
    freight: toYuan(0),
    actualPay: toYuan(valueOf(lines) - discount),
    usableCoupon: coupons.usableCoupon,
    unavailableCoupons: coupons.unavailableCoupons,
  })

  function create(call: Call<'user'>) {
    const signature = JSON.stringify([call.user.id, call.body])
    const [repeated] = findRepeated(platform, lifeOrders, signature)
    if (repeated) return ok({ orderNumber: repeated.orderNumber, actualPay: toYuan(toPay(repeated)) })

    replaceOpen(platform, life, lifeOrders, call.user.id, Object(call.body).buyList)
    const wanted = readOrder(call)
    const { shop, lines, coupon, address, isAtDoor, remark } = wanted
    if (call.number('couponId') && !coupon) throw refuse('优惠券不可用，请重新选择')
    if (isAtDoor && !address) throw refuse('请填写收货地址')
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
    const order = db(lifeOrders).add({ ...base, ...(isAtDoor && address && { contact: contactAt(platform, shop, address) }), tickets: [] })
    placeOrder(platform, life, order)
    return ok({ ...toQuote(wanted), orderNumber, actualPay: toYuan(toPay(order)) })
  }

  api.post('/city/order/buy', 'user', (call) => {
    if (call.number('submit') === 1) return create(call)
    // A cart opens with nothing chosen.
    const isEmpty = !readBuyList(platform, life, Object(call.body).buyList).length
    const nothing = toYuan(0)
    return ok(isEmpty ? { totalAmount: nothing, discount: nothing, freight: nothing, actualPay: nothing } : toQuote(readOrder(call)))
  })
}
