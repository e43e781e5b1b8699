/*
 * Holds the list of courier companies and serves it whole, without paging, in the row format of
 * the seller console.
 */
import type { DeliveryCompany } from '@/api/storeOrders'
import type { Platform } from '../../../platform'

/**
 * The entries are sorted by `deliveryCode`, and the endpoint returns them in this order. The code
 * identifies a company, while `deliveryName` is the text to show.
 */
export const companies: DeliveryCompany[] = [
  { deliveryCode: 'debangkuaidi', deliveryName: '德邦快递' },
  { deliveryCode: 'ems', deliveryName: 'EMS' },
  { deliveryCode: 'jd', deliveryName: '京东物流' },
  { deliveryCode: 'jtexpress', deliveryName: '极兔速递' },
  { deliveryCode: 'shentong', deliveryName: '申通快递' },
  { deliveryCode: 'shunfeng', deliveryName: '顺丰速运' },
  { deliveryCode: 'youzhengguonei', deliveryName: '邮政快递包裹' },
  { deliveryCode: 'yuantong', deliveryName: '圆通速递' },
  { deliveryCode: 'yunda', deliveryName: '韵达快递' },
  { deliveryCode: 'zhongtong', deliveryName: '中通快递' },
]

/** The courier companies. Open to everyone, because buyers need them to return goods and have no seller token. */
export function serveCouriers({ storeApi }: Platform) {
  // `total` is the length of the full list, because nothing is filtered out.
  storeApi.get('/store/store/delivery/list', 'anyone', () => ({ code: 200, msg: '查询成功', rows: companies, total: companies.length }))
}
