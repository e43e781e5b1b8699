/// <reference types="vite/client" />
declare module '@vant/touch-emulator'

/** The same library without what live pictures don't need; it brings no types. */
declare module 'hls.js/light' {
  export { default } from 'hls.js'
}
