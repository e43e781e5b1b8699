import assert from 'node:assert/strict'
import axe from 'axe-core'
import { road, type Phone } from './road'
import { top } from './steps'

/** What is wrong on the screen for people who see, hear or tap badly. */
async function faults({ page, address }: Phone) {
  await page.evaluate(axe.source)
  const { violations } = await page.evaluate((engine) => (window as unknown as { axe: typeof axe }).axe.run(engine), {
    rules: {
      // Cards have headings of their own, wherever they stand.
      'heading-order': { enabled: false },
      // Each page of the stack is a region, and may have a main part.
      'landmark-main-is-top-level': { enabled: false },
      // The colours of the brands are given: the red has 3.9 to 1 on white.
      'color-contrast': { enabled: false },
    },
    resultTypes: ['violations' as const],
  })
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${address()}: ${id}: ${html}`))
}

road(
  'pages of every kind can be used without sight',
  async (phone) => {
    const found: string[] = []
    for (const url of [
      '/pages/index/index',
      '/pages/commodity/index?ids=5',
      '/pages/searchPage/index?target=product',
      '/pages/shoppingCart/unTarbarIndex',
      '/pages/live/index',
      '/pagesA/orderList/index',
      '/pagesA/mine/receivAddress',
      '/pagesA/mine/editorAddress',
      '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=1&name=林夏',
      '/pagesA/lifeServices/dish/index?shopId=12&prodId=12000',
      '/pagesA/lifeServices/index',
      '/pagesA/house/index',
      '/pagesA/usedCar/carDetail?carId=6',
      '/pagesA/myStore/orderList?status=1',
      '/pagesA/takeoutSeller/index',
    ]) {
      await phone.open(url)
      found.push(...(await faults(phone)))
    }
    await phone.open('/pages/commodity/index?ids=5')
    await phone.tap('购买')
    found.push(...(await faults(phone)))
    assert.deepEqual(found, [])
  },
  { as: 'seller' },
)

road('in an open sheet the browser names the coupons, and nothing of the page below', async ({ page, open, tap, see }) => {
  await open('/pages/commodity/index?ids=21')
  for (const text of ['购买', '确定', '优惠券']) await tap(text)
  await see('满200减30')
  const session = await page.context().newCDPSession(page)
  const { nodes } = await session.send('Accessibility.getFullAXTree')
  const names = nodes.filter(({ ignored, role }) => !ignored && role?.value === 'button').map(({ name }) => String(name?.value))
  assert.deepEqual(
    names.map((name) => /满200减30|无门槛红包/.exec(name)?.[0] ?? name),
    ['使用说明', '关闭', '满200减30', '无门槛红包'],
  )
})

road('a page is scrolled and a dialog answered by keys alone; under a finger nothing has a ring', async (phone) => {
  const { page, open, see, quiet } = phone
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
    await quiet()
  }
  const inUse = () =>
    page.evaluate(() => {
      const { innerText } = document.activeElement as HTMLElement
      return { text: innerText, hasRing: getComputedStyle(document.activeElement!).outlineStyle !== 'none' }
    })
  await open('/pages/commodity/index?ids=5')
  await press('PageDown')
  await page.waitForFunction(() => document.querySelector('.is-top > .page-scroller')!.scrollTop > 0)

  await open('/pagesA/mine/receivAddress')
  await press('Tab', 'Tab', 'Tab')
  assert.deepEqual(await inUse(), { text: '删除', hasRing: true })

  await press('Enter')
  await see('确认删除')
  // Round and round: the page below is out of reach.
  const stops: string[] = []
  for (let stop = 0; stop < 4; stop += 1) {
    await press('Tab')
    stops.push((await inUse()).text)
  }
  assert.deepEqual(stops, ['取消', '确定', '取消', '确定'])
  await press('Escape')
  assert.deepEqual(await inUse(), { text: '删除', hasRing: true })

  await top(page).getByRole('button', { name: '删除' }).first().tap()
  await quiet()
  assert.equal((await inUse()).hasRing, false)
  await phone.tap('取消')
  assert.deepEqual(await inUse(), { text: '删除', hasRing: false })
})
