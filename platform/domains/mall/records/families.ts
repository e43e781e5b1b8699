import type { Kind } from './units'

/** The same addresses serve the three kinds of orders, each below its own prefix. */
export interface Family {
  kind: Kind
  prefix: string
  /** What it is called in the wallet. */
  name: string
  payType: string
  listMethod: 'get' | 'post'
  listPath: string
}

export const families: Family[] = [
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
