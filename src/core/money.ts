/** Exact decimal arithmetic for amounts, ratios and counts, which the servers send as numbers or as texts. */
import Big from 'big.js'

export type Decimal = number | string | null | undefined

/** Anything that is not a number, such as a half-typed value, counts as 0. */
function toBig(value: Decimal): Big {
  try {
    return new Big(value ?? 0)
  } catch {
    return new Big(0)
  }
}

export const addDecimal = (a: Decimal, b: Decimal): number => toBig(a).plus(toBig(b)).toNumber()

export const subtractDecimal = (a: Decimal, b: Decimal): number => toBig(a).minus(toBig(b)).toNumber()

/** With `decimals` the product is rounded to that many decimals, halves up. */
export function multiplyDecimal(a: Decimal, b: Decimal, decimals?: number): number {
  const product = toBig(a).times(toBig(b))
  return (decimals === undefined ? product : product.round(decimals, Big.roundHalfUp)).toNumber()
}

/** A division by 0 gives 0. */
export function divideDecimal(a: Decimal, b: Decimal): number {
  const divisor = toBig(b)
  return divisor.eq(0) ? 0 : toBig(a).div(divisor).toNumber()
}
