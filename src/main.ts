import '@/app/styles/base.css'
import { whenIdle } from '@/core/timing'
import { createOrvane } from '@/app/createOrvane'
import { preloadPages, preloadPageTable } from '@/app/pageFiles'
import { manageFocus } from '@/kit/focus'
import { autoCommitComposition } from '@/kit/keyboard'
import { reloadFailedImages } from '@/kit/failedImages'
import { guardStrayTaps } from '@/kit/strayTaps'
import { prefetchHome } from '@/pages/index/parts/homePrefetch'

prefetchHome()
createOrvane().mount('#app')
guardStrayTaps()
manageFocus()
autoCommitComposition()
reloadFailedImages()

// The first page and its pictures load first.
addEventListener('load', () => whenIdle(preloadPageTable))
preloadPages()

// On a desktop, the mouse acts as a finger: for pulling, swiping and pickers.
if (!('ontouchstart' in window)) {
  void import('@vant/touch-emulator')
  void import('@/kit/mouseScroll').then(({ scrollByMouse }) => scrollByMouse())
}
