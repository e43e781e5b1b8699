export interface SystemInfo {
  platform: 'ios' | 'android' | 'other'
  screenWidth: number
  screenHeight: number
  /** Width of the app's column, which is narrower than the window on wide screens. */
  windowWidth: number
  windowHeight: number
  /** Height in CSS pixels of the status bar that lies over the page; 0 in a browser. */
  statusBarHeight: number
  safeAreaBottom: number
  pixelRatio: number
}

function platformOf({ userAgent, maxTouchPoints }: Navigator): SystemInfo['platform'] {
  if (/android/i.test(userAgent)) return 'android'
  // An iPad identifies as a Macintosh, but has a touchscreen.
  if (/iphone|ipad|ipod/i.test(userAgent) || (/macintosh/i.test(userAgent) && maxTouchPoints > 1)) return 'ios'
  return 'other'
}

function readInset(side: 'top' | 'bottom'): number {
  const probe = document.createElement('div')
  probe.style.cssText = `position:fixed;visibility:hidden;height:env(safe-area-inset-${side},0px)`
  document.body.append(probe)
  const height = probe.offsetHeight
  probe.remove()
  return height
}

/** Sizes are only read on access, because reading one makes the browser lay out the whole app. */
export const systemInfo = (): SystemInfo => ({
  platform: platformOf(navigator),
  screenWidth: screen.width,
  screenHeight: screen.height,
  pixelRatio: window.devicePixelRatio || 1,
  get windowWidth() {
    return document.getElementById('app')?.clientWidth || window.innerWidth
  },
  get windowHeight() {
    return window.innerHeight
  },
  get statusBarHeight() {
    return readInset('top')
  },
  get safeAreaBottom() {
    return readInset('bottom')
  },
})
