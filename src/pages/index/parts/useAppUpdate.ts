import { ref } from 'vue'
import { getAppConfig } from '@/api/home'
import { downloadPackage } from '@/core/packages'
import { dataOf } from '@/core/request'
import { appSettings } from '@/core/settings'
import { globalStore } from '@/core/store'
import { openDocument, openLink, systemInfo } from '@/kit/device'
import { confirmDialog, toast } from '@/kit/feedback'
import { compareVersions } from './appVersion'

/** Offers a newer version of the app and installs it. */
export function useAppUpdate() {
  /** Percent of the installer that has arrived; null while none is on its way. */
  const progress = ref<number | null>(null)

  async function checkVersion() {
    const config = await dataOf(getAppConfig(), { quiet: true })
    if (!config) return
    globalStore.config.setAppConfig(config)
    const { androidVersion, iosVersion } = config
    const required = systemInfo().platform === 'android' ? androidVersion : iosVersion
    if (!required || compareVersions(appSettings.version, required)) return
    const isWanted = await confirmDialog({ title: '提示', content: '检测到有新版本，是否更新' })
    if (isWanted) await startAppUpdate()
  }

  async function startAppUpdate() {
    if (systemInfo().platform === 'android') await installPackage(globalStore.config.appConfig.androidDownloadUrl ?? '')
    else if (!openLink(appSettings.appStorePageLink)) toast('暂时无法打开应用商店')
  }

  async function installPackage(address: string) {
    // The address comes from outside: nothing but a web server may hand out an installer.
    if (!/^https?:\/\//i.test(address)) return toast('暂时无法下载新版本')
    progress.value = 0
    try {
      await openDocument(await downloadPackage(address, progress), `orvane-${globalStore.config.appConfig.androidVersion}.apk`)
    } catch (reason) {
      console.warn('The update has failed:', reason)
      toast('更新失败，请稍后再试')
    } finally {
      progress.value = null
    }
  }

  return { progress, checkVersion }
}
