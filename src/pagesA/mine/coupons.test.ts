import { expect, test } from 'vitest'
import { couponLook, couponScopeText } from '@/components/goods/coupon/couponTexts'
import type { Coupon } from '@/api/coupons'
import { openPage } from '~test/page'

test.each<[string, Pick<Coupon, 'used' | 'state'>, ReturnType<typeof couponLook>]>([
  ['a used coupon is grey, whatever its state', { used: 1, state: 0 }, { isGrey: true, mark: '已使用', canUse: false }],
  ['a valid coupon can be used', { used: 0, state: 0 }, { isGrey: false, canUse: true }],
  ['a coupon that is not valid yet cannot be used', { used: 0, state: 2 }, { isGrey: false, canUse: false }],
  [
    'an expired coupon is grey, even if the server sends strings',
    { used: '0', state: '1' },
    { isGrey: true, mark: '已过期', canUse: false },
  ],
  ['a coupon in an unknown state is not shown', { used: 0, state: 7 as never }, undefined],
])('%s', (_, coupon, look) => {
  expect(couponLook(coupon)).toEqual(look)
})

test('an unknown scope has no text', () => {
  expect([couponScopeText('2'), couponScopeText(0), couponScopeText('toString' as never)]).toEqual([
    '可在部分商品支付时使用',
    '可在所有商品支付时使用',
    '',
  ])
})

const coupon = {
  id: 1,
  name: '旧券',
  value: 15,
  fullUsable: 100,
  beginTime: '2026-01-01 08:00:00',
  endTime: '2026-02-01 20:00:00',
  type: '0',
}

test('filters coupons by scope, and marks used ones', async () => {
  const screen = await openPage('/pagesA/mine/coupons')
  await screen.see('周末满500减80')
  expect(screen.sent.last('/activity/coupon/user/list/1/13')?.body).toEqual({ state: 0, type: null, used: 0 })
  await screen.tap('通用劵')
  expect(screen.sent.last('/activity/coupon/user/list/1/13')?.body.type).toBe('0')
  expect(screen.text()).not.toContain('数码尖货立减券')

  screen.reply('/activity/coupon/user/list/*', { code: 200, rows: [{ ...coupon, state: 0, used: 1 }] })
  await screen.tap('店铺劵')
  await screen.see(/有效期至2026-02-01 20:00:00[^]*已使用/)
  expect(screen.text()).not.toContain('立即使用')
  await screen.tap('优惠券使用记录')
  expect(screen.route().path).toBe('/pagesA/mine/couponsRecord')
})

test('lists used and expired coupons separately', async () => {
  const screen = await openPage('/pagesA/mine/couponsRecord')
  await screen.see('年货节满300减50')
  await screen.tap('已过期')
  await screen.see('夏日清凉券')
  expect(screen.text()).not.toContain('年货节满300减50')
})

test('coupons on offer show the discount as their amount, not the minimum spend', async () => {
  const screen = await openPage('/pagesA/mine/pointsExchange', {
    before: ({ reply }) => reply('/activity/coupon/list/*', { code: 200, rows: [{ ...coupon, state: 1, used: 0 }] }),
  })
  await screen.see(/¥15\s*满100可用/)
  await screen.see('已过期')
})
