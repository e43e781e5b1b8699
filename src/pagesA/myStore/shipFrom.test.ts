import { expect, test } from 'vitest'
import { bus } from '@/kit/bus'
import { storage } from '@/kit/storage'
import { nav } from '@/kit/nav'
import { shipFromAddresses } from '~platform/domains/mall/records/shopSettings'
import { locateRegion } from '~platform/domains/places/map/regionsOnMap'
import { openPage } from '~test/page'

test('adds an address with a place from the map, and makes the first one the default', async () => {
  const screen = await openPage('/pagesA/myStore/receivAddress?type=index', {
    as: 'seller',
    before: ({ platform }) => {
      platform.db(shipFromAddresses).removeAll(() => true)
    },
  })
  expect(screen.text()).toContain('暂无寄货地址，请新增寄货地址')
  await screen.tap('新增寄货地址')
  await screen.tap('保存')
  await screen.type('手机号', '16612345678')
  await screen.tap('保存')
  await screen.type('门店名称', '西湖总仓')
  await screen.type('寄件人', '林夏')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['请填写正确的手机号', '门店名称不能为空', '地区不能为空'])
  await screen.tap('所在地区')
  for (const name of ['江苏省', '南京市', '鼓楼区']) await screen.tap(name)

  nav.push('/pagesA/map/app', { url: '/pagesA/mine/editorAddress' })
  await screen.settle()
  storage.set('publishAddressInfo', { name: '江苏省南京市玄武区中山路1号', ...locateRegion('江苏省南京市玄武区') })
  await screen.back()
  screen.reply('POST /store/store/deliveryAddress', { code: 500, msg: '系统繁忙' }, { once: true })
  await screen.tap('保存')
  await screen.tap('保存')
  expect(screen.sent.last('POST /store/store/deliveryAddress')!.body).toMatchObject({
    storeId: 1, storeName: '林夏的生活馆', areaCode: '+86', cityId: 320100, deliveryAddress: '江苏省南京市玄武区中山路1号', isEnable: 1,
  }) // prettier-ignore
  await screen.see(/西湖总仓\s*166\*\*\*\*5678\s*默认\s*江苏省南京市玄武区中山路1号/)
})

test('addresses can be edited, made the default, deleted and, without a type, chosen', async () => {
  const screen = await openPage('/pagesA/myStore/receivAddress', { as: 'seller' })
  await screen.tap('修改', { near: '滨江分仓' })
  await screen.type('门店名称', '江南分仓')
  await screen.tap('保存')
  await screen.see('江南分仓')
  await screen.gone('滨江分仓')
  screen.reply('/store/store/deliveryAddress/defaultAddress/*', { code: 900, msg: '地址已停用' }, { once: true })
  await screen.tap('默认寄货地址', { near: '江南分仓' })
  await screen.tap('默认寄货地址', { near: '江南分仓' })
  expect(screen.toasts().slice(-2)).toEqual(['地址已停用', '已修改默认地址'])
  expect(screen.text()).toMatch(/江南分仓\s*139\*\*\*\*0012\s*默认/)
  await screen.tap('删除', { near: '萧山大件仓' })
  await screen.tap('确定')
  await screen.gone('萧山大件仓')

  const chosen: unknown[] = []
  bus.once('chooseMyAddress', (row) => chosen.push(row))
  await screen.tap('江南分仓')
  expect(chosen).toMatchObject([{ deliveryCompany: '江南分仓', address: '江南大道1300号' }])
  expect(screen.route().path).not.toBe('/pagesA/myStore/receivAddress')
})
