import { computed, ref, shallowRef, watch } from 'vue'
import type { Sku } from '@/api/goods'
import { isSameId } from '@/core/request'
import { findByKey } from './skuChoice'
import type { ShownSpecification, ShownValue, SkuChoiceStart } from './useSkuChoice'

/**
 * The state of a popup that shows every unit as it is, not by its specifications. Whatever is in stock can be chosen;
 * the count stays as it was wanted of these goods.
 */
export function useUnitChoice(start: () => SkuChoiceStart, onChosen?: (sku: Sku) => void) {
  const skus = computed(() => start().goods?.skuList ?? [])
  const chosenSku = shallowRef<Sku>()
  const count = ref(1)
  const stock = computed(() => chosenSku.value?.actualStocks ?? 0)

  function chooseSku(sku: Sku | undefined) {
    if (!sku || !Number(sku.actualStocks)) return
    chosenSku.value = sku
    onChosen?.(sku)
  }

  /** Begins anew with the unit of a key, or else with the first. */
  function startWith(properties?: string) {
    chosenSku.value = undefined
    chooseSku(properties ? findByKey(skus.value, properties) : skus.value[0])
  }
  watch(
    () => start().goods,
    (goods, before) => {
      if (!isSameId(goods?.id, before?.id)) count.value = 1
      startWith(start().properties)
    },
    { immediate: true },
  )

  /** The units stand as the values of one specification. */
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
