/** Amounts are kept in whole cents, so that sums are exact. */
export type Cents = number

export const toCents = (yuan: number | string): Cents => Math.round(Number(yuan) * 100) || 0

/** As the app reads it: "12.50". */
export const toYuan = (cents: Cents) => (cents / 100).toFixed(2)

export const sumOf = <T>(list: Iterable<T>, toNumber: (item: T) => number): number => {
  let sum = 0
  for (const item of list) sum += toNumber(item)
  return sum
}

/** Splits an amount by weight. The parts always add up to the whole. */
export function splitByWeight(whole: Cents, weights: number[]): Cents[] {
  const total = sumOf(weights, (weight) => weight)
  let weightSoFar = 0
  let sharedSoFar = 0
  return weights.map((weight) => {
    weightSoFar += weight
    const upToHere = total ? Math.round((whole * weightSoFar) / total) : 0
    const part = upToHere - sharedSoFar
    sharedSoFar = upToHere
    return part
  })
}
