/** Lets the user choose between album and camera. On Android, also explains and requests the permission. */
import { systemInfo, type PickSource } from '@/kit/device'
import { actionSheet } from '@/kit/feedback'
import { askPermission, type PermissionReason } from './permissionChecker'

/** Resolves with undefined if the user cancels, or refuses the permission on Android. */
export async function choosePickSource(
  reasons: Record<PickSource, PermissionReason>,
  cameraText = '拍照',
): Promise<PickSource | undefined> {
  const chosen = (['album', 'camera'] as const)[await actionSheet(['相册', cameraText])]
  if (!chosen) return undefined
  const isAllowed = systemInfo().platform !== 'android' || (await askPermission(chosen, reasons[chosen]))
  return isAllowed ? chosen : undefined
}

/** For pictures of identity documents. */
export const chooseDocumentSource = () =>
  choosePickSource({
    album: {
      heading: '相册权限使用说明',
      message: '用于从相册选择发送图片信息',
      delay: 500,
      settingsDialog: { title: '开启读取相册权限', content: '你还没有开启读取相册权限，开启后可从相册选择图片' },
    },
    camera: {
      heading: '相机权限使用说明',
      message: '用于拍照发送图片信息',
      delay: 500,
      settingsDialog: { title: '开启相机权限', content: '你还没有开启相机权限，开启后可拍照发送图片信息' },
    },
  })
