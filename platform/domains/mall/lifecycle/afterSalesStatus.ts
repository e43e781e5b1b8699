/** The progress of after-sales applications, and what it means for the goods. */
import type { Order, OrderLine, ServeRecord, ServeStep } from '../records/orderTypes'
import type { GoodsKind } from '../records/skus'

/** What an application asks for. Warehouses offer no exchange: their type 3 is a refund for goods that never arrived. */
export function remedyOf(kind: GoodsKind, type: ServeRecord['type']): 'refund' | 'return' | 'exchange' {
  if (type === 2) return 'return'
  return type === 3 && kind !== 'warehouse' ? 'exchange' : 'refund'
}

const statuses: Record<ServeStep, 1 | 2 | 3 | 4 | 5> = {
  applied: 1,
  agreed: 2,
  sentBack: 2,
  returned: 2,
  replaced: 2,
  done: 3,
  refused: 4,
  withdrawn: 5,
}

/** 1 applied, 2 under way, 3 done, 4 refused, 5 withdrawn. */
export const serveStatusOf = ({ step }: Pick<ServeRecord, 'step'>) => statuses[step]

export const isServeOpen = (serve: ServeRecord) => serveStatusOf(serve) <= 2

/** Whether a line has an open after-sales application. Until that is closed, the line cannot be sent or confirmed as received. */
export const hasOpenAfterSales = ({ serves }: OrderLine) => serves.some(isServeOpen)

/**
 * Whether a line is in after-sales or was closed by it, so that no other application can be made. Refused and withdrawn
 * applications do not count, nor do partial refunds.
 */
export const hasAfterSales = ({ kind }: Pick<Order, 'kind'>, line: OrderLine) =>
  hasOpenAfterSales(line) ||
  line.serves.some(({ step, type }) => step === 'done' && (line.status === 5 || remedyOf(kind, type) === 'exchange'))
