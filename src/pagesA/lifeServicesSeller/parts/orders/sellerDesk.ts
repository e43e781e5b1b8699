import * as orders from '@/api/lifeStoreOrders'
import { createListLoader, type DeskFilter, type DeskSide } from '@/components/localConsole/bookings/desk'
import type { ApiRows } from '@/core/request'
import { readOrder, readRefund, type DeskOrder } from './deskOrder'
import { ABNORMAL_TAB } from './orderCard'

const tab = (text: string, value: number, request: (filter: DeskFilter) => Promise<ApiRows<orders.StoreOrder>>) => ({
  text,
  value,
  list: createListLoader(request, readOrder),
})

export const sellerDesk: DeskSide<DeskOrder, orders.StoreReservation> = {
  area: 'lifeServicesSeller',
  searchKey: 'searchQueryLifeServicesSeller',
  tabs: [
    tab('新订单', 1, orders.listLifeStoreOrders),
    tab('已预约', 2, orders.listLifeStoreReservations),
    tab('进行中', 3, orders.listLifeStoreInProgressOrders),
    { text: '退款', value: 4, list: createListLoader(orders.listLifeStoreServeOrders, readRefund) },
    tab('已完成', 5, orders.listLifeStoreFinishedOrders),
    tab('异常单', ABNORMAL_TAB, orders.listLifeStoreAbnormalOrders),
  ],
  listBookedDates: orders.listLifeStoreBookedDates,
  listDay: orders.listLifeStoreDayReservations,
}
