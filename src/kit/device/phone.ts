import { confirmDialog, toast } from '../feedback'
import { writeClipboard } from './clipboard'
import { systemInfo } from './system'

/** Opens a link in another app or tab. Returns false for one that could run as a script in this page. */
export function openLink(address: string): boolean {
  if (!/^(?!javascript:|data:|blob:|file:)[a-z][a-z\d+.-]*:/i.test(address.trim())) return false
  const link = document.createElement('a')
  link.href = address.trim()
  link.rel = 'noopener'
  if (/^https?:/i.test(link.href)) link.target = '_blank'
  link.click()
  return true
}

/** Opens the phone's dialler. A computer shows the number for copying instead. */
export async function makePhoneCall(number: string | number): Promise<void> {
  const digits = String(number).replace(/[^\d+*#,]/g, '')
  if (!digits) return toast('没有电话号码')
  // Huawei phones count as neither iPhones nor Androids.
  if (systemInfo().platform !== 'other' || /mobile/i.test(navigator.userAgent)) {
    openLink(`tel:${digits.replaceAll('#', '%23')}`)
  } else if (await confirmDialog({ title: '拨打电话', content: digits, confirmText: '复制号码' })) {
    toast((await writeClipboard(digits)) ? '复制成功' : '复制失败')
  }
}

/** Vibrates briefly, if the phone and its browser support it. */
export const vibrate = (ms = 15) => navigator.vibrate?.(ms) ?? false

let wakeLock: WakeLockSentinel | null = null
const needs = new Set<unknown>()

async function requestWakeLock() {
  if (!needs.size || document.visibilityState !== 'visible' || (wakeLock && !wakeLock.released)) return
  try {
    const lock = await navigator.wakeLock?.request('screen')
    // Two calls may have requested a lock at the same time.
    if (needs.size && (!wakeLock || wakeLock.released)) wakeLock = lock ?? null
    else await lock?.release()
  } catch {
    // A phone in power-saving mode refuses, and its screen dims as usual.
  }
}

/** Keeps the screen on until this is called with false for the same `need`. */
export async function keepScreenOn(on: boolean, need: unknown = 'page'): Promise<void> {
  if (on) needs.add(need)
  else needs.delete(need)
  if (needs.size) {
    // The browser releases the lock whenever the page is hidden.
    document.addEventListener('visibilitychange', requestWakeLock)
    await requestWakeLock()
  } else {
    document.removeEventListener('visibilitychange', requestWakeLock)
    const lock = wakeLock
    wakeLock = null
    await lock?.release()
  }
}
