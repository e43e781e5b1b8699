import { expect, onTestFinished, test } from 'vitest'
import { confirmDialog, toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { openPage } from '~test/page'
import { manageFocus } from './focus'

const focused = () => document.activeElement as HTMLElement
const press = (key: string) => focused().dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))

test('a dialog holds the focus until Escape closes it, and the focus then returns, as it does from another page', async () => {
  onTestFinished(manageFocus())
  const screen = await openPage('/pagesA/mine/receivAddress')
  expect(focused().getAttribute('aria-label')).toBe('收货地址')

  const remove = screen.button('删除')!
  remove.focus()
  await screen.tap(remove)
  expect(focused().closest('[role=dialog]')!.textContent).toContain('确认删除')
  press('Escape')
  await screen.settle()
  await screen.gone('确认删除')
  expect(focused()).toBe(remove)

  // Safari doesn't focus a tapped button.
  focused().blur()
  await screen.tap(screen.button('修改')!)
  expect(focused().closest('.page-layer')).toBe(screen.query('.is-top'))
  await screen.back()
  expect(focused()).toBe(screen.button('修改'))
})

test('screen readers read only the open dialog and the toasts', async () => {
  const screen = await openPage('/pagesA/mine/receivAddress')
  const isRead = (element: Element | null | undefined) => !!element && !element.closest('[aria-hidden=true]')
  const remove = screen.button('删除')
  await screen.tap('删除')
  toast('请稍候')
  expect([remove, screen.button('取消'), screen.query('.kit-toast')].map(isRead)).toEqual([false, true, true])
  // With `aria-modal`, VoiceOver would announce no toasts.
  expect(screen.query('[aria-modal]')).toBeNull()
  await screen.tap('取消')
  expect(isRead(remove)).toBe(true)
})

test('a text field does not get the focus back, because that would open the keyboard', async () => {
  const screen = await openPage('/pagesA/mine/editorAddress')
  const field = screen.query('input')!
  field.focus()
  nav.push('/pagesA/mine/receivAddress')
  await screen.settle()
  await screen.back()
  expect(focused()).toBe(field.closest('.page-scroller'))
})

/** Makes pages slide away for a moment, as on a phone, until the returned function is called. */
function slidePages() {
  const slides: { onfinish?: () => void }[] = []
  const animate = () => slides[slides.push({}) - 1]
  Object.defineProperty(Element.prototype, 'animate', { value: animate, configurable: true })
  onTestFinished(() => void Object.defineProperty(Element.prototype, 'animate', { value: undefined, configurable: true }))
  return () => slides.splice(0).forEach(({ onfinish }) => onfinish?.())
}

test('the focus moves to a page that replaces another, and returns to the page below', async () => {
  const screen = await openPage('/pagesA/mine/receivAddress')
  const add = screen.button('修改')!
  add.focus()
  nav.push('/pagesA/mine/editorAddress')
  await screen.settle()
  const endSlide = slidePages()

  const dialog = confirmDialog({ content: '正在支付' })
  nav.redirect('/pagesA/mine/accountSet')
  await screen.settle()
  expect(document.querySelectorAll('.page-layer.is-top')).toHaveLength(2)
  expect(focused().closest('[role=dialog]')!.textContent).toContain('正在支付')
  await screen.tap('确定')
  await dialog
  const account = document.querySelector('[data-route="pagesA/mine/accountSet"] > .page-scroller')
  expect(focused()).toBe(account)

  nav.redirect('/pagesA/mine/editorAddress')
  await screen.settle()
  expect(focused().closest<HTMLElement>('.page-layer')!.dataset.route).toBe('pagesA/mine/editorAddress')
  endSlide()
  nav.back()
  await screen.settle()
  expect(focused()).toBe(add)
})
