import assert from 'node:assert/strict'
import { byText } from './browser'
import { openPhone, scenario } from './scenario'
import { pickFile } from './steps'

scenario('publishes a moment, and a friend comments on it', async (phone) => {
  const { page } = phone
  await phone.open('/pages/mine/index')
  await phone.tap('我的作品')
  await phone.tap('动态')
  await phone.tap('发布动态')
  await pickFile(phone, byText(page, '照片'), 'icon/mycardBg.png', 'logo.png')
  await page.waitForURL(/releaseStatus/)
  await phone.waitUntilIdle()
  await phone.type('添加正文', '周末的山顶 ')
  await phone.tap('@用户')
  await page.getByRole('button', { name: '林夏' }).filter({ visible: true }).tap()
  await page.getByRole('button', { name: '发布动态' }).filter({ visible: true }).last().tap()
  await page.waitForURL(/myInformation/)
  await phone.waitUntilIdle()

  const friend = await openPhone(page.context().browser()!, new URL(page.url()).origin, { as: 'seller' })
  await friend.phone.open('/pagesA/dynamics/follow')
  const moment = friend.phone.page.locator('article').filter({ hasText: '周末的山顶 @林夏' })
  await moment.waitFor()
  const sizes = await moment.locator('.pictures img').evaluateAll(async (pictures) => {
    await Promise.all((pictures as HTMLImageElement[]).map((picture) => picture.decode()))
    return (pictures as HTMLImageElement[]).map(({ naturalWidth }) => naturalWidth)
  })
  assert.equal(sizes.filter(Boolean).length, 2)
  const [face, name] = await Promise.all(['.author', 'h3'].map((part) => moment.locator(part).boundingBox()))
  assert.ok(Math.abs(face!.y - name!.y) < 8 && face!.height < 50, 'the face stands beside the name, and a tap below it opens the moment')
  await moment.getByText('周末的山顶').tap()
  await friend.phone.see('动态详情')
  await friend.phone.waitUntilIdle()
  await friend.phone.page.getByRole('button', { name: '评论', exact: true }).filter({ visible: true }).last().tap()
  await friend.phone.type('评论', '下次一定去')
  await friend.phone.tap('发送')
  await friend.phone.see('下次一定去')
  assert.deepEqual(friend.errors, [])
  await friend.close()

  await phone.tap('周末的山顶 @林夏')
  await phone.see('下次一定去')
})
