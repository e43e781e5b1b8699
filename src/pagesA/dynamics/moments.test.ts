import { expect, test } from 'vitest'
import { openPage } from '~test/page'

test('the feed is one page; pulled down, it asks for ten', async () => {
  const screen = await openPage('/pagesA/dynamics/index')
  await screen.scrollToEnd()
  expect(screen.sent.to('/user/moment/all').map(({ body }) => body)).toEqual([{ pageNum: 1, pageSize: 12 }])
  expect(screen.text()).toContain('没有更多动态了')
  expect(screen.text()).toContain('已关注')
  await screen.tap('关注')
  await screen.see('谢谢@陈默')
  expect(screen.text()).not.toContain('已关注')
  await screen.tap('评论', { near: '谢谢@陈默' })
  expect(screen.route()).toEqual({ path: '/pagesA/dynamics/detail', query: { ids: '17' } })
})

test('a comment stays when the comments of before it arrive late', async () => {
  const screen = await openPage('/pagesA/dynamics/detail?ids=12')
  const write = async (text: string) => {
    await screen.tap(screen.queryAll('button').find(({ textContent }) => textContent?.trim() === '评论')!)
    await screen.type('评论', text)
    await screen.tap('发送')
  }
  const arrive = screen.hold('/user/getEvaluate', { code: 200, rows: [], total: 0 })
  await write('带我一个')
  await write('我也要去')
  await arrive()
  expect(screen.text()).toContain('我也要去')
})

test('comments are written, answered, liked and taken back; a notice’s comment is named each time', async () => {
  const screen = await openPage('/pagesA/dynamics/detail?ids=12&commentId=3')
  await screen.tap(screen.queryAll('button').find(({ textContent }) => textContent?.trim() === '评论')!)
  await screen.type('评论', '带我一个')
  await screen.tap('发送')
  expect(screen.sent.last('/user/evaluate')?.body).toEqual({ momentsId: 12, info: '带我一个' })
  await screen.see('带我一个')

  await screen.tap('谢谢喜欢～')
  await screen.type('评论', '客气')
  await screen.tap('发送')
  expect(screen.sent.last('/user/evaluate')?.body.parentId).toBeGreaterThan(0)
  await screen.see(/回复唐果果：\s*客气/)

  await screen.tap('点赞评论', { near: '带我一个' })
  await screen.tap('删除', { near: '带我一个' })
  await screen.gone('带我一个')
  expect(screen.toasts()).toEqual(['评论成功', '评论成功', '点赞成功', '删除成功'])
  expect(new Set(screen.sent.to('/user/getEvaluate').map(({ body }) => body.commentId))).toEqual(new Set(['3']))
})

test('the reply to one comment leaves alone what is written to another meanwhile', async () => {
  const screen = await openPage('/pagesA/dynamics/detail?ids=12')
  await screen.tap(screen.queryAll('button').find(({ textContent }) => textContent?.trim() === '评论')!)
  await screen.type('评论', '带我一个')
  const arrive = screen.hold('/user/evaluate')
  await screen.tap('发送')
  await screen.back()
  await screen.tap('谢谢喜欢～')
  await screen.type('评论', '客气')
  await arrive()
  await screen.see('带我一个')
  await screen.tap('发送')
  await screen.see(/回复唐果果：\s*客气/)
  expect(screen.query('textarea')).toBeNull()
})

test('comments that did not come are no missing comments: one tap brings them', async () => {
  const screen = await openPage('/pagesA/dynamics/detail?ids=1', { before: ({ fail }) => fail('/user/getEvaluate', { once: true }) })
  expect(screen.text()).not.toContain('拍得真美')
  await screen.tap('评论加载失败，点击重试')
  await screen.see('拍得真美')
  expect([screen.text().includes('重试'), screen.sent.to('/user/getEvaluate').length]).toEqual([false, 2])
})
