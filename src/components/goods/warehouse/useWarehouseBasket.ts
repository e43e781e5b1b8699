import { shallowRef, watch } from 'vue'
import type { BasketAddition, BasketItem } from '@/api/basket'
import { addWarehouseBasketItem, delWarehouseBasketItems, listWarehouseBasket, updateWarehouseBasketItem } from '@/api/warehouse'
import { tellAdded } from '@/components/goods/sku/purchase'
import { latestOnly } from '@/core/latest'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf, isTaken, type Id } from '@/core/request'
import { getToken } from '@/core/tokens'
import { onPageReturn } from '@/kit/page'
import { countGoods, withoutRow, type WarehouseBasket } from './warehouseBasket'

/** The user's basket at one warehouse. A count changes on the screen at once; then the server's newest answer holds. */
export function useWarehouseBasket(shopId: () => Id | undefined) {
  const groups = shallowRef<WarehouseBasket>([])
  /** A reply that a later change has overtaken is dropped. */
  const begin = latestOnly()

  const loaded = useRetriedLoad(async () => {
    const id = shopId()
    if (!id || !getToken()) return true
    const isLatest = begin()
    const found = await dataOf(listWarehouseBasket({ shopId: id }))
    if (isLatest() && found !== undefined) groups.value = found ?? []
    return found !== undefined
  })
  const { load } = loaded
  watch(shopId, load, { immediate: true })
  // An order takes its goods out.
  onPageReturn(load)

  async function add(addition: BasketAddition) {
    if (!(await isTaken(addWarehouseBasketItem(addition)))) return
    tellAdded()
    await load()
  }

  async function changeCount(row: BasketItem, basketCount: number) {
    row.basketCount = basketCount
    // A new list: what is reckoned from it would not notice the same one.
    groups.value = [...groups.value]
    const isLatest = begin()
    await isTaken(updateWarehouseBasketItem({ basketId: row.basketId, basketCount, skuId: row.skuId }))
    if (isLatest()) await load()
  }

  /** True when the server has taken it out. */
  async function remove(basketId: Id): Promise<boolean> {
    if (!(await isTaken(delWarehouseBasketItems({ ids: [basketId] })))) return false
    // At once: what is shown can be paid for.
    groups.value = withoutRow(groups.value, basketId)
    void load()
    return true
  }

  return { groups, loaded, countOf: (prodId: Id) => countGoods(groups.value, prodId), load, add, changeCount, remove }
}
