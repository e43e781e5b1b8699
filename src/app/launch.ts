/** What the app does as a whole when it starts, comes to the front, and ends. */
import { bus } from '@/kit/bus'
import { canReadClipboardSilently, onNetworkChange, readClipboard, systemInfo } from '@/kit/device'
import { openMask } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { closeSocket, openSocket, setSocketRole, stopSocket } from '@/core/messageSocket'
import { loadedUser, loadUser, retryUser } from '@/core/session'
import { appSettings } from '@/core/settings'
import { checkClipboardShareCode } from '@/core/shareCode'
import { globalStore } from '@/core/store'
import { keepTrying } from '@/core/timing'
import { getToken, onSignInElsewhere } from '@/core/tokens'
import { hasUnsentMessages } from '@/core/unsentMessages'
import { installLoginGuard } from './guard'
import { followLaunchArguments } from './shareLinks'
import { playForLocalPlatform } from './standIns'

/** Whichever page is open, a start without an answer is made up for, and chat messages that wait for the line go out. */
async function keepUp() {
  await retryUser(false)
  if (loadedUser.state.value === 'failed') throw new Error('It is not known who is there')
  if (hasUnsentMessages()) await (await import('@/components/chat/delivery')).deliverUnsent()
}

let stopGuard = () => {}
/** Undo what the start has set up. */
let stops: (() => void)[] = []

/** Before the first page opens. The guard stays for as long as there are pages. */
export function launchApp() {
  playForLocalPlatform()
  stopGuard()
  stopGuard = installLoginGuard()
  document.addEventListener('visibilitychange', showWhenVisible)
  stops.push(() => document.removeEventListener('visibilitychange', showWhenVisible))
}

/** After so long out of sight the message connection may be dead, though it still seems to stand. A locked iPhone takes seconds. */
const longSleep = () => (systemInfo().platform === 'ios' ? 3000 : 60_000)
let hiddenAt = Infinity

function showWhenVisible() {
  if (document.hidden) {
    hiddenAt = Date.now()
    return
  }
  if (Date.now() - hiddenAt > longSleep()) closeSocket()
  hiddenAt = Infinity
  showApp()
}

/** At the start and on every return to the front. */
function showApp() {
  void followClipboard()
  followLaunchArguments()
}

/** A page gets the focus a moment after it shows, and only then may it read the clipboard. */
const waitForFocus = () =>
  new Promise<unknown>((resolve) => {
    if (document.hasFocus()) resolve(null)
    else window.addEventListener('focus', resolve, { once: true })
  })

async function followClipboard() {
  // A browser that has not given leave would ask the person every time.
  if (!(await canReadClipboardSilently())) return
  await waitForFocus()
  await checkClipboardShareCode(await readClipboard())
}

function countStoreMessage() {
  globalStore.shop.setUnReadMsg(globalStore.shop.unReadMsg + 1)
}

function followNetwork(isConnected: boolean) {
  if (!isConnected) return
  // The connection belongs to the line before.
  closeSocket()
  nav.retry()
}

function startAnew() {
  // On a slow line the page stays for seconds: what is sent from it would go out in the name of who is there now.
  openMask()
  location.reload()
}

/** Once the first page stands. */
export function mountApp() {
  showApp()
  stops.push(onNetworkChange(({ isConnected }) => bus.emit('netWorkStatusChange', isConnected)))
  bus.on('netWorkStatusChange', followNetwork)
  stops.push(() => bus.off('netWorkStatusChange', followNetwork))
  stops.push(nav.retryEverywhere(retryUser))
  setSocketRole('')
  void openSocket(appSettings.wsUrl, getToken())
  void loadUser()
  // All tabs of a browser share the login: this one must not go on showing and hearing the user before.
  stops.push(onSignInElsewhere(startAnew))
  globalStore.appPlatform = systemInfo()
  stops.push(keepTrying(keepUp))
  bus.on('receiveStoreMsg', countStoreMessage)
  stops.push(() => bus.off('receiveStoreMsg', countStoreMessage))
}

export function destroyApp() {
  stopSocket()
  stops.forEach((stop) => stop())
  stops = []
}
