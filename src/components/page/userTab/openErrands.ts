import { appSettings } from '@/core/settings'
import { toast } from '@/kit/feedback'
import { native } from '@/kit/native'

/** Errands are handled by a WeChat mini-program. */
export async function openErrands() {
  if (!(await native.openMiniProgram(appSettings.errandMiniProgramId))) toast('未找到应用')
}
