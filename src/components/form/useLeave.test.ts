import { expect, test, vi } from 'vitest'
import { useBusy } from '@/core/busy'
import { nav } from '@/kit/nav'
import { openPage } from '~test/page'
import { useLeave } from './useLeave'

const page = vi.hoisted(() => ({ save: () => {}, isSaving: () => false }))

vi.mock('@/pages/choiceness/index.vue', () => ({
  default: {
    setup() {
      const leave = useLeave()
      const [save, isSaving] = useBusy(() => leave('保存成功', { after: 20 }))
      Object.assign(page, { save, isSaving: () => isSaving.value })
      return () => '表单'
    },
  },
}))

test.each([
  ['closes after its message has been shown', false],
  ['that is covered by another page closes when it is on top again', true],
])('a saved form %s, and keeps its button disabled until then', async (_, isCovered) => {
  vi.useFakeTimers()
  const screen = await openPage('/pages/classify/index')
  nav.push('/pages/choiceness/index')
  await screen.see('表单')
  page.save()
  expect(screen.toasts()).toEqual(['保存成功'])
  if (isCovered) nav.push('/pages/login/register')
  await screen.wait(20)
  expect([screen.route().path, page.isSaving()]).toEqual([isCovered ? '/pages/login/register' : '/pages/classify/index', true])
  if (isCovered) await screen.back()
  await screen.wait(20)
  expect(screen.route().path).toBe('/pages/classify/index')
})
