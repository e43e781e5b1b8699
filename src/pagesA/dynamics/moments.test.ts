import { expect, test } from 'vitest'
import { openPage } from '~test/page'

test('loads the feed as a single page, and "关注" only shows followed users', async () => {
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

test('keeps a new comment when older replies with the comments arrive late', async () => {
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

test('writes, answers, likes and deletes comments, and always asks for the comment of the notice', async () => {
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

test('a comment that is still being sent leaves the next one in its field', async () => {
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

test('offers to load the comments again after a failure', async () => {
  const screen = await openPage('/pagesA/dynamics/detail?ids=1', { before: ({ fail }) => fail('/user/getEvaluate', { once: true }) })
  expect(screen.text()).not.toContain('拍得真美')
  await screen.tap('评论加载失败，点击重试')
  await screen.see('拍得真美')
  expect([screen.text().includes('重试'), screen.sent.to('/user/getEvaluate').length]).toEqual([false, 2])
})
