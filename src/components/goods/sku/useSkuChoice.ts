import { computed, ref, shallowRef, watch } from 'vue'
import type { Sku } from '@/api/goods'
import { isSameId, type Id } from '@/core/request'
import {
  canChoose,
  findFirstSku,
  findSku,
  isSoldOut,
  pictureOfValue,
  readChoice,
  specificationsOf,
  withValue,
  type SkuChoice,
  type SkuGoods,
} from './skuChoice'

export interface SkuChoiceStart {
  goods: (SkuGoods & { id: Id; pic?: string }) | null | undefined
  /** The `properties` of the SKU to start with. */
  properties?: string
  count?: number
}

export interface ShownValue {
  id: Id
  name: string
  isChosen: boolean
  isDisabled: boolean
  /** Only set for values of the first specification. */
  picture?: string
}

export interface ShownSpecification {
  id: Id
  name: string
  values: ShownValue[]
}

/** The state of a specification popup: the selected values, the SKU and the quantity. */
export function useSkuChoice(start: () => SkuChoiceStart, onChosen: (sku: Sku) => void) {
  const skus = computed(() => start().goods?.skuList ?? [])
  const tree = computed(() => (start().goods?.skuTree ? specificationsOf(start().goods!) : []))
  const choice = shallowRef<SkuChoice>([])
  const chosenSku = shallowRef<Sku>()
  const count = ref(1)
  const stock = computed(() => chosenSku.value?.actualStocks ?? 0)

  function chooseSku(sku: Sku | undefined) {
    if (!sku || !(sku.actualStocks >= count.value)) return
    chosenSku.value = sku
    onChosen(sku)
  }

  /** Starts again with the SKU that has these `properties`, or else with the first in stock. */
  function startWith(properties?: string) {
    chosenSku.value = undefined
    const first = findFirstSku(skus.value, properties)
    choice.value = readChoice(tree.value, properties || first?.properties)
    // The stock may be lower than the quantity in the cart, or than the one chosen before.
    if (first && first.actualStocks > 0) count.value = Math.min(count.value, first.actualStocks)
    chooseSku(first)
  }
  watch(
    () => start().goods,
    (goods, before) => {
      const { properties, count: startCount } = start()
      if (startCount || !isSameId(goods?.id, before?.id)) count.value = startCount || 1
      startWith(properties)
    },
    { immediate: true },
  )

  const specifications = computed<ShownSpecification[]>(() =>
    tree.value.map(({ id, name, children }, index) => ({
      id,
      name,
      values: children.map((value) => {
        const isChosen = isSameId(choice.value[index], value.id)
        return {
          id: value.id,
          name: value.name,
          isChosen,
          // A selected value stays enabled if the quantity exceeds the stock, but not if it is sold out.
          isDisabled: isChosen
            ? isSoldOut(skus.value, tree.value, index, value.id)
            : !canChoose(skus.value, tree.value, choice.value, index, value.id, count.value),
          picture: index === 0 ? pictureOfValue(skus.value, tree.value, value.id) : undefined,
        }
      }),
    })),
  )

  function chooseValue(index: number, value: ShownValue) {
    if (value.isDisabled) return
    choice.value = withValue(choice.value, index, value.id)
    chooseSku(findSku(skus.value, tree.value, choice.value))
  }

  return { skus, specifications, chosenSku, stock, count, startWith, chooseSku, chooseValue }
}
