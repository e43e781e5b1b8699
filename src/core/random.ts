/** A whole number, each from `min` to `max` as likely as the others. */
export const randomIntBetween = (min: number, max: number): number => Math.floor(Math.random() * (max - min + 1)) + min
