import type { GiftPeriod, GiftSummaryRow } from '@/api/liveGifts'
import { formatDate, toChinaTime } from '@/core/dates'
import { addDecimal, multiplyDecimal } from '@/core/money'

/** The last seven days and today. */
export const lastWeek = (): GiftPeriod => ({ start: toChinaTime().subtract(7, 'day').format('YYYY-MM-DD'), end: formatDate(Date.now()) })

/** Changes the first or the last day. If they are then in the wrong order, the other one moves along. */
export function withDay({ start, end }: GiftPeriod, side: keyof GiftPeriod, day: string): GiftPeriod {
  return side === 'start' ? { start: day, end: day > end ? day : end } : { start: day < start ? day : start, end: day }
}

export const totalOf = (tally: readonly Pick<GiftSummaryRow, 'giftPrice' | 'num'>[]): number =>
  tally.reduce((total, { giftPrice, num }) => addDecimal(total, multiplyDecimal(giftPrice, num)), 0)
