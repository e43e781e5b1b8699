import { askPermission, type PermissionReason } from '@/components/permission/permissionChecker'
import { systemInfo, type PickSource } from '@/kit/device'
import { actionSheet } from '@/kit/feedback'

const sources = [
  { text: '相册', source: 'album' },
  { text: '拍照', source: 'camera' },
] as const satisfies { text: string; source: PickSource }[]

const reasons: Record<PickSource, PermissionReason> = {
  album: {
    heading: '相册权限使用说明',
    message: '用于从相册选择发送图片信息',
    refused: { title: '开启读取相册权限', content: '你还没有开启读取相册权限，开启后可从相册选择图片' },
  },
  camera: {
    heading: '相机权限使用说明',
    message: '用于拍照发送图片信息',
    refused: { title: '开启相机权限', content: '你还没有开启相机权限，开启后可拍照发送图片信息' },
  },
}

/** Where the picture of a paper comes from: undefined when the person goes back, or Android may not go there. */
export async function choosePaperSource(): Promise<PickSource | undefined> {
  const chosen = sources[await actionSheet(sources.map(({ text }) => text))]?.source
  if (!chosen) return undefined
  const isAllowed = systemInfo().platform !== 'android' || (await askPermission(chosen, { ...reasons[chosen], patience: 500 }))
  return isAllowed ? chosen : undefined
}
