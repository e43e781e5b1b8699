/** Takeout for its customers: nearby shops, their menus, the basket and the orders. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { UserAddress } from './addresses'
import type { RefundReason, ServeStatus } from './afterSales'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRows, BuyItem } from './basket'
import type { Coupon } from './coupons'
import type { Sku, SkuSpecification } from './goods'
import type { BuyQuote } from './orders'
import type { CommentMark } from './reviews'
import { joinIds, path, type Amount, type Code, type Flag, type Paging, type SortOrder } from './values'

/** "1" a restaurant, "2" a pharmacy, whose orders need prescription data. */
export type TakeoutBusinessType = '1' | '2'

type ShopDiscount = Pick<Coupon, 'fullUsable' | 'value'>

/** Where the customer is, and what the nearby shops are sorted and filtered by. */
export interface NearbyFilter {
  longitude: Amount
  latitude: Amount
  address?: string
  /** The radius: "5km". */
  dis: string
  keywords?: string
  /** One sort at a time. */
  priceSort?: SortOrder
  soldNum?: SortOrder
  disSort?: SortOrder
  /** The lowest and the highest average spend. */
  avg?: number[] | string
  /** The kinds of delivery; at most one is 1. */
  trans1?: 0 | 1
  trans2?: 0 | 1
  trans3?: 0 | 1
  categoryId?: Id
}

export interface NearbyGoods {
  id: Id
  prodName: string
  pic: string
  price: Amount
  oriPrice?: Amount
  soldNum?: number
  /** "1" needs a prescription. */
  medicineType?: string
}

export interface NearbyShop {
  businessId: Id
  businessName: string
  businessPic: string
  businessScore: number
  monthSalesCount: number
  /** As it is shown. */
  distance: string
  prods: NearbyGoods[]
}

export interface TakeoutNearbyShop extends NearbyShop {
  id: Id
  /** The smallest order. */
  moq: Amount
  deliveryFee: Amount
  /** The average spend. */
  avg: Amount
  coupons?: ShopDiscount[]
}

export interface TakeoutCategory {
  id: Id
  /** "1" to "5" have pages of their own. */
  categoryId: string
  categoryName: string
  image: string
}

export interface TakeoutProduct extends NearbyGoods {
  skuList: Sku[]
  skuTree: SkuSpecification[]
}

export interface MenuCategory<Goods = TakeoutProduct> {
  id: Id
  name: string
  data: Goods[]
}

export interface TakeoutProductDetail extends TakeoutProduct {
  shopId?: Id
  /** JSON text. */
  content?: string
}

/** A shop that sells on the spot, of takeout or of the life services. */
export interface LocalShop {
  id: Id
  businessName: string
  businessPic: string
  background?: string
  businessType: TakeoutBusinessType
  score: number
  flavorScore: number
  packageScore: number
  monthSalesCount: number
  dis: string | number
  address: string
  longitude: Amount
  latitude: Amount
  phone: string
  workTime: string
  /** Pictures of the licence, the front and the inside. */
  cert?: string
  imgFront?: string
  imgLobby?: string
  /** Whether the user follows the shop. */
  favor: boolean | number
}

export interface TakeoutShop extends LocalShop {
  moq: Amount
  deliveryFee: Amount
  avg: Amount
  coupons?: ShopDiscount[]
}

export interface TakeoutBasketItem extends BasketItem {
  product?: { medicineType?: string }
}

export interface TakeoutBasketShop {
  id: Id
  businessName: string
  businessType: TakeoutBusinessType
  dis?: string
  coupons?: ShopDiscount[]
}

export interface TakeoutComment {
  /** For the marks of the dish and medicine pages. */
  id: Id
  /** For reports. */
  prodCommId: Id
  childId?: Id
  username: string
  userPic?: string
  createTime: string
  skuContent: string
  /** Addresses joined with ",". */
  skuPics?: string
  isLike: Flag
  likeNum: number
}

export interface LocalCommentStats {
  count: number
  isPicNum: number
}

/** The user's addresses inside and outside the shops' range. */
export interface RangeAddresses {
  Y: UserAddress[]
  N: UserAddress[]
}

export interface TakeoutTimeDay {
  name: string
  /** The day's time slots, and the delivery fee of each. */
  data: string[]
  fee?: Amount[]
}

