import { formatPrice } from '@/core/format'
import { subtractDecimal, type Decimal } from '@/core/money'
import { toast } from '@/kit/feedback'

const CENT = 0.01

/** Tells the user if a new order costs more than the page had shown. `shown` is undefined if the page showed no price. */
export function warnIfPriceRose(shown: Decimal, newPrice: Decimal) {
  if (shown == null || subtractDecimal(newPrice, shown) < CENT) return
  toast(`价格有变动：原￥${formatPrice(shown)}，现￥${formatPrice(newPrice)}`, 4000)
}
