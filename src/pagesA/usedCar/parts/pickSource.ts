import { choosePickSource } from '@/components/permission/pickSource'

const permissionTexts = (title: string, message: string, purpose: string) => ({
  title,
  message,
  settingsDialog: { title: `开启${title}权限`, content: `你还没有开启${title}权限，开启后即可${purpose}` },
})

/** Lets the user choose between album and camera when uploading a photo. */
export const choosePhotoSource = () =>
  choosePickSource({
    album: permissionTexts('相册', '应用将能够访问您的相册，帮助您轻松上传照片', '上传照片'),
    camera: permissionTexts('拍照', '应用将能够访问您的相机，帮助您轻松拍照并上传照片', '拍照并上传'),
  })

export const chooseVideoSource = () =>
  choosePickSource(
    {
      album: permissionTexts('相册', '应用将能够访问您的相册，帮助您轻松上传视频', '上传视频'),
      camera: permissionTexts('摄影', '应用将能够访问您的相机，帮助您轻松摄影并上传视频', '摄影并上传'),
    },
    '摄影',
  )
