import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { mount } from '../../../test/mountComponent'
import ListSearchHeader from './ListSearchHeader.vue'
import SearchBox from './SearchBox.vue'

test('the search box emits what is typed, and shows its icons while it has no focus', async () => {
  const events = { onFocus: vi.fn(), onInput: vi.fn(), onSearch: vi.fn(), onRightIconClick: vi.fn(), onClick: vi.fn() }
  const box = mount(SearchBox, { rightIconList: ['/scan.png', '/camera.png'], rightIconNames: ['扫一扫', '拍照'], ...events })
  await box.tap('拍照')
  expect(events.onRightIconClick).toHaveBeenCalledWith(1)
  expect(events.onClick).not.toHaveBeenCalled()

  await box.tap('input')
  expect(events.onFocus).toHaveBeenCalledTimes(1)
  expect(box.element.querySelector('.icon')).toBeNull()
  const field = box.find('input') as HTMLInputElement
  field.value = 'A&B'
  field.dispatchEvent(new Event('input'))
  await box.tap('搜索')
  expect(events.onInput.mock.calls).toEqual([['A&B']])
  expect(events.onSearch.mock.calls).toEqual([['A&B']])

  await box.set({ value: '茶' })
  expect(field.value).toBe('茶')
  expect(events.onInput).toHaveBeenCalledTimes(1)
})

test('a box that opens a search page takes no text, and leaves taps to the page', async () => {
  const events = { onFocus: vi.fn(), onClick: vi.fn() }
  const box = mount(SearchBox, { isToSearchPage: true, ...events })
  expect(box.element.querySelector('input')).toBeNull()
  await box.tap('.search')
  expect(events.onClick).toHaveBeenCalledTimes(1)
  // The placeholder is a button, for keyboards and screen readers.
  await box.tap('关键字搜索')
  expect(events.onClick).toHaveBeenCalledTimes(2)
  expect(events.onFocus).not.toHaveBeenCalled()
})

test('the header opens an empty search from a list, and one with the same keywords from results', async () => {
  const push = vi.spyOn(nav, 'push').mockReturnValue(true)
  const now = vi.spyOn(Date, 'now')
  const header = mount(ListSearchHeader, { target: 'shopProduct', query: { shopId: '7' }, placeholder: '店内商品' })
  await header.tap('店内商品')
  expect(push.mock.lastCall).toEqual(['/pages/searchPage/index', { target: 'shopProduct', shopId: '7' }])

  const results = mount(ListSearchHeader, { target: 'product', keywords: 'A&B' })
  await results.tap('A&B')
  expect(push).toHaveBeenCalledTimes(1)
  now.mockReturnValue(Date.now() + 500)
  await results.tap('A&B')
  expect(push.mock.lastCall).toEqual(['/pages/searchPage/sonIndex', { target: 'product', searchValue: 'A&B' }])
  vi.restoreAllMocks()
})
