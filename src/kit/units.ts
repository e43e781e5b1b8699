/** Sizes that scale with the app's column, as the `rpx` unit does in style blocks: 750 to its width. */

/** `rpx(20)` as a CSS length, for inline styles. */
export const rpx = (size: number) => `${size / 100}rem`

/**
 * The size in CSS pixels at the present width of the column. The computed font size of the root doesn't tell: where
 * people have set large letters, it has grown with them, while a `rem` has not. Many phones are 411.43 pixels wide, which
 * `clientWidth` rounds.
 */
export const rpxToPx = (size: number) => (size * Math.min(document.documentElement.getBoundingClientRect().width || 375, 480)) / 750

/** 1.3 where people have set their phone's letters to 130 percent, for boxes of a fixed height that must hold them. */
export function letterScale() {
  const rootSize = parseFloat(getComputedStyle(document.documentElement).fontSize) || 0
  return Math.max(1, Math.round((100 * rootSize) / rpxToPx(100)) / 100)
}
