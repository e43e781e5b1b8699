import { expect, test } from 'vitest'
import { videos } from '~platform/domains/live/records/videos'
import { browsedProducts, products, type Product } from '~platform/domains/mall/records/goods'
import { demoUser } from '~platform/domains/people/records'
import { openPage, type Screen } from '~test/page'
import { groupHistoryByDay } from './parts/visits'

const visit = (id: number, visitTime: string) => ({ id, goodsId: id + 100, prodPic: '', prodPrice: id, visitTime })

test('groups visits by day, in the order of the server', () => {
  const days = groupHistoryByDay([
    visit(1, '2026-05-02 10:00:00'),
    visit(2, '2026-05-01 09:00:00'),
    visit(3, '2026-05-02 08:00:00'),
    visit(4, undefined as never),
  ])
  expect(days.map(({ visitTime, children }) => [visitTime, ...children.map(({ id }) => id)])).toEqual([
    ['2026-05-02', 1, 3],
    ['2026-05-01', 2],
    ['', 4],
  ])
})

test("only opening an item's own page counts as a visit, both for the buyer and for the seller", async () => {
  const screen = await openPage('/pages/shoppingCart/unTarbarIndex')
  const { platform } = screen
  const video = platform.db(videos).find(({ prodId }) => prodId > 0)!
  const [{ id: goodsId }] = platform.db(products).list({ shopId: 1, status: 1 }) as [Product]
  const countViews = async () => {
    const home = await openPage('/pagesA/myStore/index', { as: 'seller', platform })
    await home.see('今日总流量')
    return /(\d+)\s*今日总流量|今日总流量\s*(\d+)/.exec(home.text())!.slice(1).join('')
  }
  const before = await countViews()

  const watching = await openPage(`/pagesA/live/shortVideoDetailPage/index?ids=${video.id}`, { platform })
  expect(watching.sent.to('/product/*').map(({ path }) => path)).toContain(`/product/${video.prodId}`)
  const trace = () => platform.db(browsedProducts).list({ userId: demoUser.buyer })
  expect([trace(), await countViews()]).toEqual([[], before])

  await openPage(`/pages/commodity/index?ids=${goodsId}`, { platform })
  expect(trace().map(({ prodId }) => prodId)).toEqual([goodsId])
  expect(await countViews()).toBe(`${Number(before) + 1}`)
})

const marks = (screen: Screen) => screen.queryAll('article [role=checkbox]')
const last = (screen: Screen) => screen.sent.last('DELETE /traces/browsing/*')?.path

test('deletes the selected visits, even if the time filter hides them', async () => {
  const screen = await openPage('/pagesA/myFootprint/index', { as: 'seller' })
  await screen.see(/¥/)
  const count = screen.queryAll('article').length
  await screen.tap('管理')
  await screen.tap('删除')
  expect(screen.toasts()).toEqual(['请勾选的商品'])

  await screen.tap('全选')
  await screen.see(`已选${count}件宝贝`)
  await screen.tap(marks(screen)[0]!)
  await screen.see(`已选${count - 1}件宝贝`)
  expect(screen.query('footer [role=checkbox]')!.getAttribute('aria-checked')).toBe('false')
  await screen.tap('全选')
  await screen.tap('全选')
  await screen.tap(marks(screen)[1]!)

  await screen.tap('筛选浏览时间')
  await screen.type('结束时间', '2020-01-01T00:00')
  expect(screen.sent.last('/traces/browsing/list')!.query).toMatchObject({ pageNum: '1', pageSize: '13', endTime: '2020-01-01 00:00:00' })
  await screen.see('暂无足迹')
  await screen.back()
  await Promise.all([screen.tap('删除'), screen.tap('删除')])
  expect(screen.sent.to('DELETE /traces/browsing/*')).toHaveLength(1)
  expect(last(screen)).toMatch(/^\/traces\/browsing\/\d+$/)
  await screen.see('已选0件宝贝')
})

test('deletes all of 500 visits but one', async () => {
  const all = Array.from({ length: 500 }, (_, at) => visit(at + 1, `2026-05-${String(28 - Math.floor(at / 20)).padStart(2, '0')} 10:00:00`))
  const screen = await openPage('/pagesA/myFootprint/index', {
    before: ({ reply }) => reply('/traces/browsing/list', ({ query }) => ({ code: 200, rows: query.pageNum === '1' ? all : [] })),
  })
  await screen.scrollToEnd()
  await screen.tap('管理')
  await screen.tap('全选')
  await screen.see('已选500件宝贝')
  await screen.tap(marks(screen)[250]!)
  await screen.see('已选499件宝贝')
  screen.reply('DELETE /traces/browsing/*', () => {
    all.splice(0, 500, all[250]!)
    return { code: 200 }
  })
  await screen.tap('删除')
  expect(screen.queryAll('article')).toHaveLength(1)
})

test('searches the history by name, and can search again', async () => {
  const screen = await openPage('/pagesA/myFootprint/index', { as: 'seller' })
  await screen.tap('搜索')
  await screen.type('输入关键字', '苹果', { enter: true })
  expect(screen.route()).toEqual({ path: '/pagesA/myFootprint/searchDetail', query: { keyword: '苹果' } })
  expect(screen.sent.last('/traces/browsing/list')!.query).toMatchObject({ pageSize: '12', prodName: '苹果' })
  expect(screen.queryAll('article')).toHaveLength(1)
  await screen.tap('管理')
  await screen.tap('删除')
  expect(screen.toasts()).toEqual(['请勾选商品'])
  await screen.tap('取消')
  expect(screen.route().path).toBe('/pages/searchPage/index')
})
