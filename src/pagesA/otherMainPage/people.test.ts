import { expect, test } from 'vitest'
import { openPage } from '~test/page'

const HOME = '/pagesA/otherMainPage/index'

test('blocking somebody ends following them and hides their works, and unblocking shows the works again', async () => {
  const screen = await openPage(`${HOME}?userId=1`)
  expect(screen.queryAll('.tile').length).toBeGreaterThan(0)
  await screen.tap('加入黑名单')
  await screen.see('将自动解除关注关系')
  await screen.tap('确认')
  expect(screen.toasts()).toEqual(['加入黑名单成功'])
  expect(screen.sent.last('/live/block')?.body).toEqual({ type: 4, blockId: '1' })
  expect(screen.queryAll('.tile')).toHaveLength(0)
  await screen.tap('移除黑名单')
  expect(screen.text()).toContain('关注')
  expect(screen.text()).not.toContain('已关注')
  expect(screen.queryAll('.tile').length).toBeGreaterThan(0)

  screen.reply('/live/video/follow', { code: 900, msg: '请稍后' }, { once: true })
  const follow = () =>
    screen.queryAll('header button').find(({ textContent }) => textContent?.trim().endsWith('关注') && !/\d/.test(textContent))!
  await screen.tap(follow())
  expect(follow().textContent?.trim()).toBe('关注')
  await screen.tap(follow())
  expect(follow().textContent?.trim()).toBe('已关注')
})

test("goods open with the id of the window's owner, and the pictures of a moment open together", async () => {
  const screen = await openPage(`${HOME}?userId=8&prodId=7`, {
    before: ({ reply }) => {
      reply('/product/showcase/list/*', {
        code: 200,
        data: { data: [{ id: 7, prodName: '苹果', pic: '', price: 3, soldNum: 2 }], total: 1 },
      })
      reply('/user/getMoments', {
        code: 200,
        total: 1,
        rows: [
          {
            id: 1,
            userId: 8,
            text: '两张',
            pic: '["/a.png","/b.png"]',
            isPraise: 0,
            praiseNumber: 4,
            evaluateNumber: 0,
            createTime: '2026-05-01 08:00:00',
          },
        ],
      })
      reply('/user/praise', { code: 200, msg: '取消点赞' }, { once: true })
    },
  })
  expect(screen.sent.last('/product/showcase/list/1/10')?.body).toEqual({ prodId: '7', userId: '8', price: '', soldNum: '' })
  await screen.tap('苹果')
  expect(screen.route()).toEqual({ path: '/pages/commodity/index', query: { ids: '7', showcaseId: '8' } })
  await screen.back()
  await screen.tap('动态')
  await screen.tap('点赞', { near: '两张' })
  expect(screen.query('[aria-pressed].like')?.textContent).toBe('3')
  await screen.tap('图片2')
  expect(document.querySelectorAll('img[src="/a.png"]').length).toBeGreaterThan(1)
})

test('following changes the count, and only the last of two quick taps counts', async () => {
  const screen = await openPage('/pagesA/otherMainPage/listFans_listFollow?userId=1&nickName=林夏&followNum=12&fansNum=11&curTabId=1')
  const button = (name: string) =>
    screen
      .queryAll('.person')
      .find(({ textContent }) => textContent?.includes(name))!
      .querySelector('button:last-of-type') as HTMLElement
  button('江澄').click()
  button('沈听雨').click()
  await screen.see('关注 13')
  expect(screen.sent.to('/live/video/follow').map(({ body }) => body.followId)).toHaveLength(1)
  expect([button('江澄').textContent?.trim(), button('沈听雨').textContent?.trim()]).toEqual(['关注', '已关注'])
  // There is no button to follow oneself.
  expect(button('陈默').textContent).toContain('陈默')
})

test('somebody who was unblocked stays in the list and can be blocked again', async () => {
  const screen = await openPage('/pagesA/otherMainPage/listBlock')
  await screen.tap('移除')
  await screen.tap('拉黑')
  expect(screen.toasts()).toEqual(['移除黑名单成功', '添加黑名单成功'])
  expect(screen.sent.last('/live/block/cancel')?.body).toEqual({ id: 13 })
})

test('treats missing values for "followed" and "blocked" as no', async () => {
  const screen = await openPage('/pagesA/otherMainPage/index?userId=1', {
    before: ({ reply }) =>
      reply('/user/getInfo/1', async (_, ask) => {
        const { data, ...rest } = await (await ask()).json()
        return { ...rest, data: { ...data, isFollow: null, blocked: null } }
      }),
  })
  expect(screen.text()).not.toContain('暂无内容')
  await screen.tap('关注')
  expect(screen.sent.to('/live/video/isFollow')).toEqual([])
  expect(screen.sent.to('/live/video/follow')).toHaveLength(1)
})
