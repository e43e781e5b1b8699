import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick, type Component } from 'vue'
import { markActivityPopupRead } from '@/api/home'
import { listStoreDeliveryCompanies } from '@/api/storeOrders'
import { saveImageToAlbum } from '@/kit/device'
import { clearFeedback } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import BottomSheet from '@/components/popup/BottomSheet.vue'
import ConfirmMessagePopup from '@/components/popup/ConfirmMessagePopup.vue'
import ExpressChoose from '@/components/orders/ExpressChoose.vue'
import Modal from '@/components/popup/Modal.vue'
import PopupCenter from '@/components/popup/PopupCenter.vue'
import PopupConfirmReceive from '@/components/orders/PopupConfirmReceive.vue'
import PopupCouponIndexPage from '@/components/goods/PopupCouponIndexPage.vue'
import PopupLogistics from '@/components/orders/PopupLogistics.vue'
import PopupNumberbox from '@/components/popup/PopupNumberbox.vue'
import PopupQrcode from '@/components/popup/PopupQrcode.vue'
import PopupServeOrder from '@/components/orders/PopupServeOrder.vue'
import PopupShare from '@/components/popup/PopupShare.vue'
import { mount } from '../../../test/mountComponent'

vi.mock('@/api/home')
vi.mock('@/api/storeOrders')
vi.mock('@/kit/device')

const mask = '.van-overlay'
const toastText = () => document.querySelector('.kit-toast')?.textContent

beforeEach(() => void vi.mocked(markActivityPopupRead).mockReset().mockResolvedValue({ code: 200, data: null }))
afterEach(clearFeedback)

/** Mounts a popup and records its events with their payloads. */
function openPopup(component: Component, props = {}) {
  const { emits, props: known } = component as { emits: string[]; props: object }
  const events: unknown[][] = []
  const listeners = emits
    .filter((name) => name !== 'update:show')
    .map((name) => [`on${name[0]!.toUpperCase()}${name.slice(1)}`, (...payload: unknown[]) => events.push([name, ...payload])])
  return { ...mount(component, { ...('show' in known && { show: true }), ...props, ...Object.fromEntries(listeners) }), events }
}

test.each<[string, Component, object, string, unknown[][]]>([
  ['the right button of a center popup confirms', PopupCenter, {}, '确定', [['confirm', '点击确定']]],
  ['the left button of a center popup cancels', PopupCenter, { cancelText: '再想想' }, '再想想', [['cancel', '点击取消']]],
  ['a tap outside a center popup cancels', PopupCenter, {}, mask, [['cancel', '点击取消']]],
  ['a tap outside a center popup without closeOnClickOverlay does nothing', PopupCenter, { closeOnClickOverlay: false }, mask, []],
  ['the left button of a modal cancels', Modal, {}, '取消', [['cancel']]],
  ['the right button of a modal confirms', Modal, {}, '确定', [['confirm']]],
  ['a tap outside a modal closes it', Modal, {}, mask, [['close']]],
  ['the close button of the receipt confirmation closes it', PopupConfirmReceive, {}, '关闭', [['close']]],
  ['the main button of the receipt confirmation confirms', PopupConfirmReceive, {}, '确定', [['confirm']]],
  ['a tap on a share target selects it', PopupShare, {}, '复制链接', [['select', expect.objectContaining({ id: 2 })]]],
  ['a tap outside a bottom sheet closes it', BottomSheet, {}, mask, [['close']]],
])('%s', async (_, component, props, target, events) => {
  const popup = openPopup(component, props)
  await popup.tap(target)
  expect(popup.events).toEqual(events)
})

test.each<[string, Component, string]>([
  ['center', PopupCenter, '取消'],
  ['modal', Modal, '取消'],
  ['quantity', PopupNumberbox, '取消'],
  ['QR code', PopupQrcode, '取消'],
  ['share', PopupShare, mask],
  ['receipt', PopupConfirmReceive, '关闭'],
])('closing a popup updates v-model:show: %s', async (_, component, target) => {
  const shown = vi.fn()
  const popup = mount(component, { show: true, 'onUpdate:show': shown })
  await popup.tap(target)
  expect(shown.mock.calls).toEqual([[false]])
})

