import { expect, test } from 'vitest'
import { openPage } from '~test/page'

test('opens a report at its full URL, and the list then counts the query as used', async () => {
  const screen = await openPage('/pagesA/company/index')
  await screen.tap('立即查询')
  await screen.type('请输入企业名称', '演示 & 样本公司')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请输入统一社会信用代码'])
  await screen.type('请输入统一社会信用代码', '1')
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toContain('应为18位')
  await screen.type('统一社会信用代码：', '91330106MA2B0XYZ1K')
  await screen.tap('提交')
  const address = screen.query<HTMLIFrameElement>('iframe')!.src
  expect(await (await fetch(address)).text()).toContain('演示 &#38; 样本公司')
  await screen.back()
  await screen.back()
  await screen.see('剩余查询次数：2')
})

test.each([
  ['https://report.test/a?b=1&c=2', 'https://report.test/a?b=1&c=2'],
  ['javascript:alert(1)', undefined],
  ['data:text/html,<b>x', undefined],
  ['', undefined],
])('the web page view only opens web addresses: "%s"', async (url, shown) => {
  const screen = await openPage(`/pagesA/web_view/h5?type=4&url=${encodeURIComponent(url)}`)
  expect(screen.query<HTMLIFrameElement>('iframe')?.src).toBe(shown)
  expect(screen.text()).toContain(shown ? '在浏览器中打开' : '链接无法打开')
})
