/*
 * Checks which events SearchBox sends as a live field and as a mere link, with spies as listeners.
 * The first test is one sequence: the pictures are tapped first, as they are gone once the field
 * is tapped.
 */
import { expect, test, vi } from 'vitest'
import { mount } from '../testMount'
import SearchBox from './SearchBox.vue'

test('a live box tells what is typed, and has its pictures while it rests', async () => {
  const events = { onFocus: vi.fn(), onInput: vi.fn(), onSearch: vi.fn(), onRightIconClick: vi.fn(), onClick: vi.fn() }
  const box = mount(SearchBox, { rightIconList: ['/scan.png', '/camera.png'], ...events })
  await box.tap('图标2')
  // Pictures are counted from 0, so the second gives 1.
  expect(events.onRightIconClick).toHaveBeenCalledWith(1)
  expect(events.onClick).not.toHaveBeenCalled()

  await box.tap('input')
  expect(events.onFocus).toHaveBeenCalledTimes(1)
  expect(box.element.querySelector('.icon')).toBeNull()
  const field = box.find('input') as HTMLInputElement
  field.value = 'A&B'
  // Setting `value` in a script fires no event by itself.
  field.dispatchEvent(new Event('input'))
  await box.tap('搜索')
  expect(events.onInput.mock.calls).toEqual([['A&B']])
  expect(events.onSearch.mock.calls).toEqual([['A&B']])

  // A value from the parent fills the field without a second `onInput`.
  await box.set({ value: '茶' })
  expect(field.value).toBe('茶')
  expect(events.onInput).toHaveBeenCalledTimes(1)
})

test('a box that leads to a search page takes no text: the page hears the tap', async () => {
  const events = { onFocus: vi.fn(), onClick: vi.fn() }
  const box = mount(SearchBox, { isToSearchPage: true, ...events })
  expect(box.element.querySelector('input')).toBeNull()
  await box.tap('.search')
  expect(events.onClick).toHaveBeenCalledTimes(1)
  expect(events.onFocus).not.toHaveBeenCalled()
})
