/*
 * Follows one car from the dealer's form to a finished visit. The form has four steps, and next()
 * moves from one to the following, so the fields must be filled in the order in which the steps
 * show them. After the review a second phone finds the car and books a visit, which the dealer
 * accepts and later sees as completed. The name of the model ties the parts together: it is chosen
 * in the form, searched for by the buyer and used to find the booking.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { createLongVideo } from './longVideo'
import { openPhone, scenario } from './scenario'
import { pickFromAlbum, top } from './steps'

scenario(
  'sells a car and receives a visitor',
  async (dealer) => {
    const { page } = dealer
    // Opens a row of the form and picks from the dialog that it brings up. The match is exact,
    // because a choice such as "0" would otherwise also match longer texts that contain it.
    const choose = async (row: string, choice: string) => {
      await dealer.tap(row)
      await page.getByRole('dialog').getByText(choice, { exact: true }).last().tap()
    }
    // Waits until the new step is the current one, so that the fields that follow are not looked
    // for in the old step.
    const next = async (heading: string) => {
      await top(page).getByRole('button', { name: '下一步' }).tap()
      await top(page).locator('[aria-current=step]', { hasText: heading }).waitFor()
    }
    const pickDate = (label: string, date: string) => top(page).getByLabel(label).fill(date)

    await dealer.open('/pagesA/usedCar/store/index')
    await dealer.tap('商品管理')
    await dealer.tap('添加商品')
    await dealer.type('请输入VIN码', 'LOVE2E')
    await dealer.type('请输入车牌号', '浙A2E2E2')
    await dealer.tap('请选择品牌/车系')
    await top(page).getByRole('button', { name: '望舒' }).last().tap()
    await dealer.tap('望舒M3')
    await choose('请选择车型', '望舒M3 长续航四驱版')
    await dealer.type('请输入年款 如2022款', '2024款')
    await dealer.type('请输入车辆颜色', '晨雾紫')
    await dealer.type('请输入车辆座位数', '5')
    await choose('请选择变速箱类型', '自动挡')
    await choose('请选择燃料类型', '电动')
    await choose('请输入车身结构', 'SUV')
    await next('车辆信息')

    await pickDate('首次上牌', '2024-05-06')
    await pickFromAlbum(dealer, top(page).getByText('请上传当前里程图'))
    await dealer.tap('请选择车辆上牌地')
    await dealer.tap('江苏省')
    await dealer.tap('苏州市')
    await dealer.type('请输入当前里程', '1.5')
    await choose('请输入过户次数', '0')
    await pickDate('交强险到期', '2030-01-02')
    await dealer.tap('请选择事故类型')
    await page.getByRole('checkbox', { name: '无' }).tap()
    await dealer.tap('确认选择')
    await next('照片视频')

    await choose('请选择维保习惯', '4S店')
    await pickFromAlbum(dealer, top(page).getByLabel('添加文件').nth(2))
    // Larger than the platform accepts: the phone compresses it, and uses the first frame as its cover.
    const video = await createLongVideo(readFileSync('public/static/demo/cars/car-1.mp4'), 61, 11e6)
    await top(page).getByText('上传视频', { exact: true }).tap()
    // Listening starts before the tap, or the event could be missed. The promise is not awaited
    // here, since the picker opens only after the tap below.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('dialog').getByText('相册', { exact: true }).tap()
    // The video exists only in memory, so it is passed as a buffer with a name and a type.
    await (await chooser).setFiles({ name: 'walk.mp4', mimeType: 'video/mp4', buffer: video }, { timeout: 60_000 })
    await top(page).getByLabel('播放视频').waitFor({ timeout: 60_000 })
    // The prompt for a cover goes away once the video has supplied one.
    await top(page).getByText('上传视频封面').waitFor({ state: 'detached' })
    await next('价格设置')

    await dealer.type('请输入车辆售卖价格', '9.99')
    await choose('请设置议价', '可小范围议价')
    // Also set up before the tap that causes it. The end of the address is compared, so a request
    // to a longer path such as /api/car/5 does not count.
    const sending = page.waitForRequest((request) => request.method() === 'POST' && request.url().endsWith('/api/car'))
    await dealer.tap('提交')
    const { carVideo } = (await sending).postDataJSON()
    // Downloads the video from the address that the form sent, to measure what was really
    // uploaded.
    const bytes = await page.evaluate(async (url) => (await (await fetch(url)).blob()).size, carVideo)
    // The lower bound rules out an empty or broken result. The upper one is 10,485,760 bytes.
    assert.ok(bytes > 10_000 && bytes < 10 * 1024 * 1024, `${bytes} bytes`)
    await top(page).getByText('审核中', { exact: true }).first().waitFor()
    // The buyer searches for the car next, so its review has to be over by then.
    await page.waitForTimeout(6500)

    const { phone: buyer, ...visit } = await openPhone(page.context().browser()!, new URL(page.url()).origin, { as: 'buyer' })
    try {
      await buyer.open('/pagesA/usedCar/searchResult?keyword=望舒M3')
      await buyer.tap('望舒M3 长续航四驱版')
      await buyer.see('9.99万')
      await buyer.tap('预约看车')
      await buyer.tap('请选择看车时间')
      await buyer.page.getByRole('radiogroup', { name: '日期' }).getByRole('radio').nth(1).tap()
      await buyer.tap('10:00-11:00')
      await buyer.tap('确定')
      await buyer.page.getByRole('dialog').getByRole('button', { name: '预约看车' }).tap()
      await buyer.see('预约成功')

      await dealer.open('/pagesA/usedCar/store/index')
      await page.getByRole('tab', { name: '新订单' }).tap()
      // Evaluated anew at each use: it must vanish from the new orders once accepted, and finds
      // the car again under "已完成".
      const booking = top(page).locator('article', { hasText: '望舒M3 长续航四驱版' })
      await booking.getByRole('button', { name: '接单', exact: true }).tap()
      await dealer.tap('确定')
      await page.getByRole('dialog').getByRole('button', { name: '唐蕾' }).tap()
      await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
      await dealer.see('接单成功!')
      await booking.waitFor({ state: 'detached' })

      // Waits until the visit is over.
      await page.waitForTimeout(41_000)
      await page.reload()
      await page.getByRole('tab', { name: '已完成' }).tap()
      await booking.locator('button').last().tap()
      await dealer.see('订单已完成')
      // The person chosen when the booking was accepted.
      await dealer.see('唐蕾')
    } finally {
      await visit.close()
    }
  },
  { as: 'seller' },
)
