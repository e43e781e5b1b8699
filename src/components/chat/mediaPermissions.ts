import type { PermissionReason } from '@/components/permission/permissionChecker'

const reason = (name: string, message: string, title: string, content: string): PermissionReason => ({
  heading: `${name}权限使用说明`,
  message,
  delay: 500,
  settingsDialog: { title, content },
})

/** The explanations shown before the phone asks for the camera, album or microphone, and after a refusal. */
export const mediaReasons = {
  camera: {
    picture: reason('相机', '用于拍照发送图片信息', '开启相机权限', '你还没有开启相机权限，开启后可拍照发送图片信息'),
    video: reason('相机', '用于发送视频信息', '开启相机权限', '你还没有开启相机权限，开启后可拍照发送视频信息'),
  },
  album: {
    picture: reason('相册', '用于从相册选择发送图片信息', '开启读取相册权限', '你还没有开启相机权限，开启后可从相册选择发送图片信息'),
    video: reason('相册', '用于从相册选择发送视频信息', '开启读取相册权限', '你还没有开启相机权限，开启后可从相册选择发送视频信息'),
  },
  microphone: reason('麦克风', '用于与对方语音交流互动', '开启录音权限', '你还没有开启录音权限，开启后可发送语音消息'),
} as const
