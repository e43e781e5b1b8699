import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { openPage, type Screen } from '~test/page'

const me = { userId: 2, nickName: '陈默', years: 27, fans: 4, phonenumber: '138****0002' }

test.each<[page: string, address: string, data: object, wrong: RegExp, right: string | RegExp]>([
  ['/pagesA/mine/myInformation', '/user/getInfo', me, /0岁|0\s*粉丝/, /27岁[^]*4\s*粉丝/],
  ['/pagesA/mine/phoneNumber/bindPhoneNumber', '/user/getInfo', me, /确认绑定/, '138****0002'],
  ['/pagesA/warehouse/myStore/index', '/warehousestore/order/order/appOrderStatistics', { 2: 7 }, /0\s*待备货/, /7\s*待备货/],
  ['/pagesA/takeoutSeller/index', '/wmstore/takeout/order/pageHome', { payPeopleSum: 31 }, /0\s*支付人数/, /31\s*支付人数/],
  ['/pagesA/lifeServicesSeller/mine', '/city-store/order/yesterdayOrder', { sum: 12, allSum: 80 }, /总 0|￥(\s|$)/, /12\s*总 80/],
  ['/pagesA/takeout/KingKongPage/index?categoryId=1', '/takeout/product/category/1', [{ id: 9, categoryName: '面馆' }], /面馆/, '面馆'],
  ['/pagesA/live/shopwindow/shopChooseIndex', '/product/cache', { category: [{ categoryId: 9, categoryName: '茶具' }] }, /茶具/, '茶具'],
])('%s does not show missing data as empty, and reloads it on a tap', async (page, address, data, wrong, right) => {
  const screen = await openPage(page, { as: 'seller', before: ({ fail }) => fail(address) })
  await screen.see('加载失败，点击重试')
  expect(screen.text()).not.toMatch(wrong)
  screen.reply(address, { code: 200, data })
  await screen.tap(screen.queryAll('button').find(({ textContent }) => textContent!.includes('加载失败，点击重试'))!)
  await screen.see(right)
  expect(screen.text()).not.toContain('加载失败')
})

async function comeBack(screen: Screen) {
  nav.push('/pagesA/mine/aboutUs')
  await screen.settle()
  await screen.back()
}

test.each([
  ['/pagesA/mine/daliyAttendance', 'GET /activity/register/config', (screen: Screen) => screen.tap('加载失败，点击重试')],
  ['/pagesA/agent/index', 'GET /dealer/getDealer', comeBack],
  ['/pagesA/orderCheck/index', 'GET /user/getAddress', comeBack],
])('%s reloads missing data with a single request', async (page, address, askAgain) => {
  let reconnect = () => {}
  const screen = await openPage(page, { before: ({ cut }) => (reconnect = cut()) })
  reconnect()
  const earlier = screen.sent.to(address).length
  await askAgain(screen)
  expect(screen.sent.to(address)).toHaveLength(earlier + 1)
})
