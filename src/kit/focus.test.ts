import { expect, onTestFinished, test } from 'vitest'
import { nav } from '@/kit/nav'
import { openPage } from '~test/page'
import { guideFocus } from './focus'

const inUse = () => document.activeElement as HTMLElement
const press = (key: string) => inUse().dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))

test('a dialog holds the focus until Escape closes it; what was in use gets it back, also from another page', async () => {
  onTestFinished(guideFocus())
  const screen = await openPage('/pagesA/mine/receivAddress')
  expect(inUse().getAttribute('aria-label')).toBe('收货地址')

  const remove = screen.button('删除')!
  remove.focus()
  await screen.tap(remove)
  expect(inUse().closest('[role=dialog]')!.textContent).toContain('确认删除')
  press('Escape')
  await screen.settle()
  await screen.gone('确认删除')
  expect(inUse()).toBe(remove)

  // Safari gives a tapped button no focus.
  inUse().blur()
  await screen.tap(screen.button('修改')!)
  expect(inUse().closest('.page-layer')).toBe(screen.query('.is-top'))
  await screen.back()
  expect(inUse()).toBe(screen.button('修改'))
})

test('a text field does not get it back: the keyboard would come up', async () => {
  const screen = await openPage('/pagesA/mine/editorAddress')
  const field = screen.query('input')!
  field.focus()
  nav.push('/pagesA/mine/receivAddress')
  await screen.settle()
  await screen.back()
  expect(inUse()).toBe(field.closest('.page-scroller'))
})