test('the back key closes an open popup, and leaves the page once the popup is closed', async () => {
  const popup = openPopup(BottomSheet)
  expect(popup.pressBack()).toBe(true)
  expect(popup.events).toEqual([['close']])
  await popup.set({ show: false })
  expect(popup.pressBack()).toBe(false)
})

test('the confirm popup opens with openDialog() and closes by itself', async () => {
  const popup = openPopup(ConfirmMessagePopup)
  popup.exposed().openDialog!()
  await nextTick()
  expect(popup.element.textContent).toBe('确定删除?取消确定')
  await popup.tap('取消')
  expect([popup.pressBack(), popup.events]).toEqual([false, []])
  popup.exposed().openDialog!()
  await nextTick()
  await popup.tap('确定')
  // Inert while it fades out, so that a double tap confirms only once.
  expect(popup.find('.confirm').closest('[inert]')).not.toBeNull()
  expect([popup.pressBack(), popup.events]).toEqual([false, [['messageEmit']]])
})

test('the share sheet shows only the targets that the page lists', () => {
  const offered = (props = {}) =>
    [...openPopup(PopupShare, props).element.querySelectorAll('button')].map((button) => button.textContent!.trim())
  expect(offered()).toEqual(['微信好友', '朋友圈', '复制链接', '分享二维码'])
  expect(offered({ listId: [0, 1, 2] })).toEqual(['微信好友', '朋友圈', '复制链接'])
})

test('the quantity stays between 1 and the stock, and is reset whenever the popup opens', async () => {
  const popup = openPopup(PopupNumberbox, { prodNum: 3, max: 5 })
  const tapTimes = async (selector: string, times: number) => {
    for (let time = 0; time < times; time++) await popup.tap(selector)
    await popup.tap('确定')
    return popup.events.at(-1)
  }
  expect(await tapTimes('.van-stepper__plus', 0)).toEqual(['confirm', 3])
  expect(await tapTimes('.van-stepper__plus', 4)).toEqual(['confirm', 5])
  expect(await tapTimes('.van-stepper__minus', 9)).toEqual(['confirm', 1])
  await popup.set({ show: false })
  await popup.set({ show: true })
  expect(await tapTimes('.van-stepper__plus', 0)).toEqual(['confirm', 3])
})

test('saving the QR code shows the result and leaves the card open', async () => {
  const popup = openPopup(PopupQrcode, { qrcode: 'data:image/png;base64,AA==' })
  vi.mocked(saveImageToAlbum).mockRejectedValueOnce(new Error('refused'))
  await popup.tap('保存二维码')
  await vi.waitFor(() => expect(toastText()).toBe('二维码保存失败'))
  vi.mocked(saveImageToAlbum).mockResolvedValueOnce(true)
  await popup.tap('保存二维码')
  await vi.waitFor(() => expect(toastText()).toBe('二维码保存成功'))
  expect(saveImageToAlbum).toHaveBeenLastCalledWith('data:image/png;base64,AA==')
  expect(popup.events).toEqual([])
})

describe('the activity popup', () => {
  const notice = { id: 7, type: 1, title: '通知', content: '今晚维护' }
  const offer = { id: 8, type: 2, title: '领券', content: [{ id: 1, name: '满减券', fullUsable: 100, endTime: '2024-12-31', value: 10 }] }

  test.each(['关闭', '确认'])('marks the activity closed with "%s" as read, even if the next one follows at once', async (button) => {
    const popup = mount(PopupCouponIndexPage, { show: true, data: notice, onClose: () => popup.set({ data: offer }) })
    await popup.tap(button)
    expect(vi.mocked(markActivityPopupRead).mock.calls).toEqual([[{ activityId: 7 }]])
    expect(popup.element.textContent).toContain('满100可使用')
    expect(popup.element.textContent).not.toContain('今晚维护')
  })

  test.each([
    ['opens the coupons once the server has marked it as read', true],
    ['closes without opening the coupons if the server cannot mark it as read', false],
  ])('%s', async (_, answers) => {
    const push = vi.spyOn(nav, 'push').mockReturnValue(true)
    let answer = () => {}
    vi.mocked(markActivityPopupRead).mockReturnValue(
      new Promise((resolve, reject) => {
        answer = () => (answers ? resolve({ code: 200, data: null }) : reject(500))
      }),
    )
    const popup = openPopup(PopupCouponIndexPage, { data: offer })
    await popup.tap('查看优惠券')
    await popup.tap('查看优惠券')
    await popup.tap('关闭')
    expect([popup.events, push.mock.calls]).toEqual([[], []])
    answer()
    await vi.waitFor(() => expect(popup.events).toEqual([['close']]))
    await nextTick()
    expect(push.mock.calls).toEqual(answers ? [['/pagesA/mine/coupons']] : [])
    expect(markActivityPopupRead).toHaveBeenCalledOnce()
    push.mockRestore()
  })
})

