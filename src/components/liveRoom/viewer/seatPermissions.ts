import { askPermissions } from '@/components/permission/permissionChecker'

/** Asks for the camera and the microphone, which a co-host needs. */
export const requestCameraAndMicrophone = () =>
  askPermissions({ camera: ['相机', '连麦'], microphone: ['录音', '连麦'] }, '用于直播互动连麦')
