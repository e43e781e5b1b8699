import { shallowRef, watch } from 'vue'
import type { BasketAddition, BasketItem } from '@/api/basket'
import { addWarehouseBasketItem, delWarehouseBasketItems, listWarehouseBasket, updateWarehouseBasketItem } from '@/api/warehouse'
import { showAdded } from '@/components/goods/sku/purchase'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf, succeeds, type ApiResponse, type Id } from '@/core/request'
import { getToken } from '@/core/tokens'
import { onPageReturn } from '@/kit/page'
import { countGoods, withoutRow, type WarehouseBasket } from './warehouseBasket'

/** The user's basket at one warehouse. A new quantity is shown at once, and then replaced by the server's latest reply. */
export function useWarehouseBasket(shopId: () => Id | undefined) {
  const groups = shallowRef<WarehouseBasket>([])
  /** Changes that are still being sent. A basket that loads meanwhile may be outdated, and is ignored. */
  const changes = new Set<Promise<boolean>>()

  const loaded = useRetriedLoad(async (isLatest) => {
    const id = shopId()
    if (!id || !getToken()) return true
    const found = await dataOf(listWarehouseBasket({ shopId: id }))
    if (isLatest() && !changes.size && found !== undefined) groups.value = found ?? []
    return found !== undefined
  })
  const { load } = loaded
  watch(shopId, load, { immediate: true })
  // An order removes its goods from the basket, so reload even if an earlier change is still pending.
  onPageReturn(() => {
    changes.clear()
    return load()
  })

  /** Sends a change. The basket reloads in the background after the last of several changes. */
  function send(change: Promise<ApiResponse>): Promise<boolean> {
    const sent = succeeds(change).then((isDone) => {
      changes.delete(sent)
      if (!changes.size) void load()
      return isDone
    })
    changes.add(sent)
    return sent
  }

  /** Before paying: waits for all pending changes, and reloads the basket. */
  async function reloadAfterChanges() {
    await Promise.all(changes)
    await load()
  }

  async function add(addition: BasketAddition) {
    if (await send(addWarehouseBasketItem(addition))) showAdded()
  }

  async function changeCount(row: BasketItem, basketCount: number) {
    row.basketCount = basketCount
    // A new array, because computed values would not notice a change in the same one.
    groups.value = [...groups.value]
    await send(updateWarehouseBasketItem({ basketId: row.basketId, basketCount, skuId: row.skuId }))
  }

  /** Resolves with true if the server has removed the row. */
  async function remove(basketId: Id): Promise<boolean> {
    const isGone = await send(delWarehouseBasketItems({ ids: [basketId] }))
    // Remove it at once, because whatever is shown can be paid for.
    if (isGone) groups.value = withoutRow(groups.value, basketId)
    return isGone
  }

  return { groups, loaded, countOf: (prodId: Id) => countGoods(groups.value, prodId), reloadAfterChanges, add, changeCount, remove }
}
