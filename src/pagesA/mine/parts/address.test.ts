import { expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { demoUser } from '~platform/domains/people/records'
import { userAddresses } from '~platform/domains/places/addressBook'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/mine/receivAddress'
const EDITOR = '/pagesA/mine/editorAddress'

async function fill(screen: Screen, changes: { phone?: string; consignee?: string; info?: string; region?: boolean } = {}) {
  const { phone = '13912345678', consignee = '许知远', info = '东风路7号', region = true } = changes
  await screen.type('收件人', consignee)
  await screen.type('手机号', phone)
  await screen.type('详细地址', info)
  if (!region) return
  await screen.tap('请选择所在地区')
  for (const name of ['浙江省', '杭州市', '西湖区']) await screen.tap(name)
}

test('an address can be added, made the default, changed and deleted', async () => {
  const screen = await openPage(LIST)
  await screen.tap('新增收货地址')
  await fill(screen)
  await screen.tap('公司')
  await screen.tap('保存')
  expect(screen.toasts()).toContain('保存地址成功')
  expect(screen.route().path).toBe(LIST)
  await screen.see('浙江省杭州市西湖区东风路7号')
  expect(screen.text()).toContain('139****5678')

  await screen.tap('默认收货地址', { near: '许知远' })
  expect(screen.toasts()).toContain('已修改默认地址')
  expect(screen.text()).toMatch(/许知远[^删]*已设为默认/)

  await screen.tap('修改', { near: '许知远' })
  expect(screen.text()).toContain('东风路7号')
  await screen.type('详细地址', '东风路8&9号')
  await screen.tap('保存')
  await screen.see('浙江省杭州市西湖区东风路8&9号')

  await screen.tap('删除', { near: '许知远' })
  await screen.tap('确定')
  await screen.gone('许知远')
  expect(screen.toasts()).toContain('删除成功')
})

test('a slow deletion does not close the question about another address', async () => {
  const screen = await openPage(LIST)
  const count = () => screen.platform.db(userAddresses).count({ userId: demoUser.buyer })
  const before = count()
  const arrive = screen.hold('DELETE /user/deletedAddress/*')
  await screen.tap('删除', { near: '公司' })
  await screen.tap('确定')
  await screen.back()
  await screen.tap('删除', { near: '枫林花园' })
  // A deleted address disappears at once, even if the new list takes a while.
  screen.hold('/user/getAddress')
  await arrive()
  await screen.gone('星河科技园')
  expect(screen.text()).toContain('确认删除该地址吗?')
  await screen.tap('确定')
  await screen.gone('枫林花园')
  expect(count()).toBe(before - 2)
})

test('a slow save does not close the page to which the user has gone back, but shows the change there', async () => {
  const screen = await openPage('/pagesA/mine/accountSet')
  nav.push(LIST)
  await screen.settle()
  await screen.tap('修改', { near: '公司' })
  await screen.type('详细地址', '江南大道1300号')
  const arrive = screen.hold('/user/updateAddress')
  await screen.tap('保存')
  await screen.back()
  await arrive()
  expect(screen.route().path).toBe(LIST)
  expect(screen.text()).toContain('江南大道1300号')
})

test('an order lists a new address even if the buyer has gone back to it while the address was being saved', async () => {
  const screen = await openPage('/pagesA/takeout/order/detailWaitPay/update?orderId=2')
  await screen.tap('收货信息')
  await screen.tap('新增地址')
  await fill(screen)
  const arrive = screen.hold('/user/addAddress')
  await screen.tap('保存')
  await screen.back()
  await arrive()
  expect(screen.text()).toContain('东风路7号')
})

test('an order shows its own address as edited, even if the buyer has gone back to it while the address was being saved', async () => {
  const screen = await openPage('/pagesA/takeout/order/detailWaitPay/update?orderId=2')
  await screen.tap('收货信息')
  await screen.tap(screen.query('[aria-checked=true]')!.parentElement!.querySelector('.edit')!)
  await screen.type('详细地址', '东风路7号')
  const arrive = screen.hold('/user/updateAddress')
  await screen.tap('保存')
  await screen.back()
  await arrive()
  await screen.back()
  expect(screen.text()).toMatch(/修改订单[^]*东风路7号/)
})

test('making an edited address the default keeps the edit, even if the list has not reloaded yet', async () => {
  const screen = await openPage(LIST)
  await screen.tap('修改', { near: '公司' })
  await screen.type('详细地址', '江南大道1300号')
  const arrive = screen.hold('/user/getAddress')
  await screen.tap('保存')
  await screen.tap('默认收货地址', { near: '公司' })
  await arrive()
  const saved = screen.platform.db(userAddresses).find({ userId: demoUser.buyer, title: '公司' })
  expect(saved).toMatchObject({ info: '江南大道1300号', isDefault: true })
})

test('the back key leaves the page while a request hangs', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/mine/accountSet')
  nav.push(LIST)
  await screen.settle()
  screen.hold('DELETE /user/deletedAddress/*')
  await screen.tap('删除', { near: '公司' })
  await screen.tap('确定')
  await screen.wait(300)
  const isCovered = () => !!document.querySelector('.kit-loading')
  expect(isCovered()).toBe(true)
  await screen.back()
  await screen.back()
  expect([screen.route().path, isCovered()]).toEqual(['/pagesA/mine/accountSet', false])
})

