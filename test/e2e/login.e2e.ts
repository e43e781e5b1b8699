import { byText } from './browser'
import { scenario } from './scenario'

scenario('logging out ends the session in every tab', async (phone) => {
  const { page } = phone
  await phone.open('/pages/mine/index')
  await phone.see('陈默')
  const otherTab = await page.context().newPage()
  await otherTab.goto('/pagesA/mine/receivAddress')
  await byText(otherTab, '陈默').waitFor()
  await page.bringToFront()

  await page.getByRole('button', { name: '设置' }).tap()
  await phone.tap('退出登录')
  for (const tab of [page, otherTab]) {
    await tab.waitForURL('**/pages/login/index')
    await tab.waitForFunction(() => !document.body.textContent.includes('陈默'))
  }
  await page.goBack()
  await phone.see('登录/注册')

  await phone.open('/pages/commodity/index?ids=5')
  await page.getByRole('button', { name: '收藏' }).first().tap()
  await phone.see('请先登录')
  await page.waitForURL('**/pages/login/index')
  await phone.type('请输入用户名', '13800000003')
  await phone.type('请输入密码', 'orvane123')
  await page.getByLabel('我已阅读并同意').check()
  await page.getByRole('button', { name: '登录', exact: true }).tap()
  await page.waitForURL('**/pages/index/index')
  await phone.open('/pages/mine/index')
  await phone.see('ID号')
})
