import { expect, test } from 'vitest'
import { openPage } from '~test/page'

const FOLDER = '/pagesA/live/publish/commodity'

test('an item can be added to the favourites, bought, and asked about', async () => {
  const screen = await openPage(`${FOLDER}/index?ids=1`, {
    before: ({ reply }) => reply('/product/comm/1/10', { code: 200, total: 27, rows: [] }),
  })
  for (const text of ['¥2999', '¥359.88', '27好评', '店铺热销']) await screen.see(text)
  await screen.tap('收藏')
  await screen.tap('收藏')
  expect(screen.toasts()).toEqual(['收藏成功', '收藏取消'])
  await screen.tap('加小黄车')
  await screen.see('立即购买')
  await screen.back()
  await screen.gone('立即购买')
  await screen.tap('联系商家')
  expect(screen.route().query).toMatchObject({ receiver: '3', name: '星野数码旗舰店', id: '1', isStore: 'true' })
  expect(decodeURIComponent(atob(screen.route().query.avatar!))).toBe('/static/demo/shops/shop-3.png')
})

test('opens the basket of agents for agents, and does not load sold-out warehouse goods', async () => {
  const agent = await openPage(`${FOLDER}/index?ids=1&isAgent=false`)
  await agent.see('推广数据')
  expect(agent.text()).not.toContain('48小时，包邮')
  await agent.tap('选品车')
  expect(agent.route().path).toBe('/pagesA/agent/basket')

  const empty = await openPage(`${FOLDER}/index?ids=100001&type=wareHouse&totalStocks=`)
  expect([empty.toasts(), empty.sent.to('/warehouse/product/*')]).toEqual([['该商品库存为0'], []])
})

test('opens the shop and the goods to choose from', async () => {
  for (const [page, button, path] of [
    ['index?ids=1', '进店', 'commodity/detail'],
    ['selection', '首页', 'detail'],
    ['detail', '去选品', 'detail'],
  ] as const) {
    const screen = await openPage(`${FOLDER}/${page}`)
    await screen.tap(button)
    expect(screen.route().path).toBe(`/pagesA/live/shopwindow/${path}`)
  }
})

test('ticking each row of the sample cart does not tick "全选"', async () => {
  const screen = await openPage(`${FOLDER}/selection`)
  const marks = () =>
    screen
      .queryAll('[role=checkbox]')
      .map((mark) => mark.getAttribute('aria-checked'))
      .join()
  for (const [name, near, after] of [
    ['全选', undefined, 'true,true,true'],
    ['选择', 'T恤', 'false,true,false'],
    ['选择', 'T恤', 'true,true,false'],
    ['全选', undefined, 'true,true,true'],
    ['全选', undefined, 'false,false,false'],
  ] as const) {
    await screen.tap(name, { near })
    expect(marks()).toBe(after)
  }
  await screen.tap('选择', { near: 'T恤' })
  await screen.tap('移除小黄车')
  expect([screen.text().includes('T恤'), screen.text().includes('保温杯')]).toEqual([false, true])
})
