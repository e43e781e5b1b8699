/** Orders of takeout and the life services, which share their types. */
import type { Id } from '@/core/request'
import type { ServeStatus } from './afterSales'
import type { BuyItem } from './basket'
import type { Coupon } from './coupons'
import type { ShopDiscount, TakeoutBusinessType } from './localShops'
import type { BuyQuote } from './orders'
import type { Amount, Code, Flag, Paging } from './values'

/** An order line of a takeout or life-services order. */
export interface LocalOrderChild {
  id: Id
  prodId: Id
  prodName: string
  skuName: string
  skuPic: string
  skuNum: number
  /** Price per unit. */
  skuPrice: Amount
  /** Charged price per unit. Coupons are only deducted from the order's total. */
  actualSkuPrice: Amount
  /** The amount paid for the whole line. A partial refund returns its share of this amount. */
  paidPrice?: Amount
  /** Number of units that were refunded before. */
  returnedNum?: number
  serviceType?: Code<1 | 2>
  /** Set on order lines with an after-sales request. */
  serveStatus?: ServeStatus
  serveNum?: number
  serveReason?: string
  /** JSON text. */
  goodsInfo?: string
}

/** Delivery or pick-up details. */
export interface LocalOrderInfo {
  /** "1" the platform delivers, "2" the shop delivers, "3" the customer picks up. */
  transType: '1' | '2' | '3'
  orderStatus: Code<number>
  consignee?: string
  phone?: string
  address?: string
  addressId?: Id
  longitude?: Amount
  latitude?: Amount
  remark?: string
  packFee?: Amount
  deliveryFee?: Amount
  expectTime?: string
  /** 1 once the expected time has passed. */
  isExpect?: Flag
  arriveTime?: string
  reserveDeliveryTime?: string
  selfTakeTime?: string
  selfTakePhone?: string
  /** Kilometres to the shop. */
  distance?: number
  storeLongitude?: Amount
  storeLatitude?: Amount
  /** The rider's position during delivery. */
  riderLongitude?: Amount
  riderLatitude?: Amount
  receivingOrderTime?: string
  diningOutTime?: string
  pickNo?: string
  pickCode?: string
}

export interface LocalServeOrder {
  id: Id
  /** Total of the whole application, repeated on each of its records. */
  price: Amount
  serveStatus: ServeStatus
  cancelSchedule?: Code<number>
  onlyReturnSchedule?: Code<number>
  applyTime?: string
  applyReason?: string
  revieweTime?: string
  businessRevieweTime?: string
  rejectReason?: string
  isInterfere?: Flag
  interfereStatus?: number
  interfereTime?: string
  interfereReason?: string
  /** Id of the ticket. Life services only. */
  orderOsaId?: Id
}

/** A takeout or life-services order. */
export interface LocalOrder {
  id: Id
  orderNumber: string
  userId?: Id
  storeId: Id
  storeName: string
  storePic?: string
  /** The shop's phone and address. */
  phone?: string
  address?: string
  businessType?: TakeoutBusinessType
  /** 1 to be paid, 2 paid, 3 cancelled, 4 refunded, 5 expired unpaid. */
  payStatus: Code<1 | 2 | 3 | 4 | 5>
  orderStatus: number
  cancelStatus?: Code<number> | boolean
  isServe?: Flag
  isComment?: Flag
  actualPay: Amount
  couponValue?: Amount
  coupons?: ShopDiscount[]
  /** 1 WeChat Pay, 2 Alipay. */
  payType?: Code<1 | 2>
  payTime?: string
  orderTime?: string
  createTime: string
  /** Deadline for paying the order. */
  timeoutDate?: string
  riderName?: string
  riderPhone?: string
  riderPic?: string
  /** Minutes. */
  deliveryLong?: number
  invoiceInfo?: string
  validDay?: string
  orderChildList: LocalOrderChild[]
  qmOrderInfo?: LocalOrderInfo
  /** The current request comes first. */
  qmServeOrderList?: LocalServeOrder[]
}

export interface LocalOrderFilter extends Paging {
  /** 2 in progress, 3 to be reviewed, 4 refunds. */
  orderStatus?: Code<2 | 3 | 4> | ''
  goodsName?: string
  storeId?: Id
}

export interface LocalBuyRequest<Item extends BuyItem = BuyItem> {
  buyList: Item[]
  /** `confirm_id` is the address's id, or empty. */
  receiverInfo: { confirm_id: Id }
  couponId?: Id
  remark?: string
  /** 0 calculates the price, 1 creates the order. */
  submit: 0 | 1
}

export interface LocalBuyQuote extends BuyQuote {
  totalAmount?: Amount
  packFee?: Amount
  unavailableCoupons?: Coupon[]
  /** The amount still missing to reach the minimum order value. */
  moqTotal?: Amount
}
