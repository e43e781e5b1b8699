import type { Plugin } from 'postcss'

/** In pixels, also on the narrowest phone. */
const SMALLEST_TEXT = 10
/** Where a size in `rpx` reaches it on a phone 320 px wide. */
const isTooSmall = (size: number) => (size / 750) * 320 < SMALLEST_TEXT

/**
 * Sizes in `rpx` (750 to the screen width) become `rem`: the root font size is the width of
 * the app's column divided by 7.5, so 100rpx are 1rem. No text gets too small to read.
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
