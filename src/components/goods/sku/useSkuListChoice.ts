import { computed, ref, shallowRef, watch } from 'vue'
import type { Sku } from '@/api/goods'
import { isSameId } from '@/core/request'
import { findByProperties } from './skuChoice'
import type { ShownSpecification, ShownValue, SkuChoiceStart } from './useSkuChoice'

/**
 * The state of a popup that lists the SKUs instead of their specifications. Any SKU in stock can be selected. The quantity stays
 * until other goods are shown.
 */
export function useSkuListChoice(start: () => SkuChoiceStart, onChosen?: (sku: Sku) => void) {
  const skus = computed(() => start().goods?.skuList ?? [])
  const chosenSku = shallowRef<Sku>()
  const count = ref(1)
  const stock = computed(() => chosenSku.value?.actualStocks ?? 0)

  function chooseSku(sku: Sku | undefined) {
    if (!sku || !Number(sku.actualStocks)) return
    chosenSku.value = sku
    onChosen?.(sku)
  }

  /** Starts again with the SKU that has these `properties`, or else with the first one. */
  function startWith(properties?: string) {
    chosenSku.value = undefined
    chooseSku(properties ? findByProperties(skus.value, properties) : skus.value[0])
  }
  watch(
    () => start().goods,
    (goods, before) => {
      if (!isSameId(goods?.id, before?.id)) count.value = 1
      startWith(start().properties)
    },
    { immediate: true },
  )

  /** Presents the SKUs as the values of a single specification. */
  const specifications = computed<ShownSpecification[]>(() => {
    const values = skus.value.map((sku) => ({
      id: sku.id,
      name: sku.skuName,
      isChosen: sku === chosenSku.value,
      isDisabled: !Number(sku.actualStocks),
      picture: sku.pic || start().goods?.pic,
    }))
    return values.length ? [{ id: 'unit', name: '规格', values }] : []
  })
  const chooseValue = (_: number, { id }: ShownValue) => chooseSku(skus.value.find((sku) => sku.id === id))

  return { skus, specifications, chosenSku, stock, count, startWith, chooseSku, chooseValue }
}
