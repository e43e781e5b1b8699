import { confirmDialog } from '../feedback'
import { shell } from '../native/shell'
import type { DevicePermission, PermissionAnswer } from '../native/types'

export type { DevicePermission, PermissionAnswer } from '../native/types'

/** The permissions that a browser asks for. All others count as granted there. */
const browserNames: Partial<Record<DevicePermission, string>> = {
  camera: 'camera',
  microphone: 'microphone',
  location: 'geolocation',
}

/**
 * Whether "denied" means that the user has refused. Android's WebViews, such as WeChat's, and Huawei's also say so when nobody
 * has been asked.
 */
const reportsRefusals = () => !/Version\/\S+ Chrome|ArkWeb/.test(navigator.userAgent)
/** What the user has allowed in such a WebView, which doesn't report that either. */
const allowed = new Set<DevicePermission>()

/** Returns the state of a permission without asking; 'denied' also means "not asked yet". */
export async function permissionState(permission: DevicePermission, isRefusal = reportsRefusals()): Promise<PermissionAnswer> {
  const answer = shell().permissionState?.(permission)
  if (answer) return answer
  const name = browserNames[permission]
  if (!name || allowed.has(permission)) return 'granted'
  try {
    const { state } = await navigator.permissions.query({ name: name as PermissionName })
    return state === 'granted' ? 'granted' : state === 'denied' && isRefusal ? 'blocked' : 'denied'
  } catch {
    return 'denied'
  }
}

/** Makes the browser ask for a permission. False only if the user refuses: a missing camera doesn't count as a refusal. */
async function askBrowser(permission: DevicePermission): Promise<boolean> {
  if (permission === 'location') {
    if (!navigator.geolocation || !window.isSecureContext) return true
    return new Promise((resolve) =>
      navigator.geolocation.getCurrentPosition(
        () => resolve(true),
        (error) => resolve(error.code !== error.PERMISSION_DENIED),
        { maximumAge: Infinity, timeout: 8000 },
      ),
    )
  }
  try {
    const stream = await navigator.mediaDevices?.getUserMedia(permission === 'camera' ? { video: true } : { audio: true })
    stream?.getTracks().forEach((track) => track.stop())
    return true
  } catch (error) {
    return (error as DOMException).name !== 'NotAllowedError'
  }
}

/** Asks the user for a permission, unless it is already settled. Never rejects. */
export async function requestPermission(permission: DevicePermission): Promise<PermissionAnswer> {
  const answer = shell().requestPermission?.(permission)
  if (answer) return answer.catch(() => 'denied' as const)
  const before = await permissionState(permission)
  if (before !== 'denied') return before
  if (await askBrowser(permission)) {
    if (!reportsRefusals()) allowed.add(permission)
    return 'granted'
  }
  return (await permissionState(permission, true)) === 'blocked' ? 'blocked' : 'denied'
}

/** Opens the app's settings. A page can't open those of a browser, so a dialog says where they are. */
export async function openAppSettings(): Promise<void> {
  if (shell().openAppSettings) return shell().openAppSettings!()
  await confirmDialog({
    title: '权限设置',
    content: '请点击浏览器地址栏旁的网站设置，允许使用所需的权限',
    confirmText: '知道了',
    showCancel: false,
  })
}
