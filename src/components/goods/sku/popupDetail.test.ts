import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { addBasketItem } from '@/api/basket'
import { addDealerBasketItem } from '@/api/dealer'
import type { ProductDetail } from '@/api/goods'
import { listWarehousePickupPersons, submitWarehouseOrder } from '@/api/warehouse'
import { getDealerStatus } from '@/core/account'
import { readOrderDraft } from '@/core/orderDraft'
import { globalStore } from '@/core/store'
import { saveToken } from '@/core/tokens'
import { clearFeedback } from '@/kit/feedback'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { mount } from '../../../../test/mountComponent'
import PopupDetail from './PopupDetail.vue'
import type { SkuMode } from './purchase'

vi.mock('@/api/basket')
vi.mock('@/api/dealer')
vi.mock('@/api/warehouse')
vi.mock('@/core/account')
vi.mock('@/api/addresses', () => ({
  listUserAddresses: async () => ({ code: 200, rows: [{ id: 8, status: 1, info: '文苑路88号', address: '{"city_name":"杭州市"}' }] }),
}))

const done = { code: 200, data: null }
const push = vi.spyOn(nav, 'push').mockReturnValue(true)
beforeEach(() => {
  saveToken('token')
  for (const add of [addBasketItem, addDealerBasketItem]) vi.mocked(add).mockReset().mockResolvedValue(done)
  push.mockClear()
  globalStore.agent.setAgentStatusData({ status: 1 })
})
afterEach(() => {
  clearFeedback()
  localStorage.clear()
})

const toastText = () => document.querySelector('.kit-toast')?.textContent
const toastPicture = () => document.querySelector('.kit-toast img')?.getAttribute('src')

/** Goods with the colours 红 and 蓝 and the sizes 大 and 小: the stocks of 红大, 红小, 蓝大 and 蓝小. */
function shirts(stocks: number[], id = 5): ProductDetail {
  const units = ['红大', '红小', '蓝大', '蓝小'].map((skuName, at) => ({
    id: id * 10 + at,
    skuName,
    properties: `12:${at < 2 ? 31 : 32};3:${at % 2 ? 41 : 40};`,
    price: `${19.9 + at}`,
    pic: `/${skuName}.png`,
    actualStocks: stocks[at]!,
  }))
  const size = {
    id: 3,
    name: '尺码',
    children: [
      { id: 40, name: '大' },
      { id: 41, name: '小' },
    ],
  }
  const colour = {
    id: 12,
    name: '颜色',
    children: [
      { id: 31, name: '红' },
      { id: 32, name: '蓝' },
    ],
  }
  const shop = { shopId: 7, shopName: '衣铺', shopLogo: '/shop.png' }
  return { id, prodName: '衬衫', pic: '', imgs: '', price: 19.9, ...shop, skuList: units, skuTree: [size, colour] }
}

function openPopup(
  commodityObject: ProductDetail,
  { type = '1', isAgent = false, ...props }: { type?: SkuMode; isAgent?: boolean } & Record<string, unknown> = {},
) {
  const events: unknown[][] = []
  const listeners = Object.fromEntries(
    ['addShopEmit', 'buyNowEmit', 'warehouseEmit', 'changeShopCar', 'close'].map((name) => [
      `on${name[0]!.toUpperCase()}${name.slice(1)}`,
      (...payload: unknown[]) => events.push([name, ...payload]),
    ]),
  )
  const popup = mount(PopupDetail, { commodityObject, ...props, ...listeners })
  popup.exposed().openDialog!({ show: true, type, isAgent })
  const names = (selector: string) => [...popup.element.querySelectorAll(selector)].map((found) => found.textContent!.trim())
  return {
    ...popup,
    events,
    /** The unit, its stock and the count, then the values: chosen ones in brackets, disabled ones struck out. */
    shown: () =>
      [
        names('.name.one-line, .stock, .count').join(' '),
        ...[...popup.element.querySelectorAll('[role=radio]')].map((value) => {
          const name = value.textContent!.trim()
          const text = value.ariaChecked === 'true' || value.getAttribute('aria-checked') === 'true' ? `[${name}]` : name
          return value.getAttribute('aria-disabled') === 'true' ? `-${text}` : text
        }),
      ].join(' '),
  }
}

test('only values are offered that some unit in stock has together with the chosen ones', async () => {
  const popup = openPopup(shirts([0, 3, 2, 0]))
  await nextTick()
  expect(popup.shown()).toBe('已选：红小 1 （库存3件） [红] -蓝 -大 [小]')
  await popup.tap('蓝')
  expect(popup.shown()).toContain('已选：红小')

  // Each unit has a card of its own, which leaves the values as they are.
  await popup.tap('列表')
  await popup.tap('蓝大￥21.90')
  await popup.tap('大图')
  expect(popup.shown()).toBe('已选：蓝大 1 （库存2件） [红] -蓝 -大 [小]')
  expect(popup.find('.photo img').getAttribute('src')).toBe('/蓝大.png')
})

