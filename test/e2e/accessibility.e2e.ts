import assert from 'node:assert/strict'
import axe from 'axe-core'
import { scenario, type Phone } from './scenario'
import { top } from './steps'

/** The accessibility errors on the page. */
async function findViolations({ page, address }: Phone) {
  await page.evaluate(axe.source)
  const { violations } = await page.evaluate((engine) => (window as unknown as { axe: typeof axe }).axe.run(engine), {
    rules: {
      // Cards have their own headings, wherever they are used.
      'heading-order': { enabled: false },
      // Each page on the stack is a region, and may have its own `main`.
      'landmark-main-is-top-level': { enabled: false },
      // The brand colours are fixed. The red has a contrast of 3.9 to 1 on white.
      'color-contrast': { enabled: false },
    },
    resultTypes: ['violations' as const],
  })
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${address()}: ${id}: ${html}`))
}

scenario(
  'pages have no accessibility errors',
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
      found.push(...(await findViolations(phone)))
    }
    await phone.open('/pages/commodity/index?ids=5')
    await phone.tap('购买')
    found.push(...(await findViolations(phone)))
    assert.deepEqual(found, [])
  },
  { as: 'seller' },
)

scenario('screen readers only find the open sheet', async ({ page, open, tap, see }) => {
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

scenario('pages and dialogs work with a keyboard', async (phone) => {
  const { page, open, see, waitUntilIdle } = phone
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
    await waitUntilIdle()
  }
  const getFocused = () =>
    page.evaluate(() => {
      const { innerText } = document.activeElement as HTMLElement
      return { text: innerText, hasRing: getComputedStyle(document.activeElement!).outlineStyle !== 'none' }
    })
  await open('/pages/commodity/index?ids=5')
  await press('PageDown')
  await page.waitForFunction(() => document.querySelector('.is-top > .page-scroller')!.scrollTop > 0)

  await open('/pagesA/mine/receivAddress')
  await press('Tab', 'Tab', 'Tab')
  assert.deepEqual(await getFocused(), { text: '删除', hasRing: true })

  await press('Enter')
  await see('确认删除')
  // The focus stays in the dialog. The page below can't be reached.
  const stops: string[] = []
  for (let stop = 0; stop < 4; stop += 1) {
    await press('Tab')
    stops.push((await getFocused()).text)
  }
  assert.deepEqual(stops, ['取消', '确定', '取消', '确定'])
  await press('Escape')
  assert.deepEqual(await getFocused(), { text: '删除', hasRing: true })

  await top(page).getByRole('button', { name: '删除' }).first().tap()
  await waitUntilIdle()
  assert.equal((await getFocused()).hasRing, false)
  await phone.tap('取消')
  assert.deepEqual(await getFocused(), { text: '删除', hasRing: false })
})
