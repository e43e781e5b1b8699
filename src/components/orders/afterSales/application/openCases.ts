import { nav } from '@/kit/nav'
import type { OrderKind } from '../../orderRecord'

/** The order list on its tab of after-sales cases, where a new one stands first. */
export const openCases = (kind?: OrderKind) => nav.push('/pagesA/orderList/index', { kind, curOrderStatus: 5 })
