import { ref } from 'vue'
import { getAppConfig } from '@/api/home'
import { downloadPackage } from '@/core/androidPackages'
import { dataOf } from '@/core/request'
import { appSettings } from '@/core/settings'
import { globalStore } from '@/core/store'
import { openDocument, openLink, systemInfo } from '@/kit/device'
import { confirmDialog, toast } from '@/kit/feedback'
import { compareVersions } from './appVersion'

/** Offers a newer version of the app and installs it. */
export function useAppUpdate() {
  /** Percentage of the installer downloaded; null while nothing is downloading. */
  const progress = ref<number | null>(null)

  async function checkVersion() {
    const config = await dataOf(getAppConfig(), { quiet: true })
    if (!config) return
    globalStore.config.setAppConfig(config)
    const { androidVersion, iosVersion } = config
    const required = systemInfo().platform === 'android' ? androidVersion : iosVersion
    if (!required || compareVersions(appSettings.version, required)) return
    const isConfirmed = await confirmDialog({ title: '提示', content: '检测到有新版本，是否更新' })
    if (isConfirmed) await startAppUpdate()
  }

  async function startAppUpdate() {
    if (systemInfo().platform === 'android') await installPackage(globalStore.config.appConfig.androidDownloadUrl ?? '')
    else if (!openLink(appSettings.appStorePageLink)) toast('暂时无法打开应用商店')
  }

  async function installPackage(address: string) {
    // The URL comes from the server. Installers may only be downloaded from a web server.
    if (!/^https?:\/\//i.test(address)) return toast('暂时无法下载新版本')
    progress.value = 0
    try {
      await openDocument(await downloadPackage(address, progress), `orvane-${globalStore.config.appConfig.androidVersion}.apk`)
    } catch (reason) {
      console.warn('The update failed:', reason)
      toast('更新失败，请稍后再试')
    } finally {
      progress.value = null
    }
  }

  return { progress, checkVersion }
}
