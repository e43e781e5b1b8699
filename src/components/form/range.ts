export interface Scale {
  min: number
  max: number
  step: number
}

export type Range = [low: number, high: number]

const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max)

/** Rounds to the nearest step, without floating-point errors: 3 steps of 0.1 are 0.3. */
const toStep = (value: number, { min, step }: Scale) => Number((min + Math.round((value - min) / step) * step).toFixed(6))

/** Fits both ends to the scale, at least one step apart. If they are too close, the end that has moved gives way. */
export function snapRange([low, high]: Range, [present]: Range, scale: Scale): Range {
  const { min, max, step } = scale
  const from = clamp(toStep(low, scale), min, max - step)
  const to = clamp(toStep(high, scale), min + step, max)
  if (from < to) return [from, to]
  return from === present ? [from, toStep(from + step, scale)] : [toStep(to - step, scale), to]
}

/** Fits one thumb to the scale, wherever the other one is. */
export const snapThumb = (value: number, scale: Scale) => clamp(toStep(clamp(value, scale.min, scale.max), scale), scale.min, scale.max)

export const inOrder = ([a, b]: Range): Range => (a <= b ? [a, b] : [b, a])

/** Values marked below the track: about five equal intervals, and always both ends. */
export function listTicks(scale: Scale): number[] {
  const { min, max, step } = scale
  const gap = Math.ceil((max - min) / step / 5) * step
  const ticks = Array.from({ length: Math.floor((max - min) / gap) + 1 }, (_, index) => toStep(min + index * gap, scale))
  return ticks.at(-1) === max ? ticks : [...ticks, max]
}
