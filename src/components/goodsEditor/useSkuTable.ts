import { computed, nextTick, ref, type Ref } from 'vue'
import type { ProdProp, SellerSku } from '@/api/storeGoods'
import type { Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import {
  buildRows,
  readNames,
  readSkuList,
  toggleValue,
  writeSkuList,
  type ChosenSpecification,
  type KnownUnits,
  type Pair,
  type SkuRow,
  type SkuRules,
} from './skuTable'

interface TableGoods {
  prodId?: Id
  prodName?: string
  skuList?: readonly SellerSku[]
}

const byNumber = (a: string, b: string) => Number(a) - Number(b)

/** A table of units in the seller's hands: what it can be made of, what has been chosen, and its rows. */
export function useSkuTable(specifications: Readonly<Ref<ProdProp[] | undefined>>, rules: SkuRules) {
  const names = computed(() => readNames(specifications.value ?? []))
  const known: KnownUnits = new Map()
  const rows = ref<SkuRow[]>([])
  const chosen = ref<ChosenSpecification[]>([])
  /** The goods properties whose values are in sight. Those that are not keep their chosen values. */
  const open = ref<string[]>([])
  /** Colours come into sight once they are tapped. */
  const tapped = ref(new Set<string>())

  const isColour = (propId: string) => Number(names.value.specification(propId)?.isColor) === 1
  const shown = computed(() => open.value.filter((propId) => tapped.value.has(propId) || !isColour(propId)))
  const chosenValue = ({ propId, valueId }: Pair) =>
    chosen.value.find((specification) => specification.propId === propId)?.values.find((value) => value.valueId === valueId)
  const build = () => (rows.value = buildRows(chosen.value, rules, known))

  return {
    names,
    rows,
    shown,
    chosenValue,
    hasUnits: computed(() => !!rows.value[0]?.pairs.length),

    read({ prodId, skuList }: TableGoods) {
      tapped.value.clear()
      const table = readSkuList(skuList, !!prodId, rules, known)
      rows.value = table.rows
      chosen.value = table.chosen
      open.value = table.chosen.map(({ propId }) => propId)
    },
    write: (goods: TableGoods) => writeSkuList(rows.value, goods, rules, names.value),

    toggleSpecification(propId: string) {
      if (shown.value.includes(propId)) open.value = open.value.filter((other) => other !== propId)
      else {
        tapped.value.add(propId)
        open.value = [...open.value.filter((other) => other !== propId), propId].sort(byNumber)
      }
      build()
    },
    toggleValue(pair: Pair) {
      chosen.value = toggleValue(chosen.value, pair)
      build()
    },

    /** The catalogue's values, and chosen ones that have gone from it: they can only be dropped. */
    valuesOf(propId: string): Pair[] {
      const listed = names.value.specification(propId)?.prodPropValueList.map(({ valueId }) => String(valueId)) ?? []
      const gone =
        chosen.value.find((specification) => specification.propId === propId)?.values.filter(({ valueId }) => !listed.includes(valueId)) ??
        []
      return [...listed, ...gone.map(({ valueId }) => valueId)].map((valueId) => ({ propId, valueId }))
    },
  }
}
export type SkuTableState = ReturnType<typeof useSkuTable>

/** For the button that saves the table: from then on wrong units are marked, and `show` leads to the first of them. */
export function useSkuCheck(rows: Readonly<Ref<SkuRow[]>>, isWrong: (row: SkuRow) => boolean, show: (index: number) => void) {
  const isChecked = ref(false)
  function check(): boolean {
    isChecked.value = true
    const wrong = rows.value.findIndex(isWrong)
    if (wrong < 0) return true
    toast('请完整且正确地填写规格配置信息！')
    void nextTick(() => show(wrong))
    return false
  }
  return { check, isMarked: (row: SkuRow) => isChecked.value && isWrong(row) }
}
