import { expect, test, vi } from 'vitest'
import type { Account } from './accounts'
import { setDevicePosition } from './device'
import { openPage } from './page'

const goods = { prodName: '牛肉面', price: 18.8, oriPrice: 25, soldNum: 67 }
const shop = {
  id: 7, shopId: 7, businessId: 7, businessName: '林间小店', businessScore: 4.7, score: 4.7, monthSalesCount: 321, distance: '1.2km',
  dis: '1.2km', moq: 20, deliveryFee: 3.5, avg: 42, coupons: [{ fullUsable: 30, value: 6 }], prods: [{ id: 70, ...goods }],
} // prettier-ignore
const takeoutShop = {
  ...shop, businessType: '1', flavorScore: 4.2, packageScore: 4.5, address: '清波巷9号', workTime: '08:00-21:30', isOpen: true,
} // prettier-ignore
const review = {
  prodCommId: 5, username: '何晴', createTime: '2026-05-01 08:09:10', score: 4, totalScore: 4, riderComm: 1, content: '汤很鲜',
  skuName: '牛肉面', isLike: 0, likeNum: 2, replyContent: '欢迎再来', businessName: '林间小店',
  qmProdCommAppend: { createTime: '2026-05-03 11:12:13', content: '又来了一次' },
} // prettier-ignore

const line = { prodId: 70, prodName: '牛肉面', skuName: '大份', skuNum: 2, skuPrice: '25.00', actualSkuPrice: '18.80' }
const order = {
  id: 3, orderNumber: 'T17', storeId: 7, storeName: '林间小店', actualPay: '43.10', totalPrice: '47.30', couponValue: '6.00', payType: '1',
  orderTime: '2026-05-01 08:00:00', payTime: '2026-05-01 08:01:00', businessType: '1', payStatus: 2, orderStatus: 2, remark: '少放辣',
  orderChildList: [{ id: 30, ...line }],
  childOrderList: [{ id: 30, goodsInfo: JSON.stringify(line) }],
  qmOrderInfo: {
    transType: '2', orderStatus: 2, consignee: '何晴', phone: '16600001111', address: '文苑路7号', packFee: '1.50', deliveryFee: '3.20',
    cutleryNum: 3, pickNo: '012', distance: 1.4,
  },
  qmServeOrderList: [],
} // prettier-ignore
const orderWithRider = {
  ...order,
  orderStatus: 4,
  riderName: '孙师傅',
  qmOrderInfo: { ...order.qmOrderInfo, transType: '1', orderStatus: 4 },
}

const region = { province_name: '浙江省', city_name: '杭州市', area_name: '西湖区' }
const address = {
  id: 4,
  consignee: '何晴',
  phone: '16600001111',
  info: '文苑路7号',
  title: '公司',
  status: 1,
  address: JSON.stringify(region),
}
const shippedFrom = {
  deliveryPerson: '林夏', deliveryPhone: '16600002222', provinceName: '江苏省', cityName: '苏州市', areaName: '姑苏区', address: '平江路5号',
} // prettier-ignore
const mallOrder = {
  id: 7,
  actualPay: 37.5,
  storeName: '林间小店',
  orderChildList: [
    {
      ...{ id: 71, orderId: 7, status: 2, logisticsNo: 'SF1', deliveryCode: 'shunfeng' },
      goodsInfo: JSON.stringify({ ...line, prodName: '帆布包', skuName: '米白' }),
      shippingInfo: JSON.stringify(shippedFrom),
      receiverInfo: JSON.stringify({ confirm_person: '何晴', confirm_phone: '16600001111', ...region, address: '文苑路7号' }),
    },
  ],
}
/** An order with this status, which is also part of the shop's name. */
const orderAt = (orderStatus: number) => ({
  ...mallOrder,
  ...{ id: orderStatus, orderStatus, storeName: `${orderStatus}号店` },
  orderChildList: [{ ...mallOrder.orderChildList[0], id: orderStatus + 70, orderStatus }],
})

interface Case {
  page: string
  as?: Account
  /** What the server returns. Each field has a different value. */
  replies: Record<string, unknown>
  taps?: string[]
  /** How the page shows that, without spaces and line breaks. A missing or misplaced value stands out. */
  text: string | string[]
}

