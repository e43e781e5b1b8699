/*
 * Runs the money features and the user counters end to end against a platform created anew in each
 * test. Tests call endpoints as signed-in demo users, compare totals before and after, and move
 * the platform's clock instead of waiting. The platform sits in one shared variable, so a test
 * must open it before using any helper.
 */
import { afterEach, expect, test } from 'vitest'
import { createPlatform } from '../../index'
import { signIn, testCaller } from '../../testCaller'
import { demoUser, smsCodes } from '../people/records'
import { browsedProducts, favouriteProducts, followedShops, products } from '../mall/records/goods'

const DAY = 24 * 3600_000
let platform: ReturnType<typeof createPlatform>
// The helpers read this variable at the time of the call, so they reach the platform of the
// current test.
afterEach(() => platform.close())

/** Starts a platform and signs in with a demo account. */
async function open(phone = '13800000001') {
  // Months count from 0, so this is noon on 1 May 2026. Starting at midday keeps whole-day steps
  // clear of midnight.
  platform = createPlatform({ now: new Date(2026, 4, 1, 12).getTime() })
  return phoneOf(phone)
}
/**
 * Signs in on the platform that is already open, which lets a test act as a second user. Calling
 * `open` again would replace the platform.
 */
async function phoneOf(phone: string) {
  const token = await signIn(platform, phone)
  const ask = (address: string, body?: unknown) => testCaller(platform)(address, body, token)
  const balance = async () => (await ask('GET /user/getBalance')).data.number
  const lines = async (status = '') => (await ask(`GET /user/getBalanceInfo?pageNum=1&pageSize=100&status=${status}`)).data
  const points = async () => (await ask('GET /user/point')).data
  const pointLines = async (numberType?: 0 | 1) => (await ask('POST /user/point/info', { pageNum: 1, pageSize: 100, numberType })).data
  return { ask, balance, lines, points, pointLines }
}

/**
 * Sends no user token, since payment reports are accepted from anyone and are matched by their
 * sign.
 */
const report = (body: unknown) => testCaller(platform, '')('POST /pay-apps/paid', body)

test('a recharge is credited once it is paid, and only once', async () => {
  const { ask, balance, lines } = await open()
  const before = await balance()
  expect((await ask('POST /user/ali/recharge', { amount: -5, useBalance: '0' })).code).toBe(500)
  const { data: order } = await ask('POST /user/ali/recharge', { amount: 50.5, useBalance: '0' })
  // Opening the order must not move money; only the report does.
  expect(await balance()).toBe(before)
  // The second report finds the payment already `paid` and returns early, so 50.5 is added once.
  await report({ order })
  await report({ order })
  expect(await balance()).toBe(before + 50.5)
  expect((await lines('6'))[0]).toMatchObject({ number: '50.50', info: '支付宝充值', balance: (before + 50.5).toFixed(2) })

  // This payment is reported by its `paySign` rather than by an order text, which covers the other
  // way to find a payment. It must leave the wallet balance alone.
  const { data: gift } = await ask('POST /live/recharge', { amount: 0.5, useBalance: '0' })
  await report({ sign: gift.paySign })
  expect((await ask('GET /live/user/balance')).data).toBe(200.5)
  expect(await balance()).toBe(before + 50.5)
})

test('a user can only withdraw to their own card, and every withdrawal is recorded', async () => {
  const { ask, balance, lines } = await open()
  const before = await balance()
  const withdraw = (amount: number, bankNumber = '6225880100001234') =>
    ask('POST /user/balance/withdraw', { amount, bankName: '招商银行', bankNumber })
  // Three refusals: a card number other than the default one, one cent more than the balance, and
  // a negative amount.
  for (const refused of [withdraw(88, '6225880100009999'), withdraw(before + 0.01), withdraw(-1)]) expect((await refused).code).toBe(500)
  // Two identical withdrawals must both succeed and leave separate entries, 176 in total, rather
  // than be merged as duplicates.
  expect([(await withdraw(88)).code, (await withdraw(88)).code]).toEqual([200, 200])
  expect(await balance()).toBe(before - 176)
  expect((await lines('7')).slice(0, 2).map(({ number }: { number: string }) => number)).toEqual(['-88.00', '-88.00'])
})

/**
 * The history gives amounts without a sign, so `numberType` supplies it: 60 with type 0 counts as
 * -60, with type 1 as 60.
 */
const sumOf = (lines: { number: number; numberType: number }[]) =>
  lines.reduce((sum, { number, numberType }) => sum + (numberType ? number : -number), 0)

test('a gift of points is sent only once, and both histories add up to the totals', async () => {
  // `open` has to come first, because `phoneOf` needs its platform.
  const giver = await open('13800000002')
  const receiver = await phoneOf('13800000001')
  const [had, held] = [await giver.points(), await receiver.points()]
  expect((await giver.ask('POST /user/search', { id: '100001' })).data).toMatchObject({ nickName: '林夏' })

  await giver.ask('POST /user/point/send/code')
  // Takes the code straight from the records, where it is stored under the phone number.
  const { code } = platform.db(smsCodes).get('13800000002')!
  const gift = { id: '100001', num: '60', code }
  expect((await giver.ask('POST /user/point/send', gift)).code).toBe(200)
  // The same code is submitted again; it must be refused, so only 60 points move.
  expect((await giver.ask('POST /user/point/send', gift)).code).toBe(500)
  expect([await giver.points(), await receiver.points()]).toEqual([had - 60, held + 60])
  // Holds only while a history fits into the 100 entries that `pointLines` requests.
  for (const { points, pointLines } of [giver, receiver]) expect(sumOf(await pointLines())).toBe(await points())
  expect((await giver.pointLines(0))[0]).toMatchObject({ number: 60, title: '积分赠送' })
})

