import { describe, expect, test, vi } from 'vitest'
import { lifeReviews } from '~platform/domains/life/records/reviews'
import { demoUser } from '~platform/domains/people/records'
import { takeoutReviews } from '~platform/domains/takeout/records/reviews'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'

const areas = [
  { area: 'takeout', api: '/takeout', reviews: takeoutReviews },
  { area: 'lifeServices', api: '/city', reviews: lifeReviews },
] as const
const warning = { code: 900, msg: '请稍后再试' }

describe.each(areas)('personal pages of $area', ({ area, api, reviews }) => {
  const mine = `/pagesA/${area}/mine`
  const comments = `${api}/product/comm`

  async function openReviews(count: number) {
    const screen = await openPage(`${mine}/evaluate/index`, {
      before({ platform }) {
        const all = platform.db(reviews).list()
        for (const review of all) review.userId = 5
        for (const review of all.slice(0, count)) Object.assign(review, { userId: demoUser.buyer, isAnonymous: false, followUp: undefined })
      },
    })
    if (area === 'lifeServices') await screen.tap('已评价')
    return screen
  }
  async function uploadTwo(screen: Screen) {
    for (const name of ['1', '2']) {
      screen.reply('/file/upload', { code: 200, data: { url: `/${name}.png` } }, { once: true })
      await screen.tap(screen.query('.add')!)
      await screen.pick(makePicture(name))
    }
  }
  const cards = (screen: Screen) => screen.queryAll('article')
  const deleteButton = (screen: Screen) => screen.queryAll('article footer button:last-child')[0]!

  test('deletes only the chosen review; a warning keeps the dialog open, an error closes it', async () => {
    const screen = await openReviews(13)
    await screen.tap(deleteButton(screen))
    screen.reply(`DELETE ${comments}/*`, warning, { once: true })
    await screen.tap('删除评价')
    await screen.see('不如试试将它设为匿名吧')
    screen.reply(`DELETE ${comments}/*`, { code: 500, msg: '系统繁忙' }, { once: true })
    await screen.tap('删除评价')
    await screen.gone('真的要删掉这条评价？')
    await screen.tap(deleteButton(screen))
    await screen.tap('删除评价')
    expect(screen.toasts()).toEqual(['请稍后再试', '系统繁忙', '删除评价成功'])
    await screen.scrollToEnd()
    expect(cards(screen)).toHaveLength(12)
  })

  test('hides the name on a review, and shows that the next time', async () => {
    const screen = await openReviews(1)
    await screen.tap(deleteButton(screen))
    await screen.tap('匿名评价')
    await screen.gone('真的要删掉这条评价？')
    await screen.tap(deleteButton(screen))
    await screen.see('已设置匿名评价')
    expect(screen.text()).not.toContain('不如试试将它设为匿名吧')
    await screen.back()
    expect(screen.route().path).toBe(`${mine}/evaluate/index`)
  })

  test('keeps the text of a refused follow-up, and lists an accepted one at once', async () => {
    const screen = await openReviews(1)
    await screen.tap('追评')
    const { prodCommId } = screen.route().query
    await screen.tap('提交')
    await screen.type('来补充点使用后的真实体验吧，短短几句就行～', '依然喜欢')
    await screen.tap('匿名评价')
    screen.reply(`${comments}/append`, warning, { once: true })
    await screen.tap('提交')
    expect(screen.toasts()).toEqual(['请填写您的评价', '请稍后再试'])
    await screen.tap('提交')
    expect(screen.sent.last(`${comments}/append`)!.body).toEqual({ prodCommId, content: '依然喜欢', pics: '', isAnonymous: 1 })
    await vi.waitFor(() => expect(screen.route().path).toBe(`${mine}/evaluate/index`))
    await screen.see('依然喜欢')
    expect(screen.queryAll('article footer button')).toHaveLength(1)
  })

  test('reports what is missing in the feedback, and sends everything that was entered', async () => {
    const screen = await openPage(`${mine}/help/index`)
    await screen.tap('功能建议')
    await screen.tap('提交')
    await screen.tap('其他')
    await screen.tap('提交')
    await screen.type('请在此处输入手机号', '12345678901')
    await screen.tap('提交')
    await screen.type('联系电话', '16612345678')
    await screen.tap('提交')
    await screen.type('请填写...', '地图打不开')
    await uploadTwo(screen)
    await screen.tap('提交')
    expect(screen.toasts()).toEqual(['请选择举报类型', '请填写电话号码', '请输入正确的手机号', '请填写问题描述', '反馈成功，感谢您的支持'])
    expect(screen.sent.last(`${api}/consult/feedback/add`)!.body).toEqual({
      feedbackId: '1',
      feedbackTypeId: 6,
      phone: '16612345678',
      info: '地图打不开',
      pic: '/1.png,/2.png',
    })
    expect(screen.route().path).toBe(`${mine}/help/index`)
  })

  test('retries answers that failed to load, and confirms a rating once the server has accepted it', async () => {
    const screen = await openPage(`${mine}/help/answerQuestion?id=2`, {
      before: ({ reply }) => reply(`${api}/consult/question/list/2`, warning, { once: true }),
    })
    await screen.tap('点击重试')
    screen.reply(`${api}/consult/comm`, warning, { once: true })
    await screen.tap('未解决')
    await screen.tap('已解决')
    await screen.see('评价成功，感谢您的反馈。')
    expect(screen.sent.to(`${api}/consult/comm`).map(({ body }) => body)).toEqual([
      { questionId: '2', comm: 2 },
      { questionId: '2', comm: 1 },
    ])
  })

  test.each([
    ['?type=store', '店铺红包', 1],
    ['?type=platform', '平台红包', 0],
    ['', '', 0],
  ])('lists the red packets for the query "%s"', async (query, title, type) => {
    const screen = await openPage(`${mine}/coupon/index${query}`)
    expect(screen.sent.last(`${api}/coupon/user/list/1/10`)!.body).toEqual({ state: 0, type, used: 0 })
    expect(/(店铺|平台)红包/.exec(screen.text())?.[0] ?? '').toBe(title)
    await screen.see(/满\d+元可用/)
  })

  test('unfollowing a shop removes only that shop from the list', async () => {
    const screen = await openPage(`${mine}/collect/index`)
    expect(cards(screen)).toHaveLength(3)
    await screen.tap(screen.queryAll('[aria-label=更多]')[1]!)
    await screen.back()
    expect(screen.text()).not.toContain('取消收藏')
    await screen.tap(screen.queryAll('[aria-label=更多]')[1]!)
    screen.reply(`DELETE ${api}/business/favorite/del/9`, warning, { once: true })
    await screen.tap('取消收藏')
    await screen.tap('取消收藏')
    expect(screen.toasts()).toEqual(['请稍后再试', '已取消收藏'])
    expect(cards(screen)).toHaveLength(2)
  })

  test('the history shows that a shop was followed on its own page', async () => {
    const screen = await openPage(`${mine}/view/index`)
    const menu = () => screen.queryAll('[aria-label=更多]')[1]!
    await screen.tap(menu())
    await screen.see('收藏店铺')
    await screen.back()
    await screen.tap(cards(screen)[1]!.querySelector('button')!)
    await screen.tap('关注')
    await screen.back()
    await screen.tap(menu())
    await screen.see('取消收藏')
  })

  test('following a shop updates all its entries in the history, and keeps the menu open', async () => {
    const visit = (logId: number, id: number, timeString: string) => ({ logId, id, timeString, favor: false, businessName: `店铺${id}` })
    const full = [visit(1, 7, '今天'), visit(2, 8, '昨天'), ...Array.from({ length: 8 }, (_, at) => visit(at + 3, at + 20, '昨天'))]
    const screen = await openPage(`${mine}/view/index`, {
      before: ({ reply }) =>
        reply(`${api}/business/log/list`, ({ body }) => ({
          code: 200,
          data: body.pageNum === 1 ? full : [visit(11, 7, '昨天'), visit(12, 9, '今天')],
        })),
    })
    await screen.scrollToEnd()
    expect(screen.queryAll('h2').map(({ textContent }) => textContent)).toEqual(['今天', '昨天'])
    expect(cards(screen)[1]!.textContent).toContain('店铺9')
    const menus = screen.queryAll('[aria-label=更多]')
    await screen.tap(menus[0]!)
    await screen.tap('收藏店铺')
    await screen.see('取消收藏')
    await screen.tap(menus.at(-1)!)
    await screen.tap('取消收藏')
    await screen.see('收藏店铺')
    expect(screen.toasts()).toEqual(['已加入收藏', '已取消收藏'])
    expect(screen.sent.last(`${api}/business/favorite/add`)!.body).toEqual({ businessId: 7 })
  })
})