const cases: Record<string, Case> = {
  'a life service shop': {
    page: 'lifeServices/index',
    replies: { '/city/products/1/*': [{ ...shop, serviceType: 2, areaName: '西湖区', street: '清波巷9号' }] },
    text: '林间小店4.7分上门月销3211.2km西湖区清波巷9号折扣价￥18.8￥25牛肉面',
  },
  'goods of a nearby shop': {
    page: 'takeout/KingKongPage/index3?categoryId=3&name=超市',
    replies: { '/takeout/product/listV2/1/*': [shop] },
    text: '林间小店1.2km牛肉面￥18.8￥25',
  },
  'a cloud warehouse': {
    page: 'warehouse/index',
    replies: { '/warehouse/product/listV2/1/*': { data: [{ ...shop, time: '约9分钟', products: [goods] }], total: 1 } },
    text: '林间小店约9分钟1.2km牛肉面¥18.8',
  },
  'the earnings of a shop window': {
    page: 'mine/shopwindow/windowRevenue',
    as: 'seller',
    replies: {
      '/order/showcase/balance': { total: '127.50', unsettled: '269.26', expired: '58.69' },
      '/order/showcase/balance/list/1/*': [
        { id: 1, storeName: '林间小店', goodsInfo: JSON.stringify(goods), createTime: '2026-05-01 08:09:10', earn: '7.02' },
      ],
    },
    text: ['127.50总收益(元)269.26待收益(元)58.69失效收益(元)', '牛肉面店铺名称：林间小店下单时间：2026-05-0108:09:10商品收益：¥7.02'],
  },
  'the earnings of a merchant': {
    page: 'lifeServicesSeller/sale',
    as: 'seller',
    replies: {
      '/city-store/order/saleStatistics': { allIncome: '15736.00', income: '5238.00', waitIncome: '2664.00', loseIncome: '247.00' },
      '/city-store/order/saleList': [{ id: 1, orderNumber: 'L17', updateTime: '2026-05-01 08:09:10', income: '99.00' }],
    },
    text: ['总收益15736.00', '已收益5238.00待收益2664.00失效收益247.00订单号：L17+99.002026-05-0108:09:10收益'],
  },
  'goods in the search results': {
    page: 'takeout/searchPage/index',
    taps: ['切换商品'],
    replies: { '/takeout/product/category/list': [], '/takeout/product/listV2/1/*': [shop] },
    text: '牛肉面月售671.2km￥18.8￥25林间小店4.7分起送价20|配送费3.5|人均42',
  },
  'a customer review of a shop': {
    page: 'takeout/store/index?shopId=2',
    taps: ['评价 8'],
    replies: { '/takeout/product/comm/1/*': [review] },
    text: '何晴2026-05-0108:09:10满意度汤很鲜TA的推荐：牛肉面有用商家回复欢迎再来追评2026-05-0311:12:13又来了一次',
  },
  'a review by the user': {
    page: 'takeout/mine/evaluate/index',
    replies: { '/takeout/product/comm/user/1/*': [review] },
    text: '林间小店2026-05-0108:09:10满意度骑手评分满意汤很鲜商家回复欢迎再来追评2026-05-0311:12:13又来了一次删除',
  },
  'an order in progress': {
    page: 'takeout/order/detail?orderId=3',
    replies: { '/takeout/order/get/3': order },
    taps: ['展示更多'],
    text: '林间小店牛肉面大份×2￥18.80￥25.00打包费￥1.50配送费￥3.20总优惠￥6.00实付款￥43.10订单信息收货地址文苑路7号收货人信息何晴16600001111订单号码T17支付方式微信支付下单时间2026-05-0108:01:00配送服务商家自送',
  },
  'an order in the shop console': {
    page: 'takeoutSeller/index',
    as: 'seller',
    replies: { '/wmstore/takeout/order/list': [order] },
    taps: ['展开完整信息'],
    text: '#012立即送达待出餐何晴手机尾号1111用户1.4km|点击查看配送地址有备注｜1种商品，共2件，本单预计收入47.30商家正在出餐出餐完成备注少放辣1种商品，共2件牛肉面(大份)x2¥25.00小计¥50.00包装费¥1.50商家活动支出-¥6.00平台服务费-¥0顾客支付配送费¥3.20下单2026-05-0108:00:00收起信息单号T17',
  },
  'a takeout shop': {
    page: 'takeout/store/index?shopId=7',
    replies: { '/takeout/business': takeoutShop },
    text: '林间小店起送价￥20|配送费￥3.5|人均￥424.7分月销321满30减6地址：清波巷9号1.2km',
  },
  'the scores of a shop': {
    page: 'takeout/store/index?shopId=7',
    taps: ['评价 5'],
    replies: { '/takeout/business': takeoutShop },
    text: '4.7商家评分味道4.2包装4.5',
  },
  'the details of a shop': {
    page: 'takeout/store/index?shopId=7',
    taps: ['商家'],
    replies: { '/takeout/business': takeoutShop },
    text: '商家林间小店清波巷9号查看食品安全档案营业时间：08:00-21:30',
  },
  'an address in the address list': {
    page: 'takeout/address/index',
    replies: { '/user/getAddress': [address] },
    text: '文苑路7号默认公司何晴·16600001111',
  },
  'an order with a rider': {
    page: 'takeout/order/detail?orderId=3',
    replies: { '/takeout/order/get/3': orderWithRider },
    taps: ['展示更多'],
    text: '配送服务Orvane快送配送骑手孙师傅',
  },
  'goods to be returned': {
    page: 'orderRequestRefund/index?refundStatus=2&childsId=71&id=7',
    replies: { '/order/list': [mallOrder] },
    text: '寄件地址平江路5号林夏16600002222江苏省苏州市姑苏区',
  },
  'goods to be exchanged': {
    page: 'orderRequestRefund/index?refundStatus=3&childsId=71&id=7',
    replies: { '/order/list': [mallOrder] },
    text: '换新商品*米白帆布包退货方式请选择寄件地址平江路5号林夏16600002222江苏省苏州市姑苏区我的收货地址文苑路7号何晴16600001111浙江省杭州市西湖区',
  },
  'mall orders': {
    page: 'orderList/index',
    replies: { '/order/list': [1, 2, 3, 4, 5, 6].map(orderAt) },
    text: [
      '1号店待发货帆布包￥25.00米白x2含运费险服务实付款￥37.5申请退款催发货',
      '2号店待收货',
      '3号店已完成',
      '4号店已取消',
      '5号店已退款',
      '6号店待支付',
    ],
  },
  'a parcel': {
    page: 'orderLogistics/index?id=7&childId=71',
    replies: { '/order/list': [mallOrder] },
    text: ['顺丰速运SF1', '送至文苑路7号何晴16600001111', '帆布包￥25.00米白x2'],
  },
  'an unpaid service': {
    page: 'lifeServices/order/detailWaitPay/index?orderId=3',
    replies: { '/city/order/get/3': { ...order, payStatus: 1, payTime: '', timeoutDate: '2099-01-01 00:00:00', qmOrderOsa: [] } },
    text: '林间小店牛肉面大份×2￥18.80￥25.00总优惠￥6.00实付款￥43.10',
  },
  'a refund that a merchant has refused': {
    page: 'lifeServicesSeller/index',
    as: 'seller',
    taps: ['退款'],
    replies: { '/city-store/serveOrder/list': [{ id: 9, serveStatus: 4, supplement: '不想要了', rejectReason: '已当面确认' }] },
    text: '用户申请退款退款原因：不想要了拒绝退款原因退款原因：已当面确认',
  },
  'a similar home': {
    page: 'house/categoryPage/rent/detail?id=3',
    replies: {
      '/house/recommendProperties/1/5': [
        {
          ...{ id: 9, ilk: 'rent', propertyType: 1, title: '晴川里两居', price: 4300, address: '桂花路8号' },
          propertiesLayout: { room: 2, living: 1, bath: 1, areaSize: 76, orientation: '西' },
        },
      ],
    },
    text: '晴川里两居2室1厅1卫|76㎡|西|桂花路8号4300元/月',
  },
  'a red packet': {
    page: 'takeout/mine/coupon/index',
    replies: {
      '/takeout/coupon/user/list/1/*': [
        { id: 1, name: '外卖红包', value: 3, fullUsable: 25, endTime: '2026-05-09 23:59:59', state: 0, used: 0 },
      ],
    },
    text: '外卖红包有效期至2026-05-0923:59:59满25元可用￥3',
  },
}

test.each(Object.entries(cases))('shows each value of %s in its place', async (_, { page, as, replies, taps = [], text }) => {
  setDevicePosition()
  const screen = await openPage(`/pagesA/${page}`, {
    as,
    before({ reply }) {
      for (const [address, data] of Object.entries(replies)) reply(address, { code: 200, data, rows: data, total: 1 })
    },
  })
  for (const tap of taps) await screen.tap(tap)
  const read = () => screen.text().replace(/\s+/g, '')
  for (const part of [text].flat()) await vi.waitFor(() => expect(read()).toContain(part))
})
