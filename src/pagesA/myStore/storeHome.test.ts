import { expect, test, vi } from 'vitest'
import { closeSocket, getSocketRole } from '@/core/messageSocket'
import { globalStore } from '@/core/store'
import { getStoreToken, saveStoreToken } from '@/core/tokens'
import { nav } from '@/kit/nav'
import { orders, type ServeRecord } from '~platform/domains/mall/records/orders'
import { openPage } from '~test/page'

vi.mock('@/core/messageSocket', { spy: true })

test('the console is connected as the store until it is left with the arrow or the back key', async () => {
  const screen = await openPage('/pages/mine/index', { as: 'seller' })
  await screen.tap('我的店铺')
  await screen.see(/林夏的生活馆\s*专营店/)
  expect([getSocketRole(), getStoreToken()]).toEqual(['store', globalStore.shop.storeToken])
  const closings = vi.mocked(closeSocket).mock.calls.length
  await screen.tap('首页')
  await screen.see('林夏的生活馆')
  expect(vi.mocked(closeSocket)).toHaveBeenCalledTimes(closings)

  await screen.tap('待评价')
  expect(screen.route()).toEqual({ path: '/pagesA/myStore/orderList', query: { status: '' } })
  await screen.back()
  expect(getSocketRole()).toBe('store')
  await screen.tap('电脑端网址')
  expect(screen.text()).toContain('/user/login')
  await screen.back()
  expect(getSocketRole()).toBe('store')

  nav.redirect('/pagesA/mine/accountSet')
  await screen.see('设置')
  nav.push('/pagesA/myStore/index')
  await screen.see('店铺数据')
  await screen.back()
  expect([screen.route().path, getSocketRole()]).toEqual(['/pagesA/mine/accountSet', ''])
  nav.push('/pagesA/myStore/index')
  await screen.see('店铺数据')
  await screen.tap('返回')
  expect([screen.route().path, getSocketRole()]).toEqual(['/pages/mine/index', ''])
})

test.each([
  [{ code: 900, msg: '店铺已冻结', data: 'frozen' }, '点击重试'],
  [{ code: 200, data: '' }, '去开店'],
])('the reply %o opens no console', async (reply, offer) => {
  const screen = await openPage('/pagesA/myStore/index', {
    as: 'seller',
    before: (network) => {
      network.reply('/business/token', reply)
    },
  })
  saveStoreToken('earlier')
  expect(screen.text()).toContain(offer)
  expect([getSocketRole(), globalStore.shop.storeToken, getStoreToken()]).toEqual(['', '', 'earlier'])
  expect(screen.sent.to('/store/*')).toEqual([])
})

test('adding goods starts with an empty record, and the counts are updated on return', async () => {
  const screen = await openPage('/pagesA/myStore/index', { as: 'seller' })
  globalStore.shop.setProdInfo({ prodName: '茶' })
  screen.reply('/store/store/business/homepage', { code: 200, data: {} })
  screen.reply('/store/message/im/unreadMessagesSum', { code: 200, data: 7 })
  await screen.tap('添加商品')
  expect(screen.route().path).toBe('/pagesA/myStore/editProd')
  expect(globalStore.shop.prodInfo).not.toHaveProperty('prodName')
  await screen.back()
  expect(screen.text()).toMatch(/0\s*待发货[^]*0\s*待付款[^]*消息\s*7/)
})

test('counts open after-sales cases, and lists those that need an answer first', async () => {
  const screen = await openPage('/pagesA/myStore/index', { as: 'seller' })
  const serves = screen.platform
    .db(orders)
    .list({ kind: 'mall', storeId: 1 })
    .flatMap(({ lines }) => lines.flatMap((line) => line.serves))
  const count = (...steps: ServeRecord['step'][]) => serves.filter(({ step }) => steps.includes(step)).length
  const open = count('applied', 'agreed', 'sentBack', 'returned', 'replaced')
  expect(open).toBeLessThan(serves.length)
  expect(screen.queryAll('.waiting').map((number) => number.parentElement!.textContent!.trim())).toEqual([
    expect.stringMatching(/^\d+ 待发货$/),
    `${open} 退款售后`,
  ])
  await screen.tap('退款售后')
  const states = screen.queryAll('article').map(({ textContent }) => /待审核|换货处理中|处理中|已完成|已驳回/.exec(textContent!)![0])
  // An exchange whose goods have come back, so new ones have to be sent.
  expect(states.slice(0, 7)).toEqual([...Array.from({ length: count('applied') }, () => '待审核'), '换货处理中', '处理中'])
})
