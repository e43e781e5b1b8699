import { shallowRef, watch } from 'vue'
import type { BasketAddition, BasketItem } from '@/api/basket'
import { addWarehouseBasketItem, delWarehouseBasketItems, listWarehouseBasket, updateWarehouseBasketItem } from '@/api/warehouse'
import { tellAdded } from '@/components/goods/sku/purchase'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf, isTaken, type ApiResponse, type Id } from '@/core/request'
import { getToken } from '@/core/tokens'
import { onPageReturn } from '@/kit/page'
import { countGoods, withoutRow, type WarehouseBasket } from './warehouseBasket'

/** The user's basket at one warehouse. A count changes on the screen at once; then the server's newest answer holds. */
export function useWarehouseBasket(shopId: () => Id | undefined) {
  const groups = shallowRef<WarehouseBasket>([])
  /** The changes on their way: a basket that comes meanwhile may be of before them, and is dropped. */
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
  // An order takes its goods out, also while an earlier change hangs.
  onPageReturn(() => {
    changes.clear()
    return load()
  })

  /** The basket follows the last of several changes, and nobody waits for it. */
  function send(change: Promise<ApiResponse>): Promise<boolean> {
    const sent = isTaken(change).then((isDone) => {
      changes.delete(sent)
      if (!changes.size) void load()
      return isDone
    })
    changes.add(sent)
    return sent
  }

  /** For who pays: the basket with all that was tapped before. */
  async function renew() {
    await Promise.all(changes)
    await load()
  }

  async function add(addition: BasketAddition) {
    if (await send(addWarehouseBasketItem(addition))) tellAdded()
  }

  async function changeCount(row: BasketItem, basketCount: number) {
    row.basketCount = basketCount
    // A new list: what is reckoned from it would not notice the same one.
    groups.value = [...groups.value]
    await send(updateWarehouseBasketItem({ basketId: row.basketId, basketCount, skuId: row.skuId }))
  }

  /** True when the server has taken it out. */
  async function remove(basketId: Id): Promise<boolean> {
    const isGone = await send(delWarehouseBasketItems({ ids: [basketId] }))
    // At once: what is shown can be paid for.
    if (isGone) groups.value = withoutRow(groups.value, basketId)
    return isGone
  }

  return { groups, loaded, countOf: (prodId: Id) => countGoods(groups.value, prodId), renew, add, changeCount, remove }
}
