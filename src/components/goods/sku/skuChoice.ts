/**
 * From a choice of values, one for each specification, to the stock-keeping unit that it means. Plain functions:
 * every specification popup stands on them, whatever it looks like.
 */
import type { ProductDetail, Sku, SkuSpecification } from '@/api/goods'
import { isSameId, type Id } from '@/core/request'

export type SkuGoods = Pick<ProductDetail, 'skuList' | 'skuTree'>

/** The ids of the chosen values as texts, in the order of the specifications; undefined where none is chosen. */
export type SkuChoice = readonly (string | undefined)[]

/** A unit's `properties` "12:31;13:40;" as pairs of a specification's and a value's id. */
const readPairs = (properties = '') =>
  properties
    .split(';')
    .filter(Boolean)
    .map((pair) => pair.split(':') as [specificationId: string, valueId: string])

/** The value that a unit has for each specification. Its key may name them in any order. */
function valuesOf(tree: readonly SkuSpecification[], properties?: string): SkuChoice {
  const pairs = new Map(readPairs(properties))
  return tree.map(({ id }) => pairs.get(String(id)))
}

/** The specifications in the order of the units' keys. One that no unit names is left out: nothing depends on it. */
export function specificationsOf({ skuList, skuTree }: SkuGoods): SkuSpecification[] {
  const order = readPairs(skuList?.[0]?.properties).map(([id]) => id)
  return order.flatMap((id) => skuTree.find((specification) => isSameId(specification.id, id)) ?? [])
}

/** The unit with a key, whatever order its pairs are in. */
export function findByKey(skus: readonly Sku[], properties: string) {
  const sort = (key = '') => key.split(';').filter(Boolean).sort().join(';')
  return skus.find((sku) => sort(sku.properties) === sort(properties))
}

/** The unit that a popup shows first: that of the given key, or else the first in stock. */
export const findFirstSku = (skus: readonly Sku[], properties?: string) =>
  properties ? findByKey(skus, properties) : skus.find(({ actualStocks }) => actualStocks > 0)

/** The values that a key names, as far as the goods still have them. */
export const readChoice = (tree: readonly SkuSpecification[], properties?: string): SkuChoice =>
  valuesOf(tree, properties).map((valueId, place) => (tree[place]!.children.some(({ id }) => isSameId(id, valueId)) ? valueId : undefined))

/** The unit that has exactly the chosen values; undefined while one is missing. */
export const findSku = (skus: readonly Sku[], tree: readonly SkuSpecification[], choice: SkuChoice) =>
  skus.find(({ properties }) => valuesOf(tree, properties).every((id, place) => id !== undefined && id === choice[place]))

export const withValue = (choice: SkuChoice, place: number, valueId: Id | undefined): SkuChoice =>
  choice.map((chosen, other) => (other === place ? valueId?.toString() : chosen))

export const isSoldOut = (skus: readonly Sku[], tree: readonly SkuSpecification[], place: number, valueId: Id) =>
  !skus.some(({ properties, actualStocks }) => actualStocks > 0 && isSameId(valuesOf(tree, properties)[place], valueId))

/** Whether some unit with enough stock has this value together with those chosen for the other specifications. */
export function canChoose(
  skus: readonly Sku[],
  tree: readonly SkuSpecification[],
  choice: SkuChoice,
  place: number,
  valueId: Id,
  count: number,
): boolean {
  const wanted = withValue(choice, place, valueId)
  return skus.some(({ properties, actualStocks }) => {
    const ids = valuesOf(tree, properties)
    return Number(actualStocks) >= count && wanted.every((id, at) => id === undefined || id === ids[at])
  })
}

/** The picture that stands for a value of the first specification: that of its unit with the first of all other values. */
export const pictureOfValue = (skus: readonly Sku[], tree: readonly SkuSpecification[], valueId: Id) =>
  findSku(skus, tree, [String(valueId), ...tree.slice(1).map(({ children }) => children[0]?.id.toString())])?.pic
