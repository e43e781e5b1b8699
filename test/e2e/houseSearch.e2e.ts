import assert from 'node:assert/strict'
import { scenario } from './scenario'
import { top } from './steps'

scenario('finds a flat for rent and contacts the landlord', async (phone) => {
  const { page } = phone
  await phone.open('/pagesA/house/index')
  await phone.see('附近房源')
  await phone.tap('小区/地铁/商圈/通勤地')
  await phone.type('输入关键字', '湖心屿 整租')
  await phone.tap('搜索')
  const found = top(page).locator('.columns button')
  await found.first().waitFor()
  const cards = await found.allInnerTexts()
  assert.ok(cards.every((card) => card.includes('湖心屿') && card.includes('元/月')))

  const title = await found.first().locator('b').innerText()
  await found.first().tap()
  await phone.see('租金详情')
  await phone.waitUntilIdle()
  assert.ok(title.endsWith(await top(page).locator('h1').innerText()))

  // The tabs appear while scrolling. Those that don't fit on the screen can be scrolled into view.
  await top(page).locator('[data-section=facilities]').scrollIntoViewIfNeeded()
  const tab = top(page).getByRole('tab', { name: '房东信息' })
  await tab.tap()
  const publisher = top(page).locator('[data-section=publisher]')
  await publisher.getByText('查看详情').tap()
  await phone.see('用户评价')
  const comments = Number(/共 (\d+) 条/.exec(await top(page).innerText())![1])
  assert.equal(await top(page).locator('article').count(), comments)
  await phone.tap('在线联系')
  assert.match(phone.address(), /^\/pagesA\/message\/chatPage/)
})
