/** One way for every page to get leave for the camera, the album, the place and calls. */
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
  /** Whether the app may do it already. Asks nobody. */
  check: async (permission: DevicePermission) => (await permissionState(permission)) === 'granted',
}

/** Shows at the top of the screen why the app needs a permission, for as long as the work lasts beyond `patience`. */
export function explainWhile<Result>(message: string, work: Promise<Result>, heading?: string, patience = 0): Promise<Result> {
  const explain = () => void openOverlay(PromptMessagePopup, { message, work, heading }, true)
  if (!patience) explain()
  else {
    const timer = setTimeout(explain, patience)
    const stop = () => clearTimeout(timer)
    work.then(stop, stop)
  }
  return work
}

export interface PermissionReason {
  /** "用于拨打电话": stands at the top while the phone asks its own question. */
  message: string
  /** Names the permission in a dialog that comes first: "开启拨打电话权限". Without it the phone asks at once. */
  title?: string
  /** Stands above the message, in place of "权限使用说明:". */
  heading?: string
  /** Milliseconds that the phone has for its answer before the message shows. */
  patience?: number
  /** Offers the way to the settings in words of its own, and after every refusal. */
  refused?: { title: string; content: string }
}

async function offerSettings(refused: NonNullable<PermissionReason['refused']>) {
  if (await confirmDialog({ ...refused, confirmText: '继续', cancelText: '以后再说' })) await openAppSettings()
}

/**
 * Gets leave for something, and resolves with whether the app has it. Someone who gave it earlier sees
 * nothing; someone who refused it for good is offered the way to the settings.
 *
 *   if (await askPermission('phone', { title: '拨打电话', message: '…' })) await makePhoneCall(number)
 */
export async function askPermission(
  permission: DevicePermission,
  { message, title, heading, patience, refused }: PermissionReason,
): Promise<boolean> {
  let state = await permissionState(permission)
  if (state === 'denied') {
    const isWanted =
      !title ||
      (await confirmDialog({
        title: `开启${title}权限`,
        content: `开启${title}权限后,你可在本应用中直接使用${title}功能`,
        confirmText: '开启',
      }))
    if (!isWanted) return false
    state = await explainWhile(message, requestPermission(permission), heading, patience)
  }
  if (refused && state !== 'granted') await offerSettings(refused)
  else if (state === 'blocked') {
    const name = title ?? names[permission]
    const content = `${name}权限已关闭，请在设置中开启后再试`
    if (await confirmDialog({ title: `开启${name}权限`, content, confirmText: '去设置' })) await openAppSettings()
  }
  return state === 'granted'
}

/** What the person calls the permission, and what it lets them do. */
type Need = readonly [name: string, use: string]

const PATIENCE_MS = 500

/**
 * Gets leave for several things at once: the phone asks its questions first, then each refusal is explained. Resolves with
 * whether the app has them all.
 */
export async function askPermissions(needs: Partial<Record<DevicePermission, Need>>, message: string): Promise<boolean> {
  const refusals: { state: PermissionAnswer; name: string; use: string }[] = []
  async function ask() {
    for (const [permission, [name, use]] of Object.entries(needs)) {
      const state = await requestPermission(permission as DevicePermission)
      if (state !== 'granted') refusals.push({ state, name, use })
    }
  }
  await explainWhile(message, ask(), '权限使用说明', PATIENCE_MS)
  // Those refused just now come before those refused for good.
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

/** The bare question without any explanation: 1 granted, 0 denied this time, -1 denied for good. */
export async function requestAndroidPermission(name: keyof typeof androidPermissions): Promise<1 | 0 | -1> {
  return ({ granted: 1, denied: 0, blocked: -1 } as const)[await requestPermission(androidPermissions[name])]
}

/** An Android phone asks it while the work goes on, below a note that says why. */
export function askMeanwhile(name: keyof typeof androidPermissions, message: string) {
  if (systemInfo().platform !== 'ios') void explainWhile(message, requestAndroidPermission(name))
}
