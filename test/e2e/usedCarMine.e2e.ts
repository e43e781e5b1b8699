/*
 * Two scenarios from the user's side of the used car pages: one books a visit and reviews it, the
 * other turns a new account into a dealer. Both sit out a fixed time while the simulated other
 * side acts, and then look for the new state.
 */
import { byText } from './browser'
import { scenario } from './scenario'
import { pickFromAlbum, top } from './steps'

/** A simulated store answers after 10 seconds, and the visit is over 40 seconds later. */
const VISIT_MS = 52_000
/** How long the operator takes to review a store. */
const REVIEW_MS = 6500

scenario('visits a car and reviews the visit', async (phone) => {
  const { page } = phone
  await phone.open('/pagesA/usedCar/carDetail?carId=6')
  await phone.tap('预约看车')
  // The heading of the dialog is kept to find this visit among the bookings later.
  const name = await page.getByRole('dialog').locator('h3').innerText()
  await phone.tap('请选择看车时间')
  await page.getByRole('radiogroup', { name: '日期' }).getByRole('radio').nth(1).tap()
  await phone.tap('10:00-11:00')
  await phone.tap('确定')
  await page.getByRole('dialog').getByRole('button', { name: '预约看车' }).tap()
  await phone.see('预约成功')

  await phone.open('/pagesA/usedCar/mine/index')
  await phone.tap('预约')
  const visit = () => top(page).locator('.visit', { hasText: name })
  await visit().getByText('待确认').waitFor()
  // The answer after 10 seconds and the 40 seconds of the visit make 50, which leaves 2 seconds to
  // spare.
  await page.waitForTimeout(VISIT_MS)
  await phone.tap('待评价')
  // The same search works under the new tab, because it runs again on whatever page is on top.
  await visit().getByText('已完成').tap()
  await phone.see('订单已完成')
  await top(page).getByRole('button', { name: '评价', exact: true }).tap()
  await top(page).getByRole('radio', { name: '5星' }).tap()
  await phone.type('写写你对看车的感受吧', '接待很准时，车况和描述一致')
  await phone.tap('提交')
  await phone.see('评论成功')
  await phone.see('订单已评价')

  await phone.open('/pagesA/usedCar/carCommList?carId=6')
  await phone.see('接待很准时，车况和描述一致')
})

scenario(
  'becomes a car dealer',
  async (phone) => {
    const { page } = phone
    await phone.open('/pagesA/usedCar/mine/index')
    await phone.tap('未进行认证')
    // Each side is a separate upload, found by its full text, such as "点击拍摄/上传正面".
    for (const side of ['正面', '反面']) await pickFromAlbum(phone, byText(page, `点击拍摄/上传${side}`))
    await phone.type('请输入姓名', '王新')
    await phone.type('请输入身份证号', '11010519491231002X')
    await phone.type('请输入手机号', '13800000003')
    await phone.tap('提交')
    await phone.see('已认证')

    await phone.tap('我要入驻')
    const papers = ['点击拍摄/上传营业执照', '点击拍摄/上传人像面', '点击拍摄/上传国徽面', '上传店铺照片', '上传企业门店租赁合同']
    for (const text of papers) await pickFromAlbum(phone, byText(page, text))
    await phone.type('请输入店铺名称', '城北新车行')
    await phone.tap('店铺地址')
    await phone.tap('浙江省')
    // The cities belong to the province, so the province has to be tapped first.
    await phone.tap('宁波市')
    await phone.see('浙江省宁波市')
    await phone.tap('详细地址')
    await phone.tap('使用此地址')
    await phone.tap('提交')
    await phone.see('常用工具')

    await page.waitForTimeout(REVIEW_MS)
    // The same entry that opened the form before the review now leads to its result, so the wait
    // has to come first.
    await phone.tap('我要入驻')
    await phone.see('审核通过')
    await page.goBack()
    await phone.tap('切换角色')
    await phone.see('商家端')
  },
  { as: 'new' },
)
