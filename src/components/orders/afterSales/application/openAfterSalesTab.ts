import { nav } from '@/kit/nav'
import type { OrderKind } from '../../orderRecord'

/** Opens the after-sales tab of the order list, where a new case comes first. */
export const openAfterSalesTab = (kind?: OrderKind) => nav.push('/pagesA/orderList/index', { kind, curOrderStatus: 5 })
