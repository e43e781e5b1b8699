import { expect, test } from 'vitest'
import { openPage } from '~test/page'

test('filters the followed shops, and marks one as special', async () => {
  const screen = await openPage('/pagesA/follow/index')
  await screen.see(/林夏的生活馆\s*7天前关注[^]*星野数码旗舰店\s*30天前关注/)
  expect(screen.sent.last('/business/favorite/list')!.body).toEqual({ type: '1', businessName: '', businessTypeId: '' })
  await screen.tap('筛选')
  await screen.tap('旗舰店')
  expect(screen.text()).not.toContain('林夏的生活馆')
  await screen.tap('旗舰店', { near: '专营店' })
  expect(screen.sent.last('/business/favorite/list')!.body.businessTypeId).toBe('')
  await screen.back()

  await screen.tap('更多', { near: '林夏的生活馆' })
  await screen.tap('特别关注', { near: '取消关注' })
  expect(screen.toasts()).toContain('特别关注成功')
  await screen.tap('特别关注', { near: '有上新' })
  await screen.see('林夏的生活馆')
  await screen.tap('更多', { near: '林夏的生活馆' })
  await screen.tap('取消特别关注')
  await screen.gone('林夏的生活馆')
  expect(screen.sent.last('/business/favorite/special/del/1')!.method).toBe('POST')
})

test('unfollows all selected shops, including those hidden by the current tab', async () => {
  const screen = await openPage('/pagesA/follow/index')
  await screen.tap('管理')
  await screen.tap('取消关注')
  expect(screen.toasts()).toEqual(['请选择店铺'])
  expect(screen.sent.to('DELETE /business/favorite/del/*')).toEqual([])
  expect(screen.text()).not.toContain('全选')

  await screen.tap('选择', { near: '林夏的生活馆' })
  await screen.tap('特别关注')
  await screen.see('已选1家店铺')
  expect(screen.query('article [role=checkbox]')!.getAttribute('aria-checked')).toBe('false')
  await screen.tap('选择', { near: '星野数码旗舰店' })
  await screen.tap('取消关注')
  expect(screen.sent.last('DELETE /business/favorite/del/*')!.path).toBe('/business/favorite/del/1,3')
  await screen.see(/暂无关注的店铺[^]*已选0家店铺/)
})

test('finds followed shops by name', async () => {
  const screen = await openPage('/pagesA/follow/searchList?keyword=星野')
  await screen.see('星野数码旗舰店')
  expect(screen.sent.last('/business/favorite/list')!.body).toEqual({ fType: '', businessName: '星野', businessTypeId: '' })
  expect(screen.text()).not.toContain('林夏的生活馆')
})
