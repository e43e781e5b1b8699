import { expect, test, vi } from 'vitest'
import { openPage } from '~test/page'

test('loads documents page by page, can retry a failed page, and opens a file in the viewer', async () => {
  const openDocument = vi.fn(async () => {})
  window.orvaneShell = { openDocument }
  const screen = await openPage('/pagesA/mine/dataDisclosure', {
    before: ({ reply }) => reply('/activity/file/list/2/16', { code: 500, msg: '服务器繁忙' }, { once: true }),
  })
  await screen.see('平台经营者信息公示')
  await screen.scrollToEnd()
  await screen.tap('加载失败，点击重试')
  await screen.see('规则修改公示记录')
  expect(screen.queryAll('.line')).toHaveLength(1 + 18)

  await screen.tap('下载', { near: '平台经营者信息公示' })
  await vi.waitFor(() => expect(openDocument).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^data:/), '平台经营者信息公示.txt'))
  screen.reply('/documents/*', () => new Response('', { status: 404 }))
  await screen.tap('下载', { near: '商家入驻标准' })
  expect(screen.toasts().at(-1)).toBe('下载失败，请稍后重试')
  delete window.orvaneShell
})

test('a licence whose picture failed to load can be retried', async () => {
  const screen = await openPage('/pagesA/mine/qualifications/detail?name=营业执照&url=/static/logo.png')
  const picture = () => screen.query<HTMLImageElement>('img[alt=营业执照]')
  picture()!.dispatchEvent(new Event('error'))
  await screen.tap('加载失败，点击重试')
  expect(picture()?.src).toContain('/static/logo.png')
})