describe('choosing goods of an order', () => {
  const goods = [1, 2, 3].map((id) => ({
    id,
    isServe: id === 2 ? 1 : 0,
    serveIds: id === 2 ? [25, 24] : [],
    goodsInfo: { prodName: `goods ${id}`, skuPic: '', skuName: '红色', skuPrice: 9.9, skuNum: id },
  }))

  test.each([
    ['申请售后', true, [1, 2, 3], [0, 1, 2, 1], [1, 3]],
    ['售后详情', true, [1, 2, 3], [0, 1], [2]],
    ['查询物流', false, [1, 2, 3], [2, 0, 0], [1]],
    ['查询售后', false, [2], [0], [25]],
  ])('for "%s", lists the matching goods and returns the chosen ones', async (btnTitle, multiple, listed, taps, chosen) => {
    const popup = openPopup(PopupServeOrder, { orderChildList: goods, btnTitle, multiple })
    const rows = [...popup.element.querySelectorAll<HTMLElement>('.row')]
    expect(rows.map((row) => Number(/goods (\d)/.exec(row.textContent!)![1]))).toEqual(listed)
    await popup.tap(btnTitle)
    expect([toastText(), popup.events]).toEqual([`请选择需要${btnTitle}的商品`, []])
    for (const place of taps) rows[place]!.click()
    await nextTick()
    await popup.tap(btnTitle)
    expect(popup.events).toEqual([['confirm', chosen]])
    await popup.tap(btnTitle)
    expect(popup.events).toHaveLength(1)
  })
})

test('parcels show the newest entry of their trace, if there is one', async () => {
  const logisticsInfo = '[{"time":"12:30","context":"派送中"},{"time":"08:00","context":"已揽收"}]'
  const orderTransList = [logisticsInfo, '[]', '', 'broken'].map((info, id) => ({ id, logisticsNo: `SF${id}`, logisticsInfo: info }))
  const popup = openPopup(PopupLogistics, { orderTransList })
  const rows = [...popup.element.querySelectorAll<HTMLElement>('.row')]
  expect(rows.map((row) => row.textContent!.replace(/\s/g, ''))).toEqual([
    '物流单号:SF0时间:12:30物流信息:派送中',
    ...['SF1', 'SF2', 'SF3'].map((number) => `物流单号:${number}时间:物流信息:`),
  ])
  rows[0]!.click()
  rows[2]!.click()
  await popup.tap('确定')
  expect(popup.events).toEqual([['confirm', [2]]])
})

test('groups couriers by the first letter of their code, and reloads a list that failed to load', async () => {
  const companies = ['yuantong', 'shunfeng', 'yunda', '17feia'].map((deliveryCode) => ({ deliveryCode, deliveryName: deliveryCode }))
  vi.mocked(listStoreDeliveryCompanies).mockRejectedValueOnce(500).mockResolvedValue({ code: 200, rows: companies, total: 4 })
  const popup = openPopup(ExpressChoose, { show: false })
  await new Promise(setImmediate)
  await popup.set({ show: true })
  await vi.waitFor(() => popup.find('section section'))
  expect([...popup.element.querySelectorAll('section section')].map((group) => group.textContent)).toEqual(['Sshunfeng', 'Yyuantongyunda'])
  await popup.tap('yunda')
  expect(popup.events).toEqual([['expressInfo', companies[2]]])
})
