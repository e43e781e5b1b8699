import type { Plugin } from 'postcss'

/**
 * Sizes in `rpx` (750 to the screen width) become `rem`: the root font size is the width of
 * the app's column divided by 7.5, so 100rpx are 1rem.
 */
export function rpxUnits(): Plugin {
  return {
    postcssPlugin: 'rpx-units',
    Declaration(declaration) {
      if (!declaration.value.includes('rpx')) return
      declaration.value = declaration.value.replace(/(-?\d*\.?\d+)rpx\b/g, (_, size) => `${Number(size) / 100}rem`)
    },
  }
}
