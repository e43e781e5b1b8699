import { askPermission, type PermissionReason } from '@/components/permission/permissionChecker'

const reason = (name: string): PermissionReason => ({
  message: '用于直播互动连麦',
  heading: '权限使用说明',
  patience: 500,
  refused: { title: `开启${name}权限`, content: `你还没有开启${name}权限，开启后即可连麦` },
})

/** Who wants to sit beside a streamer is seen and heard there. */
export const askForCameraAndSound = async () =>
  (await askPermission('camera', reason('相机'))) && askPermission('microphone', reason('录音'))