/** Goods that need prescription data. */
export interface PrescriptionItem {
  basketId: Id
  skuId: Id
  sku: Pick<Sku, 'pic' | 'prodName' | 'skuName'>
  /** `indicationTags` is the JSON text of the illnesses to choose from. */
  product: { id: Id; indicationTags: string }
  /** Whether the data is accepted. */
  flag: boolean
}

/** One goods line of a takeout or life-services order. */
export interface LocalOrderChild {
  id: Id
  prodId: Id
  prodName: string
  skuName: string
  skuPic: string
  skuNum: number
  skuPrice: Amount
  actualSkuPrice: Amount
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
  receivingOrderTime?: string
  diningOutTime?: string
  pickNo?: string
  pickCode?: string
}

export interface LocalServeOrder {
  id: Id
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

export interface TakeoutBuyRequest extends LocalBuyRequest {
  /** 1 picks the order up. */
  selfTake?: 1 | 0 | ''
  selfTakeTime?: string
  selfTakePhone?: string
  /** Empty delivers at once. */
  reserveDeliveryTime?: string
  cutleryNum?: number | string
}

export interface LocalBuyQuote extends BuyQuote {
  totalAmount?: Amount
  unavailableCoupons?: Coupon[]
  /** What is missing to the smallest order. */
  moqTotal?: Amount
}

export interface ShopPlace {
  id: Id
  longitude?: Amount
  latitude?: Amount
}

export interface CommentReport {
  reason: string
  /** The `prodCommId` of the comment. */
  commId: Id
  intro: string
}

export interface ShopReport {
  businessId: Id
  reason: string
  /** Whether the reporter has bought from the shop. */
  orderStatus?: 0 | 1
  phone: string
  intro: string
  /** Addresses joined with ",". */
  pic: string
}

export interface FaqVerdict {
  questionId: Id
  /** 1 solved, 2 not solved. */
  comm: 1 | 2
}

export const listTakeoutNearby = (filter: NearbyFilter & { type?: 1 | 2 }, pageNum: number, pageSize: number) =>
  request<ApiResponse<TakeoutNearbyShop[]>>({
    url: path`/takeout/product/listV2/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

/** Below 0 the top level. */
export const listTakeoutCategories = (parentId: Id) =>
  request<ApiResponse<TakeoutCategory[]>>({ url: path`/takeout/product/category/${parentId}` })

export const getTakeoutProductDetail = (prodId: Id) =>
  request<ApiResponse<TakeoutProductDetail>>({ url: path`/takeout/product/${prodId}` })

export interface TakeoutCommentFilter {
  storeId: Id
  prodId: Id
  evaluate?: Id
  isPic?: 1 | ''
}

export const listTakeoutProductComments = (filter: TakeoutCommentFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<TakeoutComment>>({
    url: path`/takeout/product/comm/sku/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const listTakeoutShopProducts = (menu: { shopId: Id; keywords?: string }) =>
  request<ApiResponse<MenuCategory[]>>({ url: '/takeout/product/list', method: 'POST', data: menu })

export const getTakeoutShopDetail = (shop: ShopPlace) =>
  request<ApiResponse<TakeoutShop>>({ url: '/takeout/business', method: 'POST', data: shop })

export const getTakeoutProductCommentStats = (goods: { storeId: Id; prodId: Id }) =>
  request<ApiResponse<LocalCommentStats>>({
    url: '/takeout/product/comm/num/prod/sku',
    method: 'POST',
    data: goods,
  })

/** The basket of one shop, or of every shop near a place. */
export const listTakeoutBasket = (filter: { shopId: Id } | { longitude: Amount; latitude: Amount }) =>
  request<ApiResponse<BasketGroup<TakeoutBasketItem, TakeoutBasketShop>[]>>({
    url: '/takeout/basket/list',
    method: 'POST',
    data: filter,
  })

export const addTakeoutBasketItem = (item: BasketAddition) =>
  request<ApiResponse>({ url: '/takeout/basket/add', method: 'POST', data: item })

export const updateTakeoutBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/takeout/basket/update', method: 'POST', data: change })

export const delTakeoutBasketItems = (rows: BasketRows) =>
  request<ApiResponse>({ url: '/takeout/basket/del', method: 'POST', data: rows })

/** Puts the goods of an order into the basket again. */
export const reorderTakeoutOrder = (order: { orderId: Id }) =>
  request<ApiResponse>({ url: '/takeout/basket/order/again', method: 'POST', data: order })

export const buyTakeoutOrder = (order: TakeoutBuyRequest) =>
  request<ApiResponse<LocalBuyQuote>>({ url: '/takeout/order/buy', method: 'POST', data: order })

/** `submit` "0" asks which goods need prescription data, "1" stores it. */
export type DiseaseUpdate =
  | { orderNumber: string; submit: '0' }
  | {
      orderNumber: string
      submit: '1'
      receiverInfo: { medicine_person_id: Id; disease: { prodId: Id; disease: string[] }[] }
    }

export const updateTakeoutOrderDisease = (update: DiseaseUpdate) =>
  request<ApiResponse<PrescriptionItem[]>>({ url: '/takeout/order/disease/update', method: 'POST', data: update })

export const followTakeoutShop = (shop: { businessId: Id }) =>
  request<ApiResponse>({ url: '/takeout/business/favorite/add', method: 'POST', data: shop })

export const unfollowTakeoutShop = (shopId: Id) =>
  request<ApiResponse>({ url: path`/takeout/business/favorite/del/${shopId}`, method: 'DELETE' })

export const listTakeoutOrders = (filter: LocalOrderFilter) =>
  request<ApiRows<LocalOrder>>({ url: '/takeout/order/list', method: 'POST', data: filter })

/** Several shops go joined with ",". */
export const getTakeoutRangeAddresses = (shops: { shopIds: Id }) =>
  request<ApiResponse<RangeAddresses>>({ url: '/takeout/order/getRangeShop', method: 'POST', data: shops })

/** The times to pick an order up, or with a place those to have it delivered there. */
export const listTakeoutTimeSlots = (shop: { shopId: Id; longitude?: Amount; latitude?: Amount }) =>
  request<ApiResponse<TakeoutTimeDay[]>>({ url: '/takeout/business/time/area', method: 'POST', data: shop })

export const getTakeoutOrderDetail = (id: Id) =>
  request<ApiResponse<LocalOrder>>({ url: path`/takeout/order/get/${id}` })

export const delTakeoutServeOrders = (ids: Id | readonly Id[]) =>
  request<ApiResponse>({ url: path`/takeout/order/serveOrder/${joinIds(ids)}`, method: 'DELETE' })

export const getTakeoutRefundReasons = () =>
  request<ApiResponse<{ refundReason: RefundReason[] }>>({ url: '/takeout/order/serveOrder/return/config' })

/** A paid order needs a reason, and the shop's consent. */
export const cancelTakeoutOrder = (order: { orderId: Id; reason?: string }) =>
  request<ApiResponse>({ url: '/takeout/order/cancel', method: 'POST', data: order })

/** `msg` is the number of the report. */
export const reportTakeoutComment = (report: CommentReport) =>
  request<ApiResponse>({ url: '/takeout/report/comm', method: 'POST', data: report })

/** `msg` is the number of the report. */
export const reportTakeoutShop = (report: ShopReport) =>
  request<ApiResponse>({ url: '/takeout/report/business', method: 'POST', data: report })

// Comments on the page of a shop.

export const likeTakeoutComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/takeout/product/comm/like', method: 'POST', data: mark })

export const unlikeTakeoutComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/takeout/product/comm/isLike', method: 'POST', data: mark })

// Comments on the page of a dish or medicine.

export const likeTakeoutSkuComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/takeout/product/comm/sku/like', method: 'POST', data: mark })

export const unlikeTakeoutSkuComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/takeout/product/comm/sku/isLike', method: 'POST', data: mark })

/** `msg` says what came of it. */
export const remindTakeoutOrder = (order: { orderId: Id }) =>
  request<ApiResponse>({ url: '/takeout/order/reminder', method: 'POST', data: order })

export const rateTakeoutFaqAnswer = (verdict: FaqVerdict) =>
  request<ApiResponse>({ url: '/takeout/consult/comm', method: 'POST', data: verdict })
