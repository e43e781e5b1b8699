import { expect, test, vi } from 'vitest'
import { findDrivingRoutes } from '@/core/mapService'
import type { Position } from '@/kit/device'
import { mount } from '../../../test/mountComponent'
import RouteMap from './RouteMap.vue'

vi.mock('@/core/mapService')

const shop = { longitude: 120.15, latitude: 30.27 }
const end = { longitude: 120.17, latitude: 30.26 }
const settle = () => new Promise((resolve) => setTimeout(resolve))

test('shows the latest route, and only both ends when there is none', async () => {
  let answerLate = (_: Position[][]) => {}
  vi.mocked(findDrivingRoutes)
    .mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
    .mockResolvedValueOnce([
      [shop, end],
      [shop, shop, end],
    ])
    .mockRejectedValueOnce(new Error('Network Error'))
  const back = vi.fn()
  const map = mount(RouteMap, { isDelivery: true, shop, end, notice: ['商家备货中', '预计12:30送达'], onBack: back })
  const count = (selector: string) => map.element.querySelectorAll(selector).length

  await map.set({ rider: { longitude: 120.16, latitude: 30.265 }, end: { ...end, latitude: 30.25 } })
  await settle()
  answerLate([])
  await settle()
  expect([count('.leaflet-marker-icon'), count('.map-track'), count('.map-notice')]).toEqual([3, 2, 2])
  expect(map.element.textContent).toContain('预计12:30送达')

  await map.set({ rider: undefined, end })
  await settle()
  expect([count('.leaflet-marker-icon'), count('.map-track')]).toEqual([2, 0])
  await map.tap('返回')
  expect(back).toHaveBeenCalledOnce()
})
