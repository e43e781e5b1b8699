/**
 * Finds the SKU for a choice of values, one for each specification. These are plain functions, shared by all specification
 * popups.
 */
import type { ProductDetail, Sku, SkuSpecification } from '@/api/goods'
import { isSameId, type Id } from '@/core/request'

export type SkuGoods = Pick<ProductDetail, 'skuList' | 'skuTree'>

/** Ids of the selected values as text, in the order of the specifications; undefined where none is selected. */
export type SkuChoice = readonly (string | undefined)[]

/** Splits the `properties` of a SKU, such as "12:31;13:40;", into pairs of specification id and value id. */
const readPairs = (properties = '') =>
  properties
    .split(';')
    .filter(Boolean)
    .map((pair) => pair.split(':') as [specificationId: string, valueId: string])

/** The SKU's value for each specification. `properties` may list them in any order. */
function valuesOf(tree: readonly SkuSpecification[], properties?: string): SkuChoice {
  const pairs = new Map(readPairs(properties))
  return tree.map(({ id }) => pairs.get(String(id)))
}

/**
 * The specifications in the order of the first SKU's `properties`. Those that do not appear there are left out, because the SKUs
 * do not depend on them.
 */
export function specificationsOf({ skuList, skuTree }: SkuGoods): SkuSpecification[] {
  const order = readPairs(skuList?.[0]?.properties).map(([id]) => id)
  return order.flatMap((id) => skuTree.find((specification) => isSameId(specification.id, id)) ?? [])
}

/** Finds the SKU with these `properties`, in whatever order the pairs are. */
export function findByProperties(skus: readonly Sku[], properties: string) {
  const sort = (key = '') => key.split(';').filter(Boolean).sort().join(';')
  return skus.find((sku) => sort(sku.properties) === sort(properties))
}

/** The SKU to select at first: the one with the given `properties`, or else the first in stock. */
export const findFirstSku = (skus: readonly Sku[], properties?: string) =>
  properties ? findByProperties(skus, properties) : skus.find(({ actualStocks }) => actualStocks > 0)

/** The values listed in `properties`, if the goods still have them. */
export const readChoice = (tree: readonly SkuSpecification[], properties?: string): SkuChoice =>
  valuesOf(tree, properties).map((valueId, index) => (tree[index]!.children.some(({ id }) => isSameId(id, valueId)) ? valueId : undefined))

/** The SKU with exactly the selected values; undefined while one is missing. */
export const findSku = (skus: readonly Sku[], tree: readonly SkuSpecification[], choice: SkuChoice) =>
  skus.find(({ properties }) => valuesOf(tree, properties).every((id, index) => id !== undefined && id === choice[index]))

export const withValue = (choice: SkuChoice, index: number, valueId: Id | undefined): SkuChoice =>
  choice.map((chosen, other) => (other === index ? valueId?.toString() : chosen))

export const isSoldOut = (skus: readonly Sku[], tree: readonly SkuSpecification[], index: number, valueId: Id) =>
  !skus.some(({ properties, actualStocks }) => actualStocks > 0 && isSameId(valuesOf(tree, properties)[index], valueId))

/** Whether a SKU with enough stock combines this value with those selected for the other specifications. */
export function canChoose(
  skus: readonly Sku[],
  tree: readonly SkuSpecification[],
  choice: SkuChoice,
  index: number,
  valueId: Id,
  count: number,
): boolean {
  const wanted = withValue(choice, index, valueId)
  return skus.some(({ properties, actualStocks }) => {
    const ids = valuesOf(tree, properties)
    return Number(actualStocks) >= count && wanted.every((id, at) => id === undefined || id === ids[at])
  })
}

/** The picture for a value of the first specification: that of its SKU with the first value of every other specification. */
export const pictureOfValue = (skus: readonly Sku[], tree: readonly SkuSpecification[], valueId: Id) =>
  findSku(skus, tree, [String(valueId), ...tree.slice(1).map(({ children }) => children[0]?.id.toString())])?.pic
