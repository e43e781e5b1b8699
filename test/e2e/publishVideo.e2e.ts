import assert from 'node:assert/strict'
import { byText } from './browser'
import { openPhone, scenario } from './scenario'
import { pickFile } from './steps'

scenario(
  'publishes a video, and another user sees it',
  async (author) => {
    const { page } = author
    await author.open('/pages/live/index')
    await page.getByRole('button', { name: '发布', exact: true }).tap()
    await pickFile(author, byText(page, '点击上传视频'), 'demo/videos/live/tea.mp4')
    await author.see('视频发布')
    await pickFile(author, byText(page, '选封面'), 'demo/videos/live/tea.png')
    await page.getByAltText('视频封面').waitFor()
    await author.type('填写标题会有更多赞哦～', '山里的第一壶茶')
    await author.type('添加正文', '水开了再放茶叶。')

    await author.tap('视频分类')
    await page.getByRole('dialog').getByRole('radio', { name: '旅行' }).tap()
    await author.tap('添加商品链接')
    await page.getByRole('button', { name: '推荐商品' }).first().tap()
    await page.goBack()
    await page.getByRole('button', { name: '移除商品' }).waitFor()
    await author.tap('所在位置')
    await author.tap('使用此地址')
    await author.see('视频发布')
    assert.equal(await byText(page, '所在位置').count(), 0)

    const sending = page.waitForRequest((request) => request.method() === 'POST' && request.url().endsWith('/live/video'))
    const arrival = page.waitForResponse((reply) => reply.url().includes('/live/video/file/upload/'))
    await author.tap('发布')
    await author.see('发布成功,请耐心等待审核')
    const { videoClassId, prodId, address, lat } = (await sending).postDataJSON()
    assert.equal(videoClassId, 2)
    assert.ok(prodId && address && lat)
    assert.equal((await (await arrival).json()).code, 200)
    await page.waitForTimeout(7000)

    const viewer = await openPhone(page.context().browser()!, new URL(page.url()).origin, { as: 'buyer' })
    try {
      await viewer.phone.open('/pages/live/index')
      await viewer.phone.see('山里的第一壶茶')
      const player = viewer.phone.page.locator('.is-top [data-video]:not([inert]) video')
      await viewer.phone.page.waitForFunction((video) => (video as HTMLVideoElement).readyState >= 2, await player.elementHandle())
    } finally {
      await viewer.close()
    }
  },
  { as: 'seller' },
)

scenario('uploads a video again after closing the app too early', async (author) => {
  const { page } = author
  const isUpload = (url: URL) => url.pathname.includes('/live/video/file/upload/')
  await author.open('/pagesA/live/publish/publish')
  await pickFile(author, byText(page, '点击上传视频'), 'demo/videos/live/tea.mp4')
  await pickFile(author, byText(page, '选封面'), 'demo/videos/live/tea.png')
  await author.type('填写标题会有更多赞哦～', '晚来的茶')
  await page.route(isUpload, () => {})
  await byText(page, '发布').tap()
  await author.see('发布成功,请耐心等待审核')
  await page.goto('/pagesA/mine/myInformation')
  await page.unroute(isUpload)

  await author.see('上传中...')
  await page.getByRole('button', { name: '晚来的茶' }).tap()
  await author.see('视频还没有上传完')
  await Promise.all([author.see('视频已上传，请耐心等待审核'), pickFile(author, byText(page, '选择视频'), 'demo/videos/live/tea.mp4')])
  await byText(page, '上传中...').waitFor({ state: 'detached' })
})
