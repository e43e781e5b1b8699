/*
 * Narrows the list of used cars by gearbox, price, age and brand, then opens the first match, asks
 * for a quote and books a visit.
 */
import { scenario } from './scenario'
import { top } from './steps'

scenario('finds a car and books a visit', async (phone) => {
  const { page } = phone
  // Reads the list as it is at that moment, without waiting for it to load.
  const names = () => top(page).locator('.cars h3').allInnerTexts()
  await phone.open('/pagesA/usedCar/index')
  await page.getByRole('button', { name: '更多条件' }).tap()
  await phone.tap('自动挡')
  await phone.tap('确定')
  await phone.see('全部车源')
  await phone.tap('价格')
  await phone.tap('9-12万')
  await phone.tap('确定')
  await phone.see('9万-12万')
  await phone.tap('车龄/里程')
  // The first of these fields sets the age, which is shown as "5年以下" afterwards.
  await top(page).getByLabel('最高').first().fill('5')
  await phone.tap('确定')
  await phone.see('5年以下')

  // The names of demo cars start with the brand.
  const brand = (await names())[0]!.slice(0, 2)
  await phone.tap('品牌')
  await top(page).getByRole('button', { name: brand }).last().tap()
  await phone.tap('不限车系')
  // The previous list stays until the one for the chosen brand has loaded.
  await page.waitForFunction((start) => {
    // An empty list must not pass: every() is true for it, hence the check of the length.
    const found = [...document.querySelectorAll('.page-layer.is-top .cars h3')]
    return found.length && found.every((name) => name.textContent!.startsWith(start))
  }, brand)
  // Read again after the wait, because the earlier names may belong to another brand.
  await phone.tap((await names())[0]!)

  await phone.tap('查报价单')
  await phone.tap('获取优惠')
  await phone.see('提交成功')

  await phone.tap('预约看车')
  await phone.tap('请选择看车时间')
  await page.getByRole('radiogroup', { name: '日期' }).getByRole('radio').nth(1).tap()
  await phone.tap('14:00-15:00')
  await phone.tap('确定')
  await page.getByRole('dialog').getByRole('button', { name: '预约看车' }).tap()
  await phone.see('预约成功')
  await phone.see('14:00-15:00 看车，查看预约')
})