test('a count leaves out the values with too little stock, and stops at the stock', async () => {
  const popup = openPopup(shirts([3, 1, 2, 9]))
  await nextTick()
  await popup.tap('增加')
  expect(popup.shown()).toBe('已选：红大 2 （库存3件） [红] 蓝 [大] -小')
  await popup.tap('增加')
  await popup.tap('增加')
  expect(toastText()).toBe('最多购买3件哦')
  expect(toastPicture()).toBe('/static/icon/circleOutlined.png')
  expect(popup.shown()).toBe('已选：红大 3 （库存3件） [红] -蓝 [大] -小')
  for (let time = 0; time < 4; time++) await popup.tap('减少')
  expect(popup.shown()).toBe('已选：红大 1 （库存3件） [红] 蓝 [大] 小')
})

test('the same goods keep their count when they load anew, others begin at one', async () => {
  const popup = openPopup(shirts([9, 9, 9, 9]))
  await nextTick()
  await popup.tap('增加')
  await popup.tap('增加')
  await popup.set({ commodityObject: shirts([9, 9, 9, 8]) })
  expect(popup.shown()).toContain('已选：红大 3 ')
  await popup.set({ commodityObject: shirts([9, 9, 9, 9], 6) })
  expect(popup.shown()).toContain('已选：红大 1 ')
})

test('a basket row begins with its unit and its count; the next row begins anew', async () => {
  const popup = openPopup(shirts([9, 9, 9, 9]), { type: '6', properties: '12:32;3:41;', skuBasketCount: 4 })
  await nextTick()
  expect(popup.shown()).toBe('已选：蓝小 4 （库存9件） 红 [蓝] 大 [小]')
  await popup.set({ commodityObject: shirts([9, 2, 9, 9], 6), properties: '12:31;3:41;', skuBasketCount: 5 })
  // Fewer are left than lie in the basket.
  expect(popup.shown()).toBe('已选：红小 2 （库存2件） [红] 蓝 大 [小]')
  await popup.tap('确定')
  expect(popup.events).toEqual([['changeShopCar', { skuId: 61, basketCount: 2 }]])
})

