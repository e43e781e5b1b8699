import '@/app/styles/base.css'
import { whenIdle } from '@/core/timing'
import { createOrvane } from '@/app/createOrvane'
import { preloadPages, preloadPageTable } from '@/app/pageFiles'
import { guideFocus } from '@/kit/focus'
import { takeOpenWords } from '@/kit/keyboard'
import { mendLostPictures } from '@/kit/lostPictures'
import { guardStrayTaps } from '@/kit/strayTaps'
import { askForHome } from '@/pages/index/parts/firstReplies'

askForHome()
createOrvane().mount('#app')
guardStrayTaps()
guideFocus()
takeOpenWords()
mendLostPictures()

// The first page and its pictures go first.
addEventListener('load', () => whenIdle(preloadPageTable))
preloadPages()

// On a desktop the mouse plays the finger: for pulling, swiping and pickers.
if (!('ontouchstart' in window)) {
  void import('@vant/touch-emulator')
  void import('@/kit/mouseScroll').then(({ scrollByMouse }) => scrollByMouse())
}
