import { expect, test } from 'vitest'
import { chartOf, countStars, series } from './promotion'
import { earningOf, estimateEarning, goodsIdOf, ratioOf, shopIdOf, type WindowRecord } from './windowGoods'

test.each([
  [100, 15, 15],
  ['19.9', '12', 2.39],
  [0.1, 3, 0],
  ['', 10, 0],
  [20, undefined, 0],
])('a sale for %j with a commission of %j per cent earns %j', (price, ratio, earning) =>
  expect(estimateEarning(price, ratio)).toBe(earning),
)

test.each<[string, Partial<WindowRecord>, unknown[]]>([
  ['goods that can be added to a shop window', { liveRatio: 12, distribution: 5, shopId: 3 }, [1, 3, 12, 2.4]],
  ['goods without a commission for live streams', { liveRatio: '', distribution: 10, businessId: 4 }, [1, 4, 10, 2]],
  ['goods with a live stream commission of 0', { liveRatio: 0, distribution: 10, shopId: 3 }, [1, 3, 0, 0]],
  ['goods in a shop window', { prodId: 9, businessId: 4, distribution: 10, earn: '1.99' }, [9, 4, 10, '1.99']],
])('reads the ids, the commission rate and the earnings of %s', (_, fields, read) => {
  const goods = { id: 1, prodName: '', pic: '', price: 20, ...fields }
  expect([goodsIdOf(goods), shopIdOf(goods), ratioOf(goods), earningOf(goods)]).toEqual(read)
})

test.each([
  [undefined, 0],
  [0, 0],
  [49, 2],
  [50, 3],
  [100, 5],
  [130, 5],
])('the score %j fills %i stars', (score, stars) => expect(countStars(score)).toBe(stars))

test.each([
  [7, [1, 1, 1, 1, 1, 1, 1], [1, 2, 3, 4, 5, 6, 7]],
  [10, [3, 3, 3], [3, 6, 9]],
  [0, [], []],
])('computes the values and labels for a chart of %i days', (days, values, labels) => {
  const daily = Array<string>(days).fill('1')
  expect(chartOf({ soldCount: 0, viewCount: 0, orderCount: 0, sold: daily, view: daily, order: daily }, series[1])).toEqual({
    values,
    labels,
  })
})
