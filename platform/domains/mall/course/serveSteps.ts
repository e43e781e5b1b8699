import type { Order, OrderLine, ServeRecord, ServeStep } from '../records/orderTypes'
import type { Kind } from '../records/units'

/** How far after-sales applications are, and what that means for their goods. */

/** What the buyer wants. Warehouses exchange nothing: there type 3 is a refund for goods that never came. */
export function wayOf(kind: Kind, type: ServeRecord['type']): 'refund' | 'return' | 'exchange' {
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

/** Goods in an open case wait for its end. */
export const isInService = ({ serves }: OrderLine) => serves.some(isServeOpen)

/**
 * Whether after-sales have, or had, the last word on goods. An application that was withdrawn or refused leaves the way
 * free for another, and so does a refund of a part: the goods go on with the rest.
 */
export const isServed = ({ kind }: Pick<Order, 'kind'>, line: OrderLine) =>
  isInService(line) || line.serves.some(({ step, type }) => step === 'done' && (line.status === 5 || wayOf(kind, type) === 'exchange'))
