import { ref } from 'vue'
import { getAppConfig } from '@/api/home'
import { appSettings } from '@/core/settings'
import { globalStore } from '@/core/store'
import { openDocument, openLink, systemInfo } from '@/kit/device'
import { confirmDialog, toast } from '@/kit/feedback'
import { downloadFile } from '@/kit/http'
import { compareVersions } from './appVersion'

/** An installer is large and a phone's line may be slow. */
const DOWNLOAD_MS = 30 * 60_000

/** Offers a newer version of the app and installs it. */
export function useAppUpdate() {
  /** Percent of the installer that has arrived; null while none is on its way. */
  const progress = ref<number | null>(null)

  async function checkVersion() {
    const reply = await getAppConfig().catch(() => null) // The request has shown why.
    if (!reply?.data) return
    globalStore.config.setAppConfig(reply.data)
    const { androidVersion, iosVersion } = reply.data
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
      const { status, file } = await downloadFile({
        url: address,
        timeout: DOWNLOAD_MS,
        onProgress: (part) => {
          progress.value = Math.round(part * 100)
        },
      })
      if (status !== 200) throw new Error(`The installer answered with ${status}`)
      await openDocument(file, `orvane-${globalStore.config.appConfig.androidVersion}.apk`)
    } catch (reason) {
      console.warn('The update has failed:', reason)
      toast('更新失败，请稍后再试')
    } finally {
      progress.value = null
    }
  }

  return { progress, checkVersion }
}
