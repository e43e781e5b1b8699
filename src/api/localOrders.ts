/** Orders of takeout and of the life services: both have the same record. */
import type { Id } from '@/core/request'
import type { ServeStatus } from './afterSales'
import type { BuyItem } from './basket'
import type { Coupon } from './coupons'
import type { ShopDiscount, TakeoutBusinessType } from './localShops'
import type { BuyQuote } from './orders'
import type { Amount, Code, Flag, Paging } from './values'

/** One goods line of a takeout or life-services order. */
export interface LocalOrderChild {
  id: Id
  prodId: Id
  prodName: string
  skuName: string
  skuPic: string
  skuNum: number
  /** For one. */
  skuPrice: Amount
  /** For one, as it was charged; a coupon comes off the whole order. */
  actualSkuPrice: Amount
  /** What was paid for the whole line: a refund gives back its share of it. */
  paidPrice?: Amount
  /** How many of them were refunded before. */
  returnedNum?: number
  serviceType?: Code<1 | 2>
  /** Set on lines in an after-sale. */
  serveStatus?: ServeStatus
  serveNum?: number
  serveReason?: string
  /** JSON text. */
  goodsInfo?: string
}

/** Delivery and pick-up. */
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
  /** Where the rider is, while one is on the way. */
  riderLongitude?: Amount
  riderLatitude?: Amount
  receivingOrderTime?: string
  diningOutTime?: string
  pickNo?: string
  pickCode?: string
}

export interface LocalServeOrder {
  id: Id
  /** Of the whole application, on each of its records. */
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
  /** Life services: the ticket. */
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
  /** 1 to be paid, 2 paid, 3 cancelled, 4 refunded, 5 not paid in time. */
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
  /** Until when the order can be paid. */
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
  /** 2 under way, 3 to be reviewed, 4 refunds. */
  orderStatus?: Code<2 | 3 | 4> | ''
  goodsName?: string
  /** Orders with one shop. */
  storeId?: Id
}

export interface LocalBuyRequest<Item extends BuyItem = BuyItem> {
  buyList: Item[]
  /** The address's id, or the empty text. */
  receiverInfo: { confirm_id: Id }
  couponId?: Id
  remark?: string
  /** 0 asks for the price, 1 creates the order. */
  submit: 0 | 1
}

export interface LocalBuyQuote extends BuyQuote {
  totalAmount?: Amount
  packFee?: Amount
  unavailableCoupons?: Coupon[]
  /** What is missing to the smallest order. */
  moqTotal?: Amount
}
