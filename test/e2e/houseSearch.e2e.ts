import assert from 'node:assert/strict'
import { road } from './road'
import { top } from './steps'

road('finds a flat to let by words and place, reads all about it, and meets its landlord', async (phone) => {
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
  await phone.quiet()
  assert.ok(title.endsWith(await top(page).locator('h1').innerText()))

  // The tabs come with the scrolling; those that don't fit in can be pushed into sight.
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
