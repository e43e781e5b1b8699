import { expect, test } from 'vitest'
import { openPage, type OpenOptions, type Screen } from '~test/page'

const code = (sort: string, id: number | string) => JSON.stringify({ sort, id })
async function scan(text: string, options?: OpenOptions): Promise<Screen> {
  const screen = await openPage('/pages/scanQrcode/index', options)
  await screen.tap('输入内容')
  await screen.type('码的内容', text)
  await screen.tap('确定')
  return screen
}

test.each<[string, string, object, OpenOptions?]>([
  [code('product', 5), '/pages/commodity/index', { ids: '5' }],
  [code('product', '5&isAgent=true'), '/pages/commodity/index', { ids: '5&isAgent=true' }],
  [code('agent', 5), '/pages/commodity/index', { ids: '5', isAgent: 'true', type: 'agent' }, { as: 'seller' }],
  [code('agent', 5), '/pagesA/agent/agentIntroduce', {}, { as: 'new' }],
  [code('video', 7), '/pagesA/live/shortVideoDetailPage/index', { ids: '7' }],
  [JSON.stringify(code('live', 18)), '/pagesA/live/liveDetailPage/index', { ids: '18' }],
  [code('user', 5), '/pagesA/otherMainPage/index', { userId: '5' }],
])('%s opens %s in place of the scanner', async (text, path, query, options) => {
  const screen = await scan(text, options)
  expect(screen.route()).toEqual({ path, query })
  expect(document.querySelectorAll('.page-layer')).toHaveLength(1)
})

test('reports an unknown code and reads the next one', async () => {
  const screen = await scan('6901234567892')
  expect(screen.toasts()).toEqual(['无法识别此二维码'])
  await screen.tap('输入内容')
  await screen.type('码的内容', code('user', 5))
  await screen.tap('确定')
  expect(screen.route().path).toBe('/pagesA/otherMainPage/index')
})
