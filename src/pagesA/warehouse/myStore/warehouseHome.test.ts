import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { globalStore } from '@/core/store'
import { getWarehouseStoreToken, saveWarehouseStoreToken } from '@/core/tokens'
import { openPage } from '~test/page'

test('opens the console of the chosen warehouse', async () => {
  const screen = await openPage('/pagesA/warehouse/myStore/advance', { as: 'seller' })
  await screen.tap('滨江自云仓')
  await screen.see('滨江自云仓')
  expect(screen.sent.last('/warehousestore/order/order/appOrderStatistics')!.headers.authorization).toBe(
    `Bearer ${globalStore.shop.warehouseStoreToken}`,
  )
})

test('still shows the open warehouse when the record of the previous one arrives late', async () => {
  const screen = await openPage('/pagesA/warehouse/myStore/advance', { as: 'seller' })
  const arrive = screen.hold('/warehousestore/user/user/getInfo')
  await screen.tap('西湖自云仓')
  await screen.back()
  await screen.tap('滨江自云仓')
  await arrive()
  expect(screen.text()).toContain('滨江自云仓')
})

test('keeps its own warehouse when another browser tab opens a different one', async () => {
  const screen = await openPage('/pagesA/warehouse/myStore/index', { as: 'seller' })
  const runs = async (token: string) => {
    localStorage.setItem('warehouseStoreToken', '"of-the-other-one"')
    await screen.tap('商品管理')
    expect(screen.sent.last('/warehousestore/goods/prod/list')!.headers.authorization).toBe(`Bearer ${token}`)
  }
  await runs(JSON.parse(localStorage.warehouseStoreToken))
  nav.push('/pagesA/warehouse/myStore/advance')
  await screen.tap('滨江自云仓')
  await runs(globalStore.shop.warehouseStoreToken)
})

test('the console survives a reload, but without a token only goods can be added', async () => {
  const screen = await openPage('/pagesA/warehouse/myStore/index', { as: 'seller' })
  expect(globalStore.shop.warehouseStoreToken).toBe('')
  await screen.tap('待付款')
  expect(screen.route()).toEqual({ path: '/pagesA/warehouse/myStore/orderList', query: { status: '6' } })
  await screen.back()
  saveWarehouseStoreToken('')
  await screen.tap('待付款')
  expect(screen.toasts().at(-1)).toBe('请申请自云仓')
  await screen.tap('添加商品')
  expect(screen.route().path).toBe('/pagesA/warehouse/myStore/editProd')
})

test('stores no token for a user without a warehouse', async () => {
  const screen = await openPage('/pagesA/warehouse/myStore/advance', {
    as: 'seller',
    before: ({ reply }) => reply('/warehouse/token', { code: 200, data: '' }),
  })
  expect(getWarehouseStoreToken()).toBe('')
  expect(screen.text()).toContain('申请自云仓')
})