test('editing one field of an address keeps the others', async () => {
  const platform = createPlatform()
  const row = platform.db(userAddresses).find({ userId: demoUser.buyer, title: '公司' })!
  Object.assign(row, { areaCode: '+852', phone: '85251234567', consignee: '沈青', isDefault: true })
  platform.db(userAddresses).find({ userId: demoUser.buyer, title: '家' })!.isDefault = false
  const before = structuredClone(row)

  const screen = await openPage(LIST, { platform })
  await screen.tap('修改', { near: '沈青' })
  await screen.type('详细地址', '东风路7号')
  await screen.tap('保存')
  const { longitude, latitude } = row
  expect(row).toEqual({ ...before, info: '东风路7号', longitude, latitude })
})

test('saves a Hong Kong number with its country code, also when the phone fills it in', async () => {
  const screen = await openPage(EDITOR)
  await screen.tap('国家或地区 +86')
  await screen.tap('中国香港')
  await screen.see('号码前请加852')
  await fill(screen, { phone: '+852 5123 4567' })
  await screen.tap('保存')
  expect(screen.sent.last('/user/addAddress')!.body).toMatchObject({ areaCode: '+852', phone: '85251234567' })
})

test.each([
  ['an invalid phone number and no region', { phone: '12812345678', region: false }, '请填写正确的手机号', '手机号'],
  ['a missing region', { region: false }, '请填写所在地区', '所在地区'],
  ['a missing name', { consignee: ' ' }, '收件人不能为空', '收件人'],
  ['a missing street', { info: '' }, '详细地址不能为空', '详细地址'],
])('an address is not saved with %s', async (_, changes, message, field) => {
  const screen = await openPage(EDITOR)
  await fill(screen, changes)
  await screen.tap('保存')
  await screen.see(message)
  expect(screen.queryAll('.wrong .label').map(({ textContent }) => textContent!.trim())).toEqual([field])
  expect(screen.sent.to('/user/addAddress')).toEqual([])
  if (!('consignee' in changes)) return
  await screen.type('收件人', '许知远')
  await screen.tap('保存')
  expect(screen.sent.to('/user/addAddress')).toHaveLength(1)
})

test.each([900, 500])('an address refused with code %i stays in the editor', async (code) => {
  const screen = await openPage(EDITOR)
  screen.reply('/user/addAddress', { code, msg: '请稍后再试' })
  await fill(screen)
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['请稍后再试'])
  expect(screen.route().path).toBe(EDITOR)
})

test('the first address always becomes the default', async () => {
  const screen = await openPage(LIST, { as: 'new' })
  await screen.see('暂无收货地址，请新增收货地址')
  await screen.tap('新增收货地址')
  await screen.tap('默认收货地址')
  await fill(screen)
  await screen.tap('保存')
  expect(screen.sent.last('/user/addAddress')?.body.status).toBe('1')
  await screen.see('已设为默认')
})

test('the editor closes once an order page has loaded the new address', async () => {
  const screen = await openPage(LIST)
  const heard: unknown[] = []
  const events = [
    'addressChoosePopupUpdateAddress',
    'carAddressChoosePopupUpdateAddress',
    'updateOrderAddressChoosePopupUpdateAddress',
  ] as const
  for (const event of events) bus.once(event, (id) => heard.push(id))
  nav.push(EDITOR, { fromPage: 'takeoutAddressChoosePopup' })
  await fill(screen)
  await screen.tap('保存')
  const { rows } = await (await fetch('/api/user/getAddress', { headers: screen.sent.last('/user/addAddress')!.headers })).json()
  expect(heard).toEqual(Array(3).fill(rows.at(-1).id))
  await screen.see('地址正在更新中...')
  expect(screen.route().path).toBe(EDITOR)
  bus.emit('addressChoosePopupUpdateFinish')
  await screen.gone('地址正在更新中...')
  expect(screen.route().path).toBe(LIST)
})

test.each([
  ['takeout/address/index', 2],
  ['lifeServices/address/search', 3],
])('a new address for %s leads back %i pages', async (fromPage, pages) => {
  const screen = await openPage(LIST)
  let isTold = false
  bus.once('addNewAddress', () => (isTold = true))
  for (let page = 1; page < pages; page += 1) nav.push(`/pagesA/map/app?page=${page}`)
  nav.push(EDITOR, { fromPage })
  await fill(screen)
  await screen.tap('保存')
  expect(screen.route().path).toBe(LIST)
  expect(isTold).toBe(true)
})
