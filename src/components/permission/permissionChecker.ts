/** Asks for permissions in the same way on every page: camera, album, location, microphone and phone calls. */
import { openAppSettings, permissionState, requestPermission, systemInfo, type DevicePermission, type PermissionAnswer } from '@/kit/device'
import { confirmDialog } from '@/kit/feedback'
import { openOverlay } from '@/kit/feedback/overlays'
import PromptMessagePopup from './PromptMessagePopup.vue'

const names: Record<DevicePermission, string> = {
  camera: '拍照',
  album: '相册',
  location: '位置',
  microphone: '麦克风',
  phone: '拨打电话',
}

export const permissionChecker = {
  /** Whether the permission is already granted. Never asks the user. */
  check: async (permission: DevicePermission) => (await permissionState(permission)) === 'granted',
}

/**
 * Explains at the top of the screen why the app needs a permission, until `work` has ended. Appears after `delay` milliseconds.
 */
export function explainWhile<Result>(message: string, work: Promise<Result>, heading?: string, delay = 0): Promise<Result> {
  const explain = () => void openOverlay(PromptMessagePopup, { message, work, heading }, true)
  if (!delay) explain()
  else {
    const timer = setTimeout(explain, delay)
    const stop = () => clearTimeout(timer)
    work.then(stop, stop)
  }
  return work
}

export interface PermissionReason {
  /** Shown at the top while the phone asks for the permission, such as "用于拨打电话". */
  message: string
  /** The name of the permission in a dialog that comes first: "拨打电话" in "开启拨打电话权限". Without it, the phone asks at once. */
  title?: string
  /** Replaces "权限使用说明:" above the message. */
  heading?: string
  /** How long to wait for the user's answer before the message appears, in milliseconds. */
  delay?: number
  /**
   * The texts of the dialog that offers the settings. If given, it is shown after every refusal, not only after a permanent one.
   */
  settingsDialog?: { title: string; content: string }
}

async function offerSettings(dialog: NonNullable<PermissionReason['settingsDialog']>) {
  if (await confirmDialog({ ...dialog, confirmText: '继续', cancelText: '以后再说' })) await openAppSettings()
}

/**
 * Asks for a permission and resolves with whether the app has it. Shows nothing if it was granted earlier, and offers the
 * settings if it was refused permanently.
 *
 *   if (await askPermission('phone', { title: '拨打电话', message: '…' })) await makePhoneCall(number)
 */
export async function askPermission(
  permission: DevicePermission,
  { message, title, heading, delay, settingsDialog }: PermissionReason,
): Promise<boolean> {
  let state = await permissionState(permission)
  if (state === 'denied') {
    const isConfirmed =
      !title ||
      (await confirmDialog({
        title: `开启${title}权限`,
        content: `开启${title}权限后,你可在本应用中直接使用${title}功能`,
        confirmText: '开启',
      }))
    if (!isConfirmed) return false
    state = await explainWhile(message, requestPermission(permission), heading, delay)
  }
  if (settingsDialog && state !== 'granted') await offerSettings(settingsDialog)
  else if (state === 'blocked') {
    const name = title ?? names[permission]
    const content = `${name}权限已关闭，请在设置中开启后再试`
    if (await confirmDialog({ title: `开启${name}权限`, content, confirmText: '去设置' })) await openAppSettings()
  }
  return state === 'granted'
}

/** The name of the permission as users know it, and what it lets them do. */
type Need = readonly [name: string, use: string]

const EXPLANATION_DELAY_MS = 500

/**
 * Asks for several permissions: the phone asks for all of them first, then a dialog for each refused one offers the settings.
 * Resolves with whether all are granted.
 */
export async function askPermissions(needs: Partial<Record<DevicePermission, Need>>, message: string): Promise<boolean> {
  const refusals: { state: PermissionAnswer; name: string; use: string }[] = []
  async function ask() {
    for (const [permission, [name, use]] of Object.entries(needs)) {
      const state = await requestPermission(permission as DevicePermission)
      if (state !== 'granted') refusals.push({ state, name, use })
    }
  }
  await explainWhile(message, ask(), '权限使用说明', EXPLANATION_DELAY_MS)
  // Permanent refusals come last.
  refusals.sort((a, b) => Number(a.state === 'blocked') - Number(b.state === 'blocked'))
  for (const { name, use } of refusals)
    await offerSettings({ title: `开启${name}权限`, content: `你还没有开启${name}权限，开启后即可${use}` })
  return !refusals.length
}

const androidPermissions = {
  'android.permission.CAMERA': 'camera',
  'android.permission.READ_EXTERNAL_STORAGE': 'album',
  'android.permission.READ_MEDIA_IMAGES': 'album',
  'android.permission.ACCESS_FINE_LOCATION': 'location',
  'android.permission.RECORD_AUDIO': 'microphone',
  'android.permission.CALL_PHONE': 'phone',
} as const satisfies Record<string, DevicePermission>

/** Asks without an explanation: 1 granted, 0 denied this time, -1 denied permanently. */
export async function requestAndroidPermission(name: keyof typeof androidPermissions): Promise<1 | 0 | -1> {
  return ({ granted: 1, denied: 0, blocked: -1 } as const)[await requestPermission(androidPermissions[name])]
}

/** Asks for a permission with an explanation, while the caller goes on. Does nothing on iOS. */
export function requestInBackground(name: keyof typeof androidPermissions, message: string) {
  if (systemInfo().platform !== 'ios') void explainWhile(message, requestAndroidPermission(name))
}
