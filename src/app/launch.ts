/** Start-up and shutdown of the app, and what it does whenever it comes to the front. */
import { bus } from '@/kit/bus'
import { canReadClipboardSilently, onNetworkChange, readClipboard, systemInfo } from '@/kit/device'
import { openMask } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { closeSocket, openSocket, setSocketRole, stopSocket } from '@/core/messageSocket'
import { userLoad, loadUser, retryUser } from '@/core/session'
import { appSettings } from '@/core/settings'
import { checkClipboardShareCode } from '@/core/shareCode'
import { globalStore } from '@/core/store'
import { poll } from '@/core/timing'
import { getToken, onSignInElsewhere } from '@/core/tokens'
import { hasUnsentMessages } from '@/core/unsentMessages'
import { installLoginGuard } from './guard'
import { openLaunchLink } from './shareLinks'
import { setUpSimulatedApps } from './simulatedApps'

/**
 * Runs every few seconds, whichever page is open: retries loading the user if that failed, and sends chat messages that are still
 * waiting.
 */
async function retryPendingWork() {
  await retryUser(false)
  if (userLoad.state.value === 'failed') throw new Error('The user could not be loaded')
  if (hasUnsentMessages()) await (await import('@/components/chat/delivery')).deliverUnsent()
}

let stopGuard = () => {}
/** Functions that undo what the start has set up. */
let cleanups: (() => void)[] = []

/** Called before the first page opens. The login guard stays installed even after the app has stopped. */
export function launchApp() {
  setUpSimulatedApps()
  stopGuard()
  stopGuard = installLoginGuard()
  document.addEventListener('visibilitychange', handleVisibilityChange)
  cleanups.push(() => document.removeEventListener('visibilitychange', handleVisibilityChange))
}

/**
 * After this many milliseconds in the background, the message connection may be dead although it still seems open. On a locked
 * iPhone that takes only seconds.
 */
const backgroundLimit = () => (systemInfo().platform === 'ios' ? 3000 : 60_000)
let hiddenAt = Infinity

function handleVisibilityChange() {
  if (document.hidden) {
    hiddenAt = Date.now()
    return
  }
  if (Date.now() - hiddenAt > backgroundLimit()) closeSocket()
  hiddenAt = Infinity
  checkForSharedLinks()
}

/** Runs at the start and on every return to the front. */
function checkForSharedLinks() {
  void checkClipboard()
  openLaunchLink()
}

/** A page gets the focus a moment after it becomes visible, and can't read the clipboard before that. */
const waitForFocus = () =>
  new Promise<unknown>((resolve) => {
    if (document.hasFocus()) resolve(null)
    else window.addEventListener('focus', resolve, { once: true })
  })

async function checkClipboard() {
  // Without permission, the browser would prompt the user every time.
  if (!(await canReadClipboardSilently())) return
  await waitForFocus()
  await checkClipboardShareCode(await readClipboard())
}

function countStoreMessage() {
  globalStore.shop.setUnReadMsg(globalStore.shop.unReadMsg + 1)
}

function handleNetworkChange(isConnected: boolean) {
  if (!isConnected) return
  // The open connection belongs to the previous network.
  closeSocket()
  nav.retry()
}

function reloadApp() {
  // On a slow connection the old page stays for seconds, and anything sent from it would go out in the name of the new user.
  openMask()
  location.reload()
}

/** Called once the app is mounted. */
export function handleAppMounted() {
  checkForSharedLinks()
  cleanups.push(onNetworkChange(({ isConnected }) => bus.emit('netWorkStatusChange', isConnected)))
  bus.on('netWorkStatusChange', handleNetworkChange)
  cleanups.push(() => bus.off('netWorkStatusChange', handleNetworkChange))
  cleanups.push(nav.addGlobalRetry(retryUser))
  setSocketRole('')
  void openSocket(appSettings.wsUrl, getToken())
  void loadUser()
  // All tabs of a browser share the login, so this one must stop showing and receiving the previous user's data.
  cleanups.push(onSignInElsewhere(reloadApp))
  globalStore.appPlatform = systemInfo()
  cleanups.push(poll(retryPendingWork))
  bus.on('receiveStoreMsg', countStoreMessage)
  cleanups.push(() => bus.off('receiveStoreMsg', countStoreMessage))
}

export function stopApp() {
  stopSocket()
  cleanups.forEach((stop) => stop())
  cleanups = []
}