test('a week of daily check-ins earns every coupon once, even on double taps', async () => {
  const { ask, points } = await open('13800000003')
  const signed = async () =>
    (await ask('GET /activity/register/config')).rows.map(({ isRegister }: { isRegister: number }) => isRegister).join('')
  for (let day = 1; day <= 7; day++) {
    expect((await ask('GET /activity/register/isRegister')).msg).toBe('N')
    const codes = [await ask('POST /activity/register'), await ask('POST /activity/register')].map(({ code }) => code)
    expect(codes).toEqual([200, 500])
    // After day 3 the expected text is 1110000.
    expect(await signed()).toBe('1'.repeat(day).padEnd(7, '0'))
    // The extra day after day 3 skips a sign-in, and day 4 must still follow.
    platform.schedule.advance(day === 3 ? 2 * DAY : DAY) // A missed day does not restart the round.
  }
  // The clock is now one day past the seventh sign-in, so the full round no longer shows.
  expect(await signed()).toBe('0000000')
  expect((await ask('GET /activity/register/registerRecord')).data).toHaveLength(7)
  // Seven days at 10 points each; the refused second taps add nothing.
  expect(await points()).toBe(70)
  const { rows } = await ask('POST /activity/coupon/user/list/1/20', { state: '', type: '', used: '' })
  // Filters by name because this user may hold other coupons as well.
  expect(rows.filter(({ name }: { name: string }) => name.startsWith('签到'))).toHaveLength(7)
})

test('points for shares are deducted on application, and returned after a refusal', async () => {
  const { ask, points } = await open()
  const before = await points()
  const application = { idCard: '33010619900307002x', realName: '拒绝先生', phone: '13800000001', points: '10000' }
  expect((await ask('POST /user/shareholding/apply', { ...application, points: '9999' })).code).toBe(500)
  // The calls run one after the other, and the second must be refused, so the points are taken
  // once.
  const codes = [await ask('POST /user/shareholding/apply', application), await ask('POST /user/shareholding/apply', application)]
  expect(codes.map(({ code }) => code)).toEqual([200, 500])
  expect(await points()).toBe(before - 10_000)
  // Moving the clock on by a minute lets the decision on the application arrive.
  platform.schedule.advance(60_000)
  expect(await points()).toBe(before)
  // The refused application for 100 shares comes first, ahead of an earlier one.
  expect((await ask('POST /user/shareholding/list/1/20', {})).rows).toMatchObject([{ shareholding: 100, status: 3 }, { status: 2 }])
})

test('the counters of a user match the lists, and deletions do not affect other users', async () => {
  const { ask } = await open('13800000002')
  const { db, schedule } = platform
  // Both users get the same products, so a deletion that ignored the user would show up in the
  // newcomer's counts.
  for (const userId of [demoUser.buyer, demoUser.newcomer])
    for (const { id: prodId } of db(products).list().slice(0, 30)) {
      db(browsedProducts).add({ userId, prodId, visitedAt: schedule.now() })
      if (prodId > 20) db(favouriteProducts).add({ userId, prodId, priceThen: 1, createdAt: schedule.now() })
    }
  // The newcomer follows the very shop that the signed-in user unfollows below.
  db(followedShops).add({ userId: demoUser.newcomer, shopId: 3, isSpecial: false, createdAt: schedule.now() })
  const counts = async () => {
    const { data } = await ask('GET /user/getData')
    const lists = [
      (await ask('GET /traces/browsing/list?pageNum=1&pageSize=100')).rows,
      (await ask('POST /business/favorite/list', { type: '1' })).data,
      (await ask('POST /product/favourite/list/1/100', {})).rows,
    ]
    // The counters stand in the same order as the lists above, so each is compared with its own
    // list.
    expect([data.browseNumber, data.businessFavouriteNumber, data.productFavouriteNumber]).toEqual(lists.map(({ length }) => length))
    return lists
  }
  const [visits, , favourites] = await counts()
  await ask(`DELETE /traces/browsing/${visits[0].id},${visits[1].id}`)
  await ask('DELETE /business/favorite/del/3')
  const prodId = favourites
    .slice(0, 4)
    .map((row: { prodId: number }) => row.prodId)
    .join()
  // The same four products are sent twice, and the pair of calls must leave the list four shorter:
  // the repeat may not bring them back.
  await ask('POST /product/favourite', { prodId })
  await ask('POST /product/favourite', { prodId })
  expect((await counts()).map(({ length }) => length)).toEqual([visits.length - 2, 1, favourites.length - 4])
  const other = { userId: demoUser.newcomer }
  // The newcomer keeps all 30 visits, the 10 favourites with ids above 20 and the followed shop.
  expect([db(browsedProducts).count(other), db(favouriteProducts).count(other), db(followedShops).count(other)]).toEqual([30, 10, 1])
})
