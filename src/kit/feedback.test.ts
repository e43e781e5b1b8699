import { afterEach, expect, test, vi } from 'vitest'
import {
  actionSheet,
  clearFeedback,
  closeTopOverlay,
  confirmDialog,
  confirmModal,
  hideLoading,
  maskWhile,
  showLoading,
  announce,
  toast,
} from './feedback'

const tap = (text: string) => [...document.querySelectorAll('button')].find((button) => button.textContent === text)!.click()
const shown = () => document.body.textContent

afterEach(() => {
  clearFeedback()
  vi.useRealTimers()
})

test('a toast disappears after its time, and a later one gets its full time', () => {
  vi.useFakeTimers()
  toast('第一条', 1000)
  vi.advanceTimersByTime(900)
  toast('第二条', 1000)
  expect(shown()).toBe('第二条')
  vi.advanceTimersByTime(900)
  // An empty text, as from a reply without a message, changes nothing.
  toast(undefined)
  expect(shown()).toBe('第二条')
  vi.advanceTimersByTime(200)
  expect(shown()).toBe('')
})

test('toasts, masks and announcements appear in a live region that already exists', () => {
  const place = document.querySelector('[role=status]')!
  toast('已保存')
  showLoading('上传中')
  announce('林夏：在吗')
  expect(place.textContent).toBe('上传中已保存林夏：在吗')
  hideLoading()
})

test('the app stays covered until the last mask has ended, in whatever order they end', async () => {
  vi.useFakeTimers()
  let finish = () => {}
  const work = maskWhile(new Promise<void>((resolve) => (finish = resolve)), '价格计算中')
  vi.advanceTimersByTime(300)
  showLoading('上传中')
  showLoading('登录中')
  hideLoading()
  expect(shown()).toBe('上传中')
  // More often than `showLoading`, as when an error is handled twice.
  for (let times = 0; times < 3; times += 1) hideLoading()
  expect(shown()).toBe('价格计算中')
  finish()
  await work
  expect(shown()).toBe('')

  showLoading('再次')
  expect(shown()).toBe('再次')
})

test('dialogs resolve with what was tapped', async () => {
  const removal = confirmDialog({ title: '删除', content: '确认删除该地址?', confirmText: '删除它' })
  expect(shown()).toContain('确认删除该地址?')
  tap('删除它')
  expect(await removal).toBe(true)
  expect(shown()).toBe('')

  const refusal = confirmModal('重新登录?')
  tap('取消')
  expect(await refusal).toEqual({ confirm: false })

  const choice = actionSheet(['相册', '拍照'])
  tap('拍照')
  expect(await choice).toBe(1)
})

test('the back key closes the topmost layer, but not a dialog with a single button', async () => {
  const notice = confirmDialog({ content: '请先认证', showCancel: false })
  const choice = actionSheet(['相册'])
  expect(closeTopOverlay()).toBe(true)
  expect(await choice).toBe(-1)
  expect(closeTopOverlay()).toBe(true)
  expect(shown()).toContain('请先认证')
  tap('确定')
  expect(await notice).toBe(true)
  expect(closeTopOverlay()).toBe(false)
})
