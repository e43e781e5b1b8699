/** What the phone of a test has: a place, and pictures. */
import { vi } from 'vitest'
import { nextTick } from 'vue'

export function placeDevice(coords = { latitude: 30.2741, longitude: 120.1551 }) {
  const getCurrentPosition: Geolocation['getCurrentPosition'] = (tell) => tell({ coords } as GeolocationPosition)
  vi.stubGlobal('isSecureContext', true)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
}

export const makePicture = (name: string) => new File([name], `${name}.png`, { type: 'image/png' })

/** The phone goes into a pocket and comes out again, after so long by a clock that the test has stopped. */
export async function sleepAndWake(ms = 0) {
  for (const isHidden of [true, false]) {
    if (ms && !isHidden) vi.setSystemTime(Date.now() + ms)
    Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
    await nextTick()
  }
}
