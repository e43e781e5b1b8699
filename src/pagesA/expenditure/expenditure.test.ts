import { expect, test } from 'vitest'
import { liveBalances } from '~platform/domains/money/recharges'
import { adjustBalance } from '~platform/domains/money/wallet'
import { bankCards, demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'
import { isAboveZero, isValidAmount } from './parts/amount'

test.each([
  ['10.55', true, true],
  [' 88 ', true, true],
  ['0.5', false, true],
  ['10.555', false, true],
  ['010', false, true],
  ['10.', false, true],
  ['.', false, false],
  ['0', false, false],
  ['-5', false, false],
  ['', false, false],
  ['1e999', false, false],
])('the amount "%s" is valid for the wallet: %s, for gifts: %s', (text, isForWallet, isForGifts) => {
  expect([isValidAmount(text), isAboveZero(text)]).toEqual([isForWallet, isForGifts])
})

const balance = (screen: Screen) => Number(screen.query('.held b')!.textContent)

test("filters the wallet's entries by kind, and hides only the balance", async () => {
  const line = { number: '12.00', info: '活动', balance: '20.00', createTime: '' }
  const screen = await openPage('/pagesA/expenditure/index')
  const refund = /退款\s*¥59.00\s*商城订单退款\s*余额:[\d.]+/
  await screen.see(refund)
  const [shown] = refund.exec(screen.text())!
  await screen.tap('隐藏余额')
  expect(screen.text()).toContain(shown)
  expect(screen.text()).toMatch(/可用余额（元）\s*\*{4}/)
  await screen.tap('消费', { near: '收益' })
  expect(screen.sent.last('/user/getBalanceInfo')!.query).toEqual({ pageSize: '16', pageNum: '1', status: '2' })
  await screen.see('¥-368.90')
  expect(screen.text()).not.toContain('¥59.00')

  screen.reply('/user/getBalanceInfo', {
    code: 200,
    data: [
      { ...line, status: 3 },
      { ...line, status: 5, info: '退回' },
    ],
  })
  await screen.tap('全部')
  expect(screen.queryAll('article h3').map((label) => label.textContent)).toEqual(['', '退款'])
})

test('shows an entry once when a newer one moves it to the next page', async () => {
  const platform = createPlatform()
  for (let cents = 1; cents <= 20; cents++) adjustBalance(platform, demoUser.buyer, cents, 1, '收入')
  const screen = await openPage('/pagesA/expenditure/index', { platform })
  adjustBalance(platform, demoUser.buyer, 500, 1, '收入')
  await screen.scrollToEnd()
  const lines = screen.queryAll('article').map(({ textContent }) => textContent)
  expect(lines).toHaveLength(new Set(lines).size)
})

test('a recharge is paid in the payment app and updates every balance', async () => {
  const screen = await openPage('/pagesA/expenditure/index')
  const before = balance(screen)
  await screen.tap('充值', { near: '可用余额' })
  await screen.tap('充值', { near: '充值代表' })
  expect(screen.toasts()).toContain('请输入正确的金额')
  await screen.tap('自定义')
  await screen.type('输入金额', '100')
  expect(screen.query('.amounts [aria-pressed=true]')!.textContent!.trim()).toBe('¥100')
  await screen.tap('¥50')
  await screen.tap('充值', { near: '输入金额' })
  await screen.tap('支付', { near: '￥' })
  await screen.tap('支付成功')
  await screen.see(/恭喜您充值成功！\s*成功充值50元/)
  expect(screen.sent.last('/user/recharge')!.body).toEqual({ amount: 50, useBalance: '0' })
  await screen.back()
  expect(balance(screen)).toBe(before + 50)
  await screen.back()
  expect(balance(screen)).toBe(before + 50)
  await screen.see(/充值\s*¥50.00/)
})

test.each(['index', 'recharge?type=2', 'rechargeLiveGift'])('%s shows 0 to a user who never had a balance', async (page) => {
  const none = { code: 200, data: null }
  const screen = await openPage(`/pagesA/expenditure/${page}`, {
    before({ reply }) {
      reply('/user/getBalance', none)
      reply('/live/user/balance', none)
    },
  })
  expect([balance(screen), screen.text().includes('加载失败')]).toEqual([0, false])
})

test('withdraws money only once, even when replies are lost', async () => {
  const screen = await openPage('/pagesA/expenditure/recharge?type=2', { as: 'seller' })
  await screen.tap('¥100')

  // Without the balance a lost withdrawal could not be recognised later, so none is sent.
  screen.fail('/user/getBalance', { once: true })
  await screen.tap('提现', { near: '提现说明' })
  expect(screen.toasts()).toContain('系统繁忙，请稍后重试!')
  expect(screen.sent.to('/user/balance/withdraw')).toEqual([])

  // This request never reaches the server, so no money has left the wallet.
  screen.fail('/user/balance/withdraw', { once: true })
  await screen.tap('提现', { near: '提现说明' })
  const before = balance(screen) + 50

  // Money comes in. The next withdrawal reaches the server, but its reply and the new balance are lost.
  adjustBalance(screen.platform, demoUser.seller, 5000, 1, '充值')
  screen.reply(
    '/user/balance/withdraw',
    async (_, askPlatform) => {
      await askPlatform()
      screen.fail('/user/getBalance', { once: true })
      throw new TypeError('Failed to fetch')
    },
    { once: true },
  )
  await screen.tap('提现', { near: '提现说明' })
  const count = screen.sent.to('/user/balance/withdraw').length
  screen.platform.schedule.advance(60_000)
  await screen.tap('提现', { near: '提现说明' })
  await screen.see(/恭喜您申请提现成功！\s*提现100元/)
  expect(screen.sent.to('/user/balance/withdraw')).toHaveLength(count)

  await screen.tap('完成')
  expect(screen.route().path).toBe('/pagesA/expenditure/index')
  expect(balance(screen)).toBe(before - 100)
})

test('shows why a withdrawal was refused', async () => {
  const screen = await openPage('/pagesA/expenditure/recharge?type=2', { as: 'seller' })
  screen.reply('/user/balance/withdraw', { code: 500, msg: '今日提现次数已用完' })
  await screen.tap('¥100')
  await screen.tap('提现', { near: '提现说明' })
  expect(screen.toasts()).toEqual(['今日提现次数已用完'])
})

test('withdraws nothing without a bank card', async () => {
  const screen = await openPage('/pagesA/expenditure/recharge?type=2')
  await screen.tap('¥10')
  await screen.tap('提现', { near: '提现说明' })
  expect(screen.toasts()).toContain('请选择银行卡')
  expect(screen.sent.to('/user/balance/withdraw')).toEqual([])
})

test('withdraws to the card that was tapped, even if the new list arrives later', async () => {
  const screen = await openPage('/pagesA/expenditure/recharge?type=2', {
    as: 'seller',
    before({ platform, fail }) {
      platform.db(bankCards).add({ userId: demoUser.seller, bank: '工商银行', number: '6222020000005678', subBranch: '', phone: '' })
      fail('/user/bank/list', { once: true })
    },
  })
  await screen.tap('银行卡加载失败，点击重试')
  const chosen = () => screen.queryAll('[role=radio][aria-checked=true]').map(({ textContent }) => textContent)
  expect(chosen()).toEqual([expect.stringContaining('招商银行')])

  await screen.tap('添加银行卡')
  const arrive = screen.hold('/user/bank/list')
  await screen.back()
  await screen.tap('工商银行')
  await arrive()
  await screen.tap('¥10')
  await screen.tap('提现', { near: '提现说明' })
  expect(screen.sent.last('/user/balance/withdraw')!.body).toEqual({ amount: 10, bankName: '工商银行', bankNumber: '6222020000005678' })

  await screen.tap('继续提现')
  await screen.tap('工商银行')
  await screen.tap('添加银行卡')
  await screen.back()
  expect(chosen()).toEqual([expect.stringContaining('招商银行')])
})

test('the gift balance can be recharged with half a yuan', async () => {
  const screen = await openPage('/pagesA/expenditure/rechargeLiveGift')
  expect(balance(screen)).toBe(50)
  await screen.tap('充值', { near: '充值说明' })
  expect(screen.toasts()).toContain('请输入金额大于0')
  const pay = async (outcome: string) => {
    await screen.tap('自定义')
    await screen.type('输入金额', '0.5', { enter: true })
    await screen.tap('支付', { near: '￥' })
    await screen.tap(outcome)
  }
  const held = () => screen.platform.db(liveBalances).get(demoUser.buyer)!.balance
  await pay('支付失败')
  await screen.gone('自定义金额')
  expect(held()).toBe(5000)
  await pay('支付成功')
  expect(screen.sent.last('/live/recharge')!.body).toEqual({ amount: 0.5, useBalance: '0' })
  expect([held(), screen.toasts().at(-1)]).toEqual([5050, '充值成功'])
})
