import { expect, test } from 'vitest'
import type { CarSummary } from '@/api/cars'
import { createPlatform } from '~platform/index'
import { cars } from '~platform/domains/cars/records/cars'
import { enquiries, favourites, visits } from '~platform/domains/cars/records/buyerActivity'
import { stores } from '~platform/domains/cars/records/stores'
import { demoUser } from '~platform/domains/people/records'
import { openPage } from '~test/page'
import { groupByDay } from '../parts/mine/browsingDays'

test('groups cars by day, whatever the format of the date', () => {
  const times = ['2026-05-02 10:00:00', '2026/05/02 09:00:00', '2026-05-02T08:00:00', '', '2026-05-01 09:00:00']
  const rows = times.map((createTime, prodId) => ({ prodId, createTime, qmCarProduct: {} as CarSummary }))
  expect(groupByDay(rows).map(({ day, rows }) => [day, rows.map(({ prodId }) => prodId)])).toEqual([
    ['2026-05-02', [0, 1, 2]],
    ['2026-05-01', [4]],
  ])
})

test('viewed cars can be searched by name and opened', async () => {
  const screen = await openPage('/pagesA/usedCar/mine/footprint')
  const { db } = screen.platform
  await screen.see('今天')
  const { carId } = db(visits).list({ userId: demoUser.buyer })[3]!
  const { series } = db(cars).get(carId)!
  await screen.type('请输入您想要搜索的内容', series, { enter: true })
  expect(screen.queryAll('h3').map(({ textContent }) => textContent)).toEqual([series])
  await screen.tap(screen.query('h3')!)
  expect(screen.route()).toEqual({ path: '/pagesA/usedCar/carDetail', query: { carId: `${carId}` } })
})

test('deletes favourites one by one or together, and only the chosen ones', async () => {
  const platform = createPlatform()
  const { db } = platform
  db(favourites).add({ userId: demoUser.seller, carId: 7 })
  // More than one page.
  for (const carId of [40, 41, 42, 43, 44, 45, 46]) db(favourites).add({ userId: demoUser.buyer, carId })
  const kept = () => db(favourites).list({ userId: demoUser.buyer })
  const seriesOf = ({ carId }: { carId: number }) => db(cars).get(carId)!.series
  const [oldest, second] = kept()

  const screen = await openPage('/pagesA/usedCar/mine/myCollect', { platform })
  await screen.scrollToEnd()
  await screen.see('商品下架')
  screen.reply('DELETE /car/del/favorite/*', { code: 500, msg: '系统繁忙' }, { once: true })
  await screen.tap('删除', { near: seriesOf(oldest!) })
  expect([kept().length, screen.queryAll('h3').length]).toEqual([13, 13])
  await screen.tap('删除', { near: seriesOf(oldest!) })
  expect(kept()).not.toContain(oldest)
  // Another device has removed it.
  const gone = kept().at(-1)!
  db(favourites).remove(gone.id)
  await screen.tap('删除', { near: seriesOf(gone) })
  expect(screen.text()).not.toContain(seriesOf(gone))

  await screen.tap('管理')
  await screen.tap('全选')
  await screen.tap('退出管理')
  await screen.tap('管理')
  expect(screen.queryAll('[role=checkbox][aria-checked=true]')).toEqual([])
  await screen.tap('全选')
  await screen.tap('选择', { near: seriesOf(second!) })
  expect(screen.query('footer [role=checkbox]')?.getAttribute('aria-checked')).toBe('false')
  await screen.tap(screen.queryAll('footer button').at(-1)!)
  expect(screen.toasts().at(-1)).toBe('删除成功')
  expect(kept()).toEqual([second])
  expect(screen.queryAll('h3').map(({ textContent }) => textContent)).toEqual([seriesOf(second!)])
  expect(db(favourites).count({ userId: demoUser.seller })).toBe(1)

  await screen.tap('全选')
  await screen.tap(screen.queryAll('footer button').at(-1)!)
  await screen.see('暂无收藏')
  expect([kept(), screen.button('退出管理'), screen.button('管理')]).toEqual([[], undefined, undefined])
})

test('an enquiry shows its store and can call it', async () => {
  const screen = await openPage('/pagesA/usedCar/mine/askPrice')
  const { db } = screen.platform
  const { carId, storeId } = db(enquiries).list({ userId: demoUser.buyer })[1]!
  const { businessName, phone } = db(stores).get(storeId)!
  await screen.see(businessName)
  await screen.tap('联系商家', { near: db(cars).get(carId)!.series })
  await screen.see(`+86-${phone}`)
})
