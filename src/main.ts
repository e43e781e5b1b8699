import '@/app/styles/base.css'
import { createOrvane } from '@/app/createOrvane'

createOrvane().mount('#app')

// On a desktop the mouse plays the finger: for pulling, swiping and pickers.
if (!('ontouchstart' in window)) void import('@vant/touch-emulator')
