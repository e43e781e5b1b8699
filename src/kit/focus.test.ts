import { expect, onTestFinished, test } from 'vitest'
import { confirmDialog, toast } from '@/kit/feedback'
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

test('while a dialog is open, it is read alone, but for the toasts', async () => {
  const screen = await openPage('/pagesA/mine/receivAddress')
  const isRead = (element: Element | null | undefined) => !!element && !element.closest('[aria-hidden=true]')
  const remove = screen.button('删除')
  await screen.tap('删除')
  toast('请稍候')
  expect([remove, screen.button('取消'), screen.query('.kit-toast')].map(isRead)).toEqual([false, true, true])
  // With it VoiceOver would tell no toast.
  expect(screen.query('[aria-modal]')).toBeNull()
  await screen.tap('取消')
  expect(isRead(remove)).toBe(true)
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

/** Pages slide away for a moment, as on a phone. The returned function ends that. */
function slidePages() {
  const slides: { onfinish?: () => void }[] = []
  const animate = () => slides[slides.push({}) - 1]
  Object.defineProperty(Element.prototype, 'animate', { value: animate, configurable: true })
  onTestFinished(() => void Object.defineProperty(Element.prototype, 'animate', { value: undefined, configurable: true }))
  return () => slides.splice(0).forEach(({ onfinish }) => onfinish?.())
}

test('it goes along to the page that takes the place of another, and back to the one below', async () => {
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
  expect(inUse().closest('[role=dialog]')!.textContent).toContain('正在支付')
  await screen.tap('确定')
  await dialog
  const account = document.querySelector('[data-route="pagesA/mine/accountSet"] > .page-scroller')
  expect(inUse()).toBe(account)

  nav.redirect('/pagesA/mine/editorAddress')
  await screen.settle()
  expect(inUse().closest<HTMLElement>('.page-layer')!.dataset.route).toBe('pagesA/mine/editorAddress')
  endSlide()
  nav.back()
  await screen.settle()
  expect(inUse()).toBe(add)
})
