import { askPermissions } from '@/components/permission/permissionChecker'
import { systemInfo } from '@/kit/device'

const needs = {
  camera: ['相机', '拍照或录像'],
  microphone: ['录音', '拍照或录像'],
  album: ['读取存储', '选择本地视频文件上传'],
} as const
type Need = keyof typeof needs

/** What a video or a live takes. Refusals are explained, and the page goes on without. */
export async function askToFilm(...wanted: Need[]) {
  // There the system explains it by itself.
  if (systemInfo().platform === 'ios') return
  const asked = wanted.length ? Object.fromEntries(wanted.map((need) => [need, needs[need]])) : needs
  await askPermissions(asked, '用于直播互动，发布短视频')
}
