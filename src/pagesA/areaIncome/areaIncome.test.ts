import { expect, test } from 'vitest'
import { incomesOf, regionClaim, settlements } from '~platform/domains/mall/lifecycle/income'
import { regionPartners } from '~platform/domains/mall/records/stores'
import { sumOf, toYuan } from '~platform/domains/money/cents'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { openPage } from '~test/page'

const HOME = '/pagesA/areaIncome/index'

test('applies for a settlement once on a double tap, and its record lists the open orders', async () => {
  const platform = createPlatform()
  const claim = regionClaim(platform, 'mall', platform.db(regionPartners).need(demoUser.seller, ''))
  const open = incomesOf(platform, claim).filter(({ status }) => status === '1')
  const total = toYuan(sumOf(open, ({ share }) => share))
  const screen = await openPage(HOME, { as: 'seller', platform })
  await screen.see(/所属区域：杭州市西湖区.*待结算\(配送完成\)/s)

  const button = screen.queryAll('footer button').at(-1)!
  button.click()
  await screen.tap(button)
  expect(screen.toasts()).toEqual(['系统结算中，请耐心等待', '申请结算成功！'])
  expect(screen.sent.to('/qmRegion/notSettle/apply')).toHaveLength(1)
  expect(screen.text()).not.toContain('待结算(配送完成)')
  await screen.tap(button)
  expect(screen.toasts().at(-1)).toBe('截止日期前没有可结算的收益')

  await screen.tap('申请结算记录')
  await screen.see(`结算金额：${total}`)
  await screen.tap('查看详情', { near: total })
  expect(screen.route()).toEqual({
    path: '/pagesA/areaIncome/applyDetail',
    query: { id: `${platform.db(settlements).list().at(-1)!.id}`, applyType: '0' },
  })
  await screen.scrollToEnd()
  expect(screen.queryAll('article')).toHaveLength(open.length)
})

test('only accepts an existing date, and settles up to that day', async () => {
  const screen = await openPage(HOME, { as: 'seller' })
  const today = /截止日期：\s*(\d{4}-\d\d-\d\d)/.exec(screen.text())![1]!
  await screen.tap(today)
  const turn = async (...places: string[]) => {
    for (const place of places)
      await screen.tap([...document.querySelectorAll('.van-picker-column__item')].find(({ textContent }) => textContent === place)!)
    await screen.tap('确认选择')
  }
  await turn('2023年', '2月', '30日')
  expect(screen.toasts()).toEqual(['截止日期格式不正确，请重新选择'])
  await screen.see('时间选择')
  await turn('28日')
  await screen.see('2023-02-28')
  await screen.tap('产品代理')
  await screen.tap('申请结算')
  expect(screen.sent.last('/qmRegion/dealer/notSettle/apply')!.body).toEqual({ settleDate: '2023-02-28' })
})

test('says so if the user is not a regional partner', async () => {
  const screen = await openPage(HOME, { as: 'buyer' })
  await screen.see('所属区域：暂未获得区域收益资格')
  for (const button of ['绑定卡号', '申请结算记录', '截止日期：']) await screen.tap(button)
  expect(screen.toasts()).toEqual(Array(3).fill('暂未获得区域收益资格'))
  expect([screen.route().path, screen.text().includes('时间选择')]).toEqual([HOME, false])
})

test('tapping a card chooses it for the income, but tapping "解绑" does not', async () => {
  const platform = createPlatform()
  const rows = ['农业银行', '渔民银行'].map((bank, id) => ({ id, bank, number: `622848000000${id}789` }))
  const screen = await openPage(HOME, {
    as: 'seller',
    platform,
    before: ({ reply }) => reply('/user/bank/list', { code: 200, rows, total: 2 }),
  })
  await screen.tap('绑定卡号')
  await screen.tap('解绑', { near: '渔民银行' })
  await screen.tap('取消')
  expect(screen.sent.to('/qmRegion/bank/info')).toEqual([])
  screen.reply('/qmRegion/bank/info', { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('选择农业银行')
  await screen.tap('选择渔民银行')
  await screen.tap('选择农业银行')
  expect(screen.sent.to('/qmRegion/bank/info')).toHaveLength(2)
  expect(platform.db(regionPartners).need(demoUser.seller, '')).toMatchObject({ bankName: '渔民银行', bankAccount: '6228480000001789' })
  await screen.see('区域收益')
  expect(screen.toasts()).toEqual(['请稍后再试', '银行卡绑定成功!'])
})

test('income is not paid to a card that the partner has unbound', async () => {
  const screen = await openPage(HOME, { as: 'seller' })
  await screen.tap('绑定卡号')
  await screen.tap('解绑')
  await screen.tap('确定')
  await screen.back()
  await screen.tap('申请结算')
  expect(screen.toasts()).toEqual(['银行卡解绑成功!', '请先绑定银行卡'])
})
