import { choosePickSource } from '@/components/permission/pickSource'

const reason = (title: string, message: string, use: string) => ({
  title,
  message,
  refused: { title: `开启${title}权限`, content: `你还没有开启${title}权限，开启后即可${use}` },
})

/** Album or camera for the photos of a car, of papers, and of proofs. */
export const choosePhotoSource = () =>
  choosePickSource({
    album: reason('相册', '应用将能够访问您的相册，帮助您轻松上传照片', '上传照片'),
    camera: reason('拍照', '应用将能够访问您的相机，帮助您轻松拍照并上传照片', '拍照并上传'),
  })

export const chooseVideoSource = () =>
  choosePickSource(
    {
      album: reason('相册', '应用将能够访问您的相册，帮助您轻松上传视频', '上传视频'),
      camera: reason('摄影', '应用将能够访问您的相机，帮助您轻松摄影并上传视频', '摄影并上传'),
    },
    '摄影',
  )
