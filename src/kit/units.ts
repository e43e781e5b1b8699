/** Sizes that scale with the app's column, as the `rpx` unit does in style blocks: 750 to its width. */

/** `rpx(20)` as a CSS length, for inline styles. */
export const rpx = (size: number) => `${size / 100}rem`

/** The size in CSS pixels at the present width of the column. */
export const rpxToPx = (size: number) => (size / 100) * (parseFloat(getComputedStyle(document.documentElement).fontSize) || 50)
