import { expect, test } from 'vitest'
import { openPage } from '~test/page'

test('self-run goods can be sorted by points in addition to another order', async () => {
  const screen = await openPage('/pages/index/index')
  await screen.tap('Morvik自营')
  expect(screen.route().path).toBe('/pagesA/orvaneSelfSupport/index')
  const lists = () => screen.sent.to('/product/list/*').filter(({ body }) => 'pointNum' in body)
  const latest = () => lists().at(-1)!.body
  expect(lists()).toHaveLength(1)
  expect(latest()).toEqual({
    keywords: '', price: '', soldNum: '', points: '', priceRange: ',', brandId: '', categoryId: '', shopId: '', pointNum: 0.01,
  }) // prettier-ignore

  const orders = []
  for (const tap of ['价格', '价格', '销量', '积分', '积分', '价格', '综合']) {
    await screen.tap(tap)
    orders.push(`${tap} ${latest().price}/${latest().soldNum}/${latest().points}`)
  }
  expect(orders).toEqual(['价格 asc//', '价格 desc//', '销量 /asc/', '积分 //asc', '积分 //desc', '价格 asc//desc', '综合 //desc'])

  await screen.tap('筛选')
  await screen.type('最低价', '10')
  await screen.tap('确定')
  expect(latest().priceRange).toBe('10,')
  await screen.see('购买赠送')
})
