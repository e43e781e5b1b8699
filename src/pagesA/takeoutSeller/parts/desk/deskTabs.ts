import type { TakeoutSellerPendingCounts } from '@/api/takeoutSellerOrders'

/** A tab of the desk. `value` is the server's `status`, except for refunds, which have a list of their own. */
export interface DeskTab {
  text: string
  value: 1 | 21 | 2 | 30 | 8 | 6
  /** The pending count shown next to the tab. */
  counter?: keyof TakeoutSellerPendingCounts
}

export const REFUNDS = 30

const refunds: DeskTab = { text: '退款', value: REFUNDS, counter: 'serveOrder' }
const undelivered: DeskTab = { text: '配送异常', value: 8, counter: 'abnormalOrder' }

export const tabSets = {
  待处理: [
    { text: '新订单', value: 1, counter: 'newOrder' },
    { text: '进行中', value: 21, counter: 'performOrder' },
    { text: '待出餐', value: 2, counter: 'waitOutOrder' },
    refunds,
    undelivered,
  ],
  历史订单: [{ text: '已完成', value: 6 }, refunds, undelivered],
} satisfies Record<string, DeskTab[]>

export type TabSet = keyof typeof tabSets
