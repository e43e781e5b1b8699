/** The phone in a test: its position, its pictures, and its sleep. */
import { vi } from 'vitest'
import { nextTick } from 'vue'

export function setDevicePosition(coords = { latitude: 30.2741, longitude: 120.1551 }) {
  const getCurrentPosition: Geolocation['getCurrentPosition'] = (onSuccess) => onSuccess({ coords } as GeolocationPosition)
  vi.stubGlobal('isSecureContext', true)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
}

export const makePicture = (name: string) => new File([name], `${name}.png`, { type: 'image/png' })

/** Hides the app and shows it again. The clock moves on by `ms`, which requires fake timers. */
export async function sleepAndWake(ms = 0) {
  for (const isHidden of [true, false]) {
    if (ms && !isHidden) vi.setSystemTime(Date.now() + ms)
    Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
    await nextTick()
  }
}
