import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import ShopsTabBar from '@/components/localShops/ShopsTabBar.vue'
import LiveTabBar from '@/components/page/LiveTabBar.vue'
import QmNavbar from '@/components/page/QmNavbar.vue'
import RightSideSuspension from '@/components/page/RightSideSuspension.vue'
import { mount } from '../../../test/mountComponent'
import VerificationCodeInput from '@/components/form/VerificationCodeInput.vue'

const navigations: unknown[][] = []
beforeEach(() => {
  for (const method of ['push', 'redirect', 'relaunch', 'switchTab', 'back'] as const)
    vi.spyOn(nav, method).mockImplementation((...target: unknown[]) => navigations.push([method, ...target]) > 0)
})
afterEach(() => {
  vi.restoreAllMocks()
  navigations.length = 0
})

test('the back button leaves the page, or emits an event if the page handles it', async () => {
  const onSkipMethtodEmit = vi.fn()
  const bar = mount(QmNavbar, { onSkipMethtodEmit })
  expect(bar.find('h1').textContent).toBe('确认订单')
  expect(bar.element.querySelectorAll('button')).toHaveLength(1)
  await bar.tap('返回')
  expect([navigations, onSkipMethtodEmit.mock.calls]).toEqual([[['back']], []])
  await bar.set({ skipMethtod: true })
  await bar.tap('返回')
  expect([navigations, onSkipMethtodEmit.mock.calls]).toEqual([[['back']], [[]]])
})

test('the navigation bar reports taps on its picture and its text button', async () => {
  const heard: string[] = []
  const bar = mount(QmNavbar, {
    rightTitle: '管理',
    backRightImg: '/static/icon/share.png',
    onBackRightEmit: () => heard.push('text'),
    onRightImgEmit: () => heard.push('picture'),
  })
  await bar.tap('.right img')
  await bar.tap('管理')
  expect(heard).toEqual(['picture', 'text'])
})

test.each([
  ['takeout', 0, '首页', []],
  ['takeout', 0, '订单', [['push', '/pagesA/takeout/order/index']]],
  ['takeout', 2, '我的', [['relaunch', '/pagesA/takeout/mine/index']]],
  ['lifeServices', 2, '首页', [['relaunch', '/pagesA/lifeServices/index']]],
  ['lifeServices', 3, '商城', [['switchTab', '/pages/index/index']]],
])('the %s tab bar on tab %i handles a tap on "%s"', async (area, selected, text, expected) => {
  await mount(ShopsTabBar, { area, selected }).tap(text)
  expect(navigations).toEqual(expected)
})

test.each([
  [0, '消息', [['push', '/pagesA/live/message/index']]],
  [3, '我的', [['redirect', '/pagesA/mine/myInformation?from=live']]],
  [3, '首页', [['switchTab', '/pages/live/index']]],
  [3, '消息', []],
])('the short-video tab bar on tab %i handles a tap on "%s"', async (selectIndex, text, expected) => {
  const pause = vi.fn()
  bus.on('pauseShortVideo', pause)
  await mount(LiveTabBar, { selectIndex: String(selectIndex), height: '98rpx' }).tap(text)
  expect(navigations).toEqual(expected)
  expect(pause).toHaveBeenCalledTimes(expected.length)
  bus.off('pauseShortVideo', pause)
})

test('the floating buttons open the cart and lead back to the top, and can be hidden', async () => {
  const onBackTop = vi.fn()
  const buttons = mount(RightSideSuspension, { propsShowBackTopIcon: true, onBackTop })
  await buttons.tap('购物车')
  await buttons.tap('回到顶部')
  expect([navigations, onBackTop.mock.calls]).toEqual([[['push', '/pages/shoppingCart/unTarbarIndex']], [[]]])
  await buttons.set({ propsShowBackTopIcon: false, propsShowShoppingCartIcon: false })
  expect(buttons.element.querySelectorAll('button:not(.appear-leave-active)')).toHaveLength(0)
})

test('a verification code is complete when every box is filled', async () => {
  const heard: unknown[] = []
  const code = mount(VerificationCodeInput, {
    length: 4,
    onComplete: (text: string) => heard.push(text),
    onNoComplete: () => heard.push(null),
  })
  const field = code.find('input') as HTMLInputElement
  for (const text of ['1', '12', '12a', '123', '1234', '123', '98765']) {
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  // Backspace with the whole code selected.
  field.value = ''
  field.dispatchEvent(new InputEvent('input', { inputType: 'deleteContentBackward' }))
  await nextTick()
  expect(heard).toEqual([null, null, null, '1234', null, '9876', null])
  expect([...code.element.querySelectorAll('span')].map((box) => box.textContent)).toEqual(['9', '8', '7', ''])
})
