import { confirmDialog, toast } from '../feedback'
import { writeClipboard } from './clipboard'
import { systemInfo } from './system'

/** Opens an address in another app or tab, unless it is one that would run as script in this page. */
export function openLink(address: string): boolean {
  if (!/^(?!javascript:|data:|blob:|file:)[a-z][a-z\d+.-]*:/i.test(address.trim())) return false
  const link = document.createElement('a')
  link.href = address.trim()
  link.rel = 'noopener'
  if (/^https?:/i.test(link.href)) link.target = '_blank'
  link.click()
  return true
}

/** Opens the phone's dialler. A computer shows the number, ready to copy. */
export async function makePhoneCall(number: string | number): Promise<void> {
  const digits = String(number).replace(/[^\d+*#,]/g, '')
  if (!digits) return toast('没有电话号码')
  // Huawei's phones are neither iPhones nor Androids.
  if (systemInfo().platform !== 'other' || /mobile/i.test(navigator.userAgent)) {
    openLink(`tel:${digits.replaceAll('#', '%23')}`)
  } else if (await confirmDialog({ title: '拨打电话', content: digits, confirmText: '复制号码' })) {
    toast((await writeClipboard(digits)) ? '复制成功' : '复制失败')
  }
}

/** A short vibration, where the phone and its browser can. */
export const vibrate = (ms = 15) => navigator.vibrate?.(ms) ?? false

let wakeLock: WakeLockSentinel | null = null
const needs = new Set<unknown>()

async function lockScreen() {
  if (!needs.size || document.visibilityState !== 'visible' || (wakeLock && !wakeLock.released)) return
  try {
    const lock = await navigator.wakeLock?.request('screen')
    // Two may have asked at the same time.
    if (needs.size && (!wakeLock || wakeLock.released)) wakeLock = lock ?? null
    else await lock?.release()
  } catch {
    // A phone that saves power refuses: the screen then dims as usual.
  }
}

/** Keeps the screen from going dark until it is called with false, for the same need. */
export async function keepScreenOn(on: boolean, need: unknown = 'page'): Promise<void> {
  if (on) needs.add(need)
  else needs.delete(need)
  if (needs.size) {
    // The browser gives the lock back whenever the page is hidden.
    document.addEventListener('visibilitychange', lockScreen)
    await lockScreen()
  } else {
    document.removeEventListener('visibilitychange', lockScreen)
    const lock = wakeLock
    wakeLock = null
    await lock?.release()
  }
}
