import { expect, test, vi } from 'vitest'
import { openPage } from '~test/page'

test('shows the route to a shop once the user can be located', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const position = { longitude: 120.13, latitude: 30.28 }
  const getCurrentPosition = vi
    .fn((found: PositionCallback) => found({ coords: position } as GeolocationPosition))
    .mockImplementationOnce((_found, fail?: PositionErrorCallback) => fail!({ code: 2 } as GeolocationPositionError))
  vi.stubGlobal('isSecureContext', true)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as unknown as Geolocation)

  const screen = await openPage('/pagesA/takeout/map/selfPickupMap?shopId=9')
  await screen.tap('无法获取当前位置，点击重试')
  await screen.see('安心大药房')
  expect(screen.sent.last('/takeout/business')!.body).toEqual({ id: '9', ...position })
  expect(screen.queryAll('.leaflet-marker-icon')).toHaveLength(2)
  await screen.tap('步行')
  expect(screen.query('[aria-checked=true]')!.textContent).toMatch(/^步行约\d+分钟$/)

  const nowhere = { code: 200, data: { businessName: '新店', longitude: '', latitude: null } }
  const other = await openPage('/pagesA/takeout/map/selfPickupMap?shopId=9', { before: ({ reply }) => reply('/takeout/business', nowhere) })
  await other.see('店铺暂无位置信息')
})
