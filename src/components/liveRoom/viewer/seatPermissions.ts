import { askPermissions } from '@/components/permission/permissionChecker'

/** Who wants to sit beside a streamer is seen and heard there. */
export const askForCameraAndSound = () => askPermissions({ camera: ['相机', '连麦'], microphone: ['录音', '连麦'] }, '用于直播互动连麦')
