import { expect, test } from 'vitest'
import { favouriteProducts } from '~platform/domains/mall/records/goods'
import { demoUser } from '~platform/domains/people/records'
import { openPage } from '~test/page'

const favourite = {
  id: 5,
  prodId: 11,
  shopId: 3,
  pic: '',
  prodName: '旧书',
  oriPrice: 12.5,
  soldNum: 4,
  follow: 2,
  status: 1,
  categoryId: 10100,
}

test('opens a favourite by its own id, but deletes it by the id of its goods', async () => {
  let rows = [favourite, { ...favourite, id: 6, prodId: 12, prodName: '绝版书', status: 3, oriPrice: 12 }]
  const screen = await openPage('/pagesA/collection/index', {
    before: ({ reply }) => {
      reply('/product/favourite/list/*', ({ path }) => ({ code: 200, rows: path.endsWith('/1/16') ? rows : [] }))
      reply('/product/favourite', ({ body }) => {
        rows = rows.filter(({ prodId }) => String(prodId) !== body.prodId)
        return { code: 200 }
      })
    },
  })
  await screen.see(/旧书\s*4人已买 \| 超2人关注\s*￥12.5\s*券后价/)
  await screen.see('￥12.00')
  await screen.tap('绝版书')
  expect(screen.toasts()).toEqual(['该商品已下架'])
  await screen.tap('旧书')
  expect(screen.route()).toEqual({ path: '/pages/commodity/index', query: { ids: '5' } })
  await screen.back()

  await screen.tap('管理')
  await screen.tap('删除')
  expect(screen.toasts()).toContain('请选择删除商品')
  await screen.tap('选择', { near: '旧书' })
  screen.fail('/product/favourite', { once: true })
  await screen.tap('删除')
  await screen.see('已选1件宝贝')
  await Promise.all([screen.tap('删除'), screen.tap('删除')])
  expect(screen.sent.to('/product/favourite').map(({ body }) => body)).toEqual([{ prodId: '11' }, { prodId: '11' }])
  expect(screen.text()).not.toContain('旧书')

  await screen.tap('大图显示')
  await screen.tap('找相似')
  expect(screen.route().query).toEqual({ pic: '', prodName: '绝版书', oriPrice: '12', categoryId: '10100' })
  await screen.see('¥12')
  expect(screen.sent.last('/product/list/1/15')!.body).toEqual({ categoryId: '10100' })
})

test('a favourite removed on its goods page is gone, and deleting does not bring it back', async () => {
  const screen = await openPage('/pagesA/collection/index')
  const count = () => screen.platform.db(favouriteProducts).count({ userId: demoUser.buyer })
  const before = count()
  await screen.tap('管理')
  await screen.tap('选择')
  await screen.tap(screen.query('.goods')!)
  await screen.tap('收藏')
  const arrive = screen.hold('/product/favourite/list/1/16')
  await screen.back()
  await screen.tap('删除') // The reloaded list has not arrived yet, so the item is still shown.
  await arrive()
  expect([screen.toasts().at(-1), count()]).toEqual(['请选择删除商品', before - 1])
  await screen.see('已选0件宝贝')
})

test('does not delete a favourite again when the reply was lost', async () => {
  let rows = [favourite]
  const screen = await openPage('/pagesA/collection/index', {
    before: ({ reply }) => {
      reply('/product/favourite/list/*', ({ path }) => ({ code: 200, rows: path.endsWith('/1/16') ? rows : [] }))
      reply('/product/favourite', () => {
        rows = []
        throw new TypeError('Failed to fetch')
      })
    },
  })
  await screen.tap('管理')
  await screen.tap('全选')
  await screen.tap('删除')
  await screen.tap('删除')
  expect(screen.sent.to('/product/favourite')).toHaveLength(1)
  await screen.see('暂无收藏的商品')
})

test('filters the favourites, and deselects the ones that are hidden', async () => {
  const screen = await openPage('/pagesA/collection/index')
  await screen.tap('管理')
  await screen.tap('全选')
  await screen.see('已选5件宝贝')
  await screen.tap('收藏时间')
  await screen.tap('7天内')
  expect(screen.sent.last('/product/favourite/list/1/16')!.body).toEqual({ status: '', time: '7', categoryId: '', prodName: '' })
  await screen.see('已选0件宝贝')
  await screen.tap('7天内', { near: '半年内' })
  expect(screen.sent.last('/product/favourite/list/1/16')!.body.time).toBe('')
  await screen.tap('宝贝状态') // This tap only closes the panel.
  await screen.gone('半年内')
  await screen.tap('宝贝状态')
  await screen.tap('降价')
  await screen.tap('全选')
  await screen.see('已选1件宝贝')
})
