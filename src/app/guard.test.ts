import { beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/kit/feedback'
import { storage } from '@/kit/storage'
import { saveToken } from '@/core/tokens'
import { loginGuard } from './guard'

vi.mock('@/kit/feedback', () => ({ toast: vi.fn() }))

const visit = (path: string) => loginGuard({ kind: 'push', url: `${path}?ids=5`, path })

beforeEach(() => {
  vi.clearAllMocks()
  saveToken('')
})

test('a signed-out user can open goods, but gets the login page instead of the cart', () => {
  expect(visit('/pages/commodity/index')).toBe(true)
  expect(toast).not.toHaveBeenCalled()
  expect(visit('/pages/shoppingCart/index')).toBe('/pages/login/index')
  expect(toast).toHaveBeenCalledExactlyOnceWith('请先登录')
  expect(visit('/pages/login/index')).toBe(true)
  expect(storage.get('toRouter')).toBe('/pages/shoppingCart/index')
  expect(visit('pages/index/index')).toBe('/pages/login/index')
})

test('a signed-in user can open every page', () => {
  saveToken('user')
  expect(visit('/pages/shoppingCart/index')).toBe(true)
})
