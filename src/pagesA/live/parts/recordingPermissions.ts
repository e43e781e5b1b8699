import { askPermissions } from '@/components/permission/permissionChecker'
import { systemInfo } from '@/kit/device'

const permissionReasons = {
  camera: ['相机', '拍照或录像'],
  microphone: ['录音', '拍照或录像'],
  album: ['读取存储', '选择本地视频文件上传'],
} as const
type RecordingPermission = keyof typeof permissionReasons

/** Asks for the permissions to record a video or to go live. Explains a refusal, and resolves either way. */
export async function requestRecordingPermissions(...permissions: RecordingPermission[]) {
  // iOS explains its permissions itself.
  if (systemInfo().platform === 'ios') return
  const requested = permissions.length
    ? Object.fromEntries(permissions.map((permission) => [permission, permissionReasons[permission]]))
    : permissionReasons
  await askPermissions(requested, '用于直播互动，发布短视频')
}
