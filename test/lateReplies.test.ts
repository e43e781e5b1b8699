import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { demoUser, smsCodes, users } from '~platform/domains/people/records'
import type { Account } from './accounts'
import { makePicture } from './device'
import { openPage, type Screen } from './page'

async function sendPapers(screen: Screen) {
  await screen.tap('上传房地产经纪人资格证')
  await screen.pick(makePicture('资格证'))
  await screen.tap('确认')
}

async function withdraw(screen: Screen) {
  await screen.tap('¥10')
  await screen.tap('提现', { near: '提现说明' })
}
async function receive(screen: Screen) {
  await screen.tap('确认收货')
  await screen.tap('确定')
}
async function buyAtWarehouse(screen: Screen) {
  await screen.tap('再买一单')
  await screen.tap('立即购买')
}
async function askSeller(screen: Screen) {
  await screen.tap(screen.query('article button')!)
  await screen.tap('联系卖家')
}
async function scanAgentGoods(screen: Screen) {
  await screen.tap('输入内容')
  await screen.type('码的内容', '{"sort":"agent","id":5}')
  await screen.tap('确定')
}
async function applyAsDealer(screen: Screen) {
  screen.platform.db(users).get(demoUser.buyer)!.realName = { trueName: '陈默', card: '', phone: '', pictures: [] }
  await screen.tap('我要入驻')
}

const points = { type: 'sendPoint', phoneNumber: '13800000002', params: '{"id":"100001","num":"60"}' }
const registration = { type: 'register', phoneNumber: '13912345678', userName: 'xiaozhou', passWord: 'secret66' }
const newPassword = { type: 'edit', phoneNumber: '13800000002' }
const purchase = { orderDetail: '{"prodList":[{"goodsId":1,"skuId":1000,"num":1}]}' }
const typeCode = (screen: Screen) => screen.type('验证码', screen.platform.db(smsCodes).get(screen.route().query.phoneNumber!)!.code)

test.each<[Account, string, Record<string, string>, string, (screen: Screen) => Promise<unknown>]>([
  ['new', '/pagesA/house/mine/entryCertify/person', {}, '/house/user/intermediaryAuthentication', sendPapers],
  ['buyer', '/pages/login/fillCode', points, '/user/point/send', typeCode],
  ['buyer', '/pages/login/fillCode', registration, '/user/register', typeCode],
  ['buyer', '/pages/login/fillCode', newPassword, '/user/chekCode', typeCode],
  ['buyer', '/pages/commodity/index', { ids: '1', isAgent: 'true' }, '/dealer/getDealer', (screen) => screen.tap('购物车')],
  ['seller', '/pages/commodity/index', { ids: '1', isAgent: 'true' }, '/dealer/getDealer', (screen) => screen.tap('购物车')],
  ['buyer', '/pages/shoppingCart/shoppingCartOrdercheck', purchase, '/order/buy', (screen) => screen.tap('提交订单')],
  ['seller', '/pagesA/lifeServicesSeller/index', {}, '/city-store/message/userReadMessage', (screen) => screen.tap('发消息')],
  ['seller', '/pagesA/expenditure/recharge', { type: '2' }, '/user/balance/withdraw', withdraw],
  ['seller', '/pagesA/takeoutSeller/shopManageList', {}, '/wmstore/takeout/login', (screen) => screen.tap('添加商品')],
  ['buyer', '/pagesA/takeout/order/index', {}, '/takeout/basket/order/again', (screen) => screen.tap('再来一单')],
  ['buyer', '/pagesA/lifeServices/order/index', {}, '/city/basket/order/again', (screen) => screen.tap('再来一单')],
  ['buyer', '/pagesA/orderList/index', { curOrderStatus: '2' }, '/order/confirm', receive],
  ['buyer', '/pagesA/orderList/index', { kind: 'warehouse' }, '/warehouse/order/buy', buyAtWarehouse],
  ['seller', '/pagesA/orderList/index', { kind: 'dealer' }, '/business/info', askSeller],
  ['seller', '/pages/scanQrcode/index', {}, '/dealer/getDealer', scanAgentGoods],
  ['buyer', '/pagesA/usedCar/store/saleCar', {}, '/car/user', applyAsDealer],
])('for the account "%s", a late reply for %s does not change the page opened since', async (as, url, query, request, send) => {
  const screen = await openPage('/pagesA/mine/integralSend', { as })
  nav.push(url, query)
  await screen.settle()
  const release = screen.hold(request)
  await send(screen)
  await screen.back()
  nav.push('/pagesA/mine/editorAddress')
  await screen.type('收件人', '陈默')
  const pages = nav.pages()
  await release()
  expect(nav.pages()).toEqual(pages)
})

test.each([
  ['/pagesA/takeout/dish/index?shopId=2&prodId=2000', '/takeout/business'],
  ['/pagesA/lifeServices/dish/index?shopId=1&prodId=1000', '/city/business'],
])('%s: the chat with a shop that loads slowly does not open over another page', async (page, request) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(page, { before: ({ fail }) => fail(request, { once: true }) })
  const arrive = screen.hold(request)
  await screen.tap('联系商家')
  nav.push('/pagesA/mine/editorAddress')
  await arrive()
  expect(screen.route().path).toBe('/pagesA/mine/editorAddress')
})
