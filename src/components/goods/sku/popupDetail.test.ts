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

/** Goods in the colours 红 and 蓝 and the sizes 大 and 小. `stocks` are those of 红大, 红小, 蓝大 and 蓝小. */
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
    /** The SKU, its stock and the quantity, then the values: selected ones in brackets, disabled ones after a "-". */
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

test('only offers values that are in stock together with the selected ones', async () => {
  const popup = openPopup(shirts([0, 3, 2, 0]))
  await nextTick()
  expect(popup.shown()).toBe('已选：红小 1 （库存3件） [红] -蓝 -大 [小]')
  await popup.tap('蓝')
  expect(popup.shown()).toContain('已选：红小')

  // Selecting a SKU by its card leaves the selected values as they are.
  await popup.tap('列表')
  await popup.tap('蓝大￥21.90')
  await popup.tap('大图')
  expect(popup.shown()).toBe('已选：蓝大 1 （库存2件） [红] -蓝 -大 [小]')
  expect(popup.find('.photo img').getAttribute('src')).toBe('/蓝大.png')
})

test('disables values with less stock than the quantity, and limits the quantity to the stock', async () => {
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

test('keeps the quantity when the same goods reload, and resets it for other goods', async () => {
  const popup = openPopup(shirts([9, 9, 9, 9]))
  await nextTick()
  await popup.tap('增加')
  await popup.tap('增加')
  await popup.set({ commodityObject: shirts([9, 9, 9, 8]) })
  expect(popup.shown()).toContain('已选：红大 3 ')
  await popup.set({ commodityObject: shirts([9, 9, 9, 9], 6) })
  expect(popup.shown()).toContain('已选：红大 1 ')
})

test('starts with the SKU and quantity of a basket row, and again with those of the next row', async () => {
  const popup = openPopup(shirts([9, 9, 9, 9]), { type: '6', properties: '12:32;3:41;', skuBasketCount: 4 })
  await nextTick()
  expect(popup.shown()).toBe('已选：蓝小 4 （库存9件） 红 [蓝] 大 [小]')
  await popup.set({ commodityObject: shirts([9, 2, 9, 9], 6), properties: '12:31;3:41;', skuBasketCount: 5 })
  // Fewer are in stock than in the basket.
  expect(popup.shown()).toBe('已选：红小 2 （库存2件） [红] 蓝 大 [小]')
  await popup.tap('确定')
  expect(popup.events).toEqual([['changeShopCar', { skuId: 61, basketCount: 2 }]])
})

test('shows cards for goods without specifications', async () => {
  const goods = { ...shirts([0, 5, 5, 5]), skuTree: [] }
  const popup = openPopup(goods, { type: '4' })
  await nextTick()
  expect(popup.shown()).toMatch(/^已选：红小 .*-红大.*\[红小/)
})

const addition = { skuId: 50, shopId: 7, prodId: 5, basketCount: 1 }
const origin = { showcaseId: undefined, liveId: undefined }

test('with `bySku`, keeps the quantity when another SKU is selected, and resets both for other goods', async () => {
  const popup = openPopup(shirts([3, 0, 2, 9]), { type: '4', bySku: true })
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
  test('runs its action once', async () => {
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

  test('sends nothing while no SKU is selected', async () => {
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

test('stays open after leading to the checkout, and closes once the goods are paid', async () => {
  const popup = openPopup(shirts([9, 9, 9, 9]), { type: '2' })
  await nextTick()
  await popup.tap('确定')
  expect(popup.events).toEqual([['buyNowEmit']])
  bus.emit('goodsPaid')
  expect(popup.events).toEqual([['buyNowEmit'], ['close']])
})

test('passes the SKU, its shop and the origin of the sale to the checkout', async () => {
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
])('credits the right person when goods from %o are added to the basket', async (props, showcaseId) => {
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
])('adds agency goods to the basket only for approved agents: status %i', async (status, page) => {
  // The application was still under review when the app last asked.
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

test('names the default pick-up person in a warehouse order', async () => {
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
