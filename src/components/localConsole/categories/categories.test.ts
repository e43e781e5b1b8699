import { expect, test } from 'vitest'
import { shopCategories } from '~platform/domains/takeout/records/goods'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const LIST = '/wmstore/takeout/shopProdCategory/list'
const rows = (screen: Screen) => screen.queryAll('main .row .row').map(({ textContent }) => textContent!.replace(/\s/g, ''))

test('applies for a new category, and keeps the entries when the server refuses', async () => {
  const screen = await openPage('/pagesA/takeoutSeller/classifyManage', { as: 'seller' })
  await screen.tap('新增分类')
  for (const [sort, name, message] of [
    ['', '夜宵', '排序请输入正整数'],
    ['1.5', '', '排序请输入正整数'],
    ['-1', '夜宵', '排序请输入正整数'],
    ['007', '', '请输入完整再提交审核'],
  ] as const) {
    await screen.type('排序', sort)
    await screen.type('分类名称', name)
    await screen.tap('提交审核')
    expect(screen.toasts().at(-1)).toBe(message)
  }
  await screen.type('分类名称', '炒饭')
  await screen.tap('提交审核')
  expect(screen.toasts().at(-1)).toBe('分类名称已存在')
  await screen.type('分类名称', '夜宵&小吃')
  await screen.tap('提交审核')
  expect(screen.toasts().at(-1)).toBe('申请新增分类成功')
  expect(screen.sent.last('/wmstore/takeout/shopProdCategory/add')!.body).toEqual({ sort: 7, shopCategoryName: '夜宵&小吃' })
  expect(rows(screen)).toEqual(['7（旧）夜宵&小吃（新）'])
  expect(screen.query('footer')).toBeNull()
})

test('renames a category and deletes it, but not one that still has goods', async () => {
  const platform = createPlatform()
  platform.db(shopCategories).add({ shopId: 1, name: '空分类', sort: 0, status: 4 })
  const screen = await openPage('/pagesA/takeoutSeller/classifyManage', { as: 'seller', platform })
  await screen.tap('修改空分类')
  await screen.type('分类名称', '甜品')
  await screen.tap('提交审核')
  expect(screen.toasts()).toEqual(['申请修改分类成功'])
  expect(screen.sent.last('/wmstore/takeout/shopProdCategory/update')!.body).toMatchObject({
    storeId: 1, parentId: 0, sort: 0, newShopCategoryName: '甜品', oldShopCategoryName: '空分类', status: 1,
  }) // prettier-ignore
  platform.schedule.advance(6000)

  await screen.tap('审核失败')
  await screen.tap('管理')
  expect(rows(screen)[0]).toBe('0甜品')
  await screen.tap('删除炒饭')
  expect(screen.toasts().at(-1)).toBe('分类下还有商品，不能删除')
  const asked = screen.sent.to(LIST).length
  await screen.tap('删除甜品')
  expect(screen.toasts().at(-1)).toBe('申请删除分类成功')
  expect(rows(screen)).toHaveLength(4)
  expect(screen.sent.to(LIST)).toHaveLength(asked)
  // A quick second tap would hit the next row, so it is ignored.
  const { length } = screen.sent
  await screen.tap(screen.query('[aria-label^=删除]')!)
  expect(screen.sent).toHaveLength(length)
})

test('shows why a change was refused', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/classifyManage', { as: 'seller' })
  await screen.tap('审核失败')
  await screen.tap('拒绝往来')
  await screen.see('1分类名称不规范')
  expect(screen.query('.is-top h1')!.textContent).toBe('9拒绝往来')
})
