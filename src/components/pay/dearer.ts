import { formatPrice } from '@/core/format'
import { subtractDecimal, type Decimal } from '@/core/money'
import { toast } from '@/kit/feedback'

const CENT = 0.01

/** For an order that has just been made: a price may have risen since its page showed the sum. Undefined: it showed none. */
export function tellIfDearer(shown: Decimal, due: Decimal) {
  if (shown == null || subtractDecimal(due, shown) < CENT) return
  toast(`价格有变动：原￥${formatPrice(shown)}，现￥${formatPrice(due)}`, 4000)
}
