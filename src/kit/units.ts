/** Sizes that scale with the width of the app's column, like `rpx` in style blocks: 750 is the full width. */

/** Converts `rpx` to a CSS length, for inline styles. */
export const rpx = (size: number) => `${size / 100}rem`

/**
 * Converts `rpx` to CSS pixels at the current width of the column. The computed font size of the root can't be used, because it
 * grows with the phone's text size, while a `rem` doesn't. Nor can `clientWidth`, which rounds widths such as 411.43.
 */
export const rpxToPx = (size: number) => (size * Math.min(document.documentElement.getBoundingClientRect().width || 375, 480)) / 750

/** Returns 1.3 if the phone's text size is set to 130 percent, for boxes of a fixed height that must hold the text. */
export function textScale() {
  const rootSize = parseFloat(getComputedStyle(document.documentElement).fontSize) || 0
  return Math.max(1, Math.round((100 * rootSize) / rpxToPx(100)) / 100)
}
