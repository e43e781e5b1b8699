/** A random integer from `min` to `max`, both included. */
export const randomIntBetween = (min: number, max: number): number => Math.floor(Math.random() * (max - min + 1)) + min