test('goods without specifications are chosen by their cards', async () => {
  const goods = { ...shirts([0, 5, 5, 5]), skuTree: [] }
  const popup = openPopup(goods, { type: '4' })
  await nextTick()
  expect(popup.shown()).toMatch(/^已选：红小 .*-红大.*\[红小/)
})

const addition = { skuId: 50, shopId: 7, prodId: 5, basketCount: 1 }
const origin = { showcaseId: undefined, liveId: undefined }

test('units that are shown as they are keep the wanted count, and both are forgotten with their goods', async () => {
  const popup = openPopup(shirts([3, 0, 2, 9]), { type: '4', byUnit: true })
  await nextTick()
  expect(popup.shown()).toBe('已选：红大 1 （库存3件） [红大] -红小 蓝大 蓝小')
  await popup.tap('增加')
  await popup.tap('增加')
  await popup.tap('蓝大')
  expect(popup.shown()).toContain('已选：蓝大 3 （库存2件）')
  await popup.tap('加入购物车')
  expect([toastText(), popup.events]).toEqual(['最多购买2件哦', []])

  await popup.set({ commodityObject: shirts([0, 3, 2, 0], 6) })
  clearFeedback()
  await popup.tap('加入购物车')
  expect([toastText(), popup.events]).toEqual(['请选择规格', []])
  await popup.tap('红小')
  await popup.tap('加入购物车')
  expect(popup.events).toEqual([['warehouseEmit', { skuId: 61, shopId: 7, prodId: 6, basketCount: 1 }], ['close']])
})

describe.each<[SkuMode, string, unknown[][]]>([
  ['1', '加入购物车', [['close'], ['addShopEmit']]],
  ['3', '确定', [['close'], ['addShopEmit']]],
  ['1', '立即购买', [['buyNowEmit']]],
  ['2', '确定', [['buyNowEmit']]],
  ['4', '加入购物车', [['warehouseEmit', addition], ['close']]],
  ['5', '加入购物车', [['warehouseEmit', addition], ['close']]],
  ['5', '立即购买', []],
  ['6', '确定', [['changeShopCar', { skuId: 50, basketCount: 1 }]]],
])('type %s, "%s"', (type, button, events) => {
  test('does its work once', async () => {
    vi.mocked(submitWarehouseOrder)
      .mockReset()
      .mockResolvedValue({ code: 200, data: { orderNumber: 'W1' } })
    vi.mocked(listWarehousePickupPersons).mockResolvedValue({ code: 200, rows: [], total: 0 })
    const popup = openPopup(shirts([9, 9, 9, 9]), { type })
    await nextTick()
    await popup.tap(button)
    await vi.waitFor(() => expect(popup.events).toEqual(events))
    const isAdded = events.at(-1)?.[0] === 'addShopEmit'
    expect(vi.mocked(addBasketItem).mock.calls).toEqual(isAdded ? [[{ ...addition, ...origin }]] : [])
    if (isAdded) expect([toastText(), toastPicture()]).toEqual(['添加购物车成功', '/static/icon/circleOutlined.png'])
  })

  test('sends nothing without a unit', async () => {
    vi.mocked(submitWarehouseOrder).mockReset()
    const popup = openPopup(shirts([0, 0, 0, 0]), { type })
    await nextTick()
    expect(popup.shown()).toBe('已售罄 0 （库存0件） -红 -蓝 -大 -小')
    await popup.tap(button)
    await nextTick()
    expect(toastText()).toBe(events[0]?.[0] === 'buyNowEmit' ? '最多购买0件哦' : '请选择规格')
    expect([popup.events, vi.mocked(addBasketItem).mock.calls, vi.mocked(submitWarehouseOrder).mock.calls, push.mock.calls]).toEqual([
      [],
      [],
      [],
      [],
    ])
  })
})

test('the sheet stays for a change of mind, and closes once the goods are paid', async () => {
  const popup = openPopup(shirts([9, 9, 9, 9]), { type: '2' })
  await nextTick()
  await popup.tap('确定')
  expect(popup.events).toEqual([['buyNowEmit']])
  bus.emit('goodsPaid')
  expect(popup.events).toEqual([['buyNowEmit'], ['close']])
})

test('buying hands the unit, its shop and its origin to the checkout', async () => {
  const goods = shirts([9, 9, 9, 9])
  const popup = openPopup(goods, { type: '2', showcaseId: '3', shortVideoUserId: '4' })
  await vi.waitFor(() => expect(popup.element.textContent).toContain('杭州市文苑路88号'))
  await popup.tap('增加')
  expect(popup.element.textContent).toContain('合计：￥39.80')
  await popup.tap('确定')
  const { shopId, shopName, shopLogo, id: prodId, skuList } = goods
  expect(readOrderDraft()).toEqual([
    { basketCount: 2, shopId, shopName, shopLogo, prodId, sku: skuList[0], skuId: 50, showcaseId: '3', shortVideoUserId: '4' },
  ])
  expect(push).toHaveBeenCalledWith('/pagesA/orderCheck/index', { addressId: 8 })
})

test.each([
  [{ shortVideoUserId: '4' }, '4'],
  [{ shortVideoUserId: '4', showcaseId: '3' }, '3'],
])('the basket credits %o', async (props, showcaseId) => {
  const popup = openPopup(shirts([9, 9, 9, 9]), props)
  await nextTick()
  await popup.tap('加入购物车')
  expect(addBasketItem).toHaveBeenCalledWith({ ...addition, showcaseId, liveId: undefined })
})

test('a refused addition is not reported as a success', async () => {
  vi.mocked(addBasketItem).mockResolvedValue({ code: 900, msg: '', data: null })
  const popup = openPopup(shirts([9, 9, 9, 9]))
  await nextTick()
  await popup.tap('加入购物车')
  await nextTick()
  expect([popup.events, toastText()]).toEqual([[['close']], '操作失败，请稍后重试'])
})

test.each([
  [1, undefined],
  [999, ['/pagesA/agent/agentIntroduce']],
  [0, ['/pagesA/agent/agentApplyResult', { applyInfo: '{"status":0}' }]],
])('agency goods go to the basket of approved agents alone: status %i', async (status, page) => {
  // Under review when the app asked before.
  globalStore.agent.setAgentStatusData({ status: 0 })
  vi.mocked(getDealerStatus).mockResolvedValue({ code: 200, data: { status } })
  const popup = openPopup(shirts([9, 9, 9, 9]), { isAgent: true })
  await nextTick()
  expect(popup.element.textContent).not.toContain('立即购买')
  await popup.tap('加入购物车')
  await vi.waitFor(() => expect(push.mock.calls.length + vi.mocked(addDealerBasketItem).mock.calls.length).toBe(1))
  expect(push.mock.calls).toEqual(page ? [page] : [])
  expect(vi.mocked(addDealerBasketItem).mock.calls).toHaveLength(page ? 0 : 1)
  expect(addBasketItem).not.toHaveBeenCalled()
})

test('the warehouse order names the default pick-up person', async () => {
  vi.mocked(submitWarehouseOrder)
    .mockReset()
    .mockResolvedValue({ code: 200, data: { orderNumber: 'W1' } })
  const person = { id: 4, userId: 1, userName: '陈默', phone: '139', isDefault: '1' } as const
  vi.mocked(listWarehousePickupPersons).mockResolvedValue({ code: 200, rows: [{ ...person, id: 3, isDefault: '0' }, person], total: 2 })
  const popup = openPopup(shirts([9, 9, 9, 9]), { type: '5' })
  await nextTick()
  await popup.tap('立即购买')
  await vi.waitFor(() => expect(push).toHaveBeenCalledWith('/pagesA/warehouse/payMent', { orderNumber: 'W1' }))
  expect(submitWarehouseOrder).toHaveBeenCalledWith({
    buyList: [{ skuId: 50, num: 1 }],
    receiverInfo: { pickupId: 4, confirm_person: '陈默', confirm_phone: '139' },
  })
})
