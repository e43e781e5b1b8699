import type { GoodsKind } from './skus'

/** One of the three kinds of orders. They have the same endpoints under different prefixes. */
export interface OrderEndpoints {
  kind: GoodsKind
  prefix: string
  /** How the wallet names these orders. */
  name: string
  payType: string
  listMethod: 'get' | 'post'
  listPath: string
}

export const orderEndpoints: OrderEndpoints[] = [
  { kind: 'mall', prefix: '/order', name: '商城订单', payType: 'normal', listMethod: 'post', listPath: '/order/list' },
  {
    kind: 'warehouse',
    prefix: '/warehouse/order',
    name: '自云仓订单',
    payType: 'warehouse',
    listMethod: 'post',
    listPath: '/warehouse/order/list',
  },
  { kind: 'dealer', prefix: '/dealer/order', name: '代理订单', payType: 'dealer', listMethod: 'get', listPath: '/dealer/order/listV2' },
]
