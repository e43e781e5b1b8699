import type { Plugin } from 'postcss'

/** Minimum font size in px, also on the narrowest phone. */
const SMALLEST_TEXT = 10
/** Whether a font size in `rpx` falls below the minimum on a phone 320 px wide. */
const isTooSmall = (size: number) => (size / 750) * 320 < SMALLEST_TEXT

/**
 * Converts sizes in `rpx` (750 to the screen width) to `rem`: the root font size is the width of the app's column divided by 7.5,
 * so 100rpx are 1rem. Text never gets too small to read.
 */
export function rpxUnits(): Plugin {
  return {
    postcssPlugin: 'rpx-units',
    Declaration(declaration) {
      if (!declaration.value.includes('rpx')) return
      const isText = /^(font-size|--font(-\w+)?)$/.test(declaration.prop)
      declaration.value = declaration.value.replace(/(-?\d*\.?\d+)rpx\b/g, (_, size) => {
        const length = `${Number(size) / 100}rem`
        return isText && isTooSmall(Number(size)) ? `max(${length}, ${SMALLEST_TEXT}px)` : length
      })
    },
  }
}
