import { computed, nextTick, ref, type Ref } from 'vue'
import type { ProdProp, SellerSku } from '@/api/storeGoods'
import type { Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import {
  buildRows,
  readNames,
  readSkuList,
  toggleValue,
  toKey,
  writeSkuList,
  type ChosenSpecification,
  type KnownSkus,
  type PropertyPair,
  type SkuRow,
  type SkuRules,
} from './skuTable'

interface TableGoods {
  prodId?: Id
  prodName?: string
  skuList?: readonly SellerSku[]
}

const byNumber = (a: string, b: string) => Number(a) - Number(b)

/** The state of a SKU table that a seller is editing: the available specifications, the selected values, and the rows. */
export function useSkuTable(specifications: Readonly<Ref<ProdProp[] | undefined>>, rules: SkuRules) {
  const names = computed(() => readNames(specifications.value ?? []))
  const known: KnownSkus = new Map()
  const rows = ref<SkuRow[]>([])
  const chosen = ref<ChosenSpecification[]>([])
  /** The expanded specifications. Collapsed ones keep their selected values. */
  const expanded = ref<string[]>([])
  /** Colour specifications are only shown once they have been tapped. */
  const tapped = ref(new Set<string>())

  const isColour = (propId: string) => Number(names.value.specification(propId)?.isColor) === 1
  const shown = computed(() => expanded.value.filter((propId) => tapped.value.has(propId) || !isColour(propId)))
  const chosenValue = ({ propId, valueId }: PropertyPair) =>
    chosen.value.find((specification) => specification.propId === propId)?.values.find((value) => value.valueId === valueId)
  /** SKUs keep what has been entered for them, even if a tap removes them and another one brings them back. */
  function rebuildRows() {
    for (const row of rows.value) known.set(toKey(row.pairs), row)
    rows.value = buildRows(chosen.value, rules, known)
  }

  return {
    names,
    rows,
    shown,
    chosenValue,
    hasCombinations: computed(() => !!rows.value[0]?.pairs.length),

    read({ prodId, skuList }: TableGoods) {
      tapped.value.clear()
      const table = readSkuList(skuList, !!prodId, rules, known)
      rows.value = table.rows
      chosen.value = table.chosen
      expanded.value = table.chosen.map(({ propId }) => propId)
    },
    write: (goods: TableGoods) => writeSkuList(rows.value, goods, rules, names.value),

    toggleSpecification(propId: string) {
      if (shown.value.includes(propId)) expanded.value = expanded.value.filter((other) => other !== propId)
      else {
        tapped.value.add(propId)
        expanded.value = [...expanded.value.filter((other) => other !== propId), propId].sort(byNumber)
      }
      rebuildRows()
    },
    toggleValue(pair: PropertyPair) {
      chosen.value = toggleValue(chosen.value, pair)
      rebuildRows()
    },

    /** The values in the catalogue, and selected ones that are gone from it. Those can only be removed. */
    valuesOf(propId: string): PropertyPair[] {
      const listed = names.value.specification(propId)?.prodPropValueList.map(({ valueId }) => String(valueId)) ?? []
      const gone =
        chosen.value.find((specification) => specification.propId === propId)?.values.filter(({ valueId }) => !listed.includes(valueId)) ??
        []
      return [...listed, ...gone.map(({ valueId }) => valueId)].map((valueId) => ({ propId, valueId }))
    },
  }
}
export type SkuTableState = ReturnType<typeof useSkuTable>

/** Checks the table before it is saved. From then on, invalid SKUs are marked. `show` scrolls to the first of them. */
export function useSkuCheck(rows: Readonly<Ref<SkuRow[]>>, isInvalid: (row: SkuRow) => boolean, show: (index: number) => void) {
  const isChecked = ref(false)
  function check(): boolean {
    isChecked.value = true
    const invalidIndex = rows.value.findIndex(isInvalid)
    if (invalidIndex < 0) return true
    toast('请完整且正确地填写规格配置信息！')
    void nextTick(() => show(invalidIndex))
    return false
  }
  return { check, isMarked: (row: SkuRow) => isChecked.value && isInvalid(row) }
}
