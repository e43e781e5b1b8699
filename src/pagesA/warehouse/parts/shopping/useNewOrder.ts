import { computed, reactive } from 'vue'
import type { BasketGroup, BasketItem, BuyItem } from '@/api/basket'
import {
  listWarehouseBasket,
  submitWarehouseOrder,
  updateWarehouseBasketItem,
  type PickupPerson,
  type WarehouseBasketShop,
} from '@/api/warehouse'
import { showStockLimit } from '@/components/goods/sku/purchase'
import { totalOf, type WarehouseBasket } from '@/components/goods/warehouse/warehouseBasket'
import { useCheckoutRetry } from '@/components/orders/checkoutOrders'
import { useBusy } from '@/core/busy'
import { draftKeys } from '@/core/drafts'
import { deepClone } from '@/core/format'
import { useLoaded } from '@/core/loaded'
import { isOk, succeeds, needList, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { storage } from '@/kit/storage'

/** Passed by the page of a warehouse, or by the page of its goods. */
export interface WarehouseHandOver {
  basketList: WarehouseBasket
  shopButList: BuyItem[]
}

/** Storage key for the id of the warehouse. After a reload, its basket is loaded from the server. */
const SHOP_KEY = draftKeys.warehouseOrder

type Group = BasketGroup<BasketItem, WarehouseBasketShop>

/** Turns the basket of a warehouse into an order. Only one request is sent at a time. */
export function useNewOrder(payload: WarehouseHandOver | undefined) {
  let handedGroup = payload?.basketList[0]
  if (handedGroup) storage.set(SHOP_KEY, handedGroup.shop.id)

  /** The counts on the server, by `basketId`. */
  const savedCounts = new Map<Id, number>()
  async function loadGroup(): Promise<Group | undefined> {
    const shopId = storage.get<Id>(SHOP_KEY)
    if (handedGroup || !shopId) return handedGroup
    const [group] = await needList(listWarehouseBasket({ shopId }), { showErrors: true })
    return group
  }
  const loaded = useLoaded(async () => {
    const found = await loadGroup()
    handedGroup = undefined
    if (!found) return undefined
    const group = reactive(deepClone(found)) as Group
    for (const { basketId, basketCount } of group.baskets) savedCounts.set(basketId, basketCount)
    return group
  })
  const rows = computed(() => loaded.data.value?.baskets ?? [])
  const total = computed(() => (loaded.data.value ? totalOf([loaded.data.value]) : '0'))

  const { placeOrder, gotNoReply } = useCheckoutRetry(submitWarehouseOrder, 'warehouse')

  /** Sends quick taps as one change. If the server refuses a count, it is reset. */
  async function saveCounts() {
    // Placing the order may already have removed its goods from the basket.
    if (gotNoReply()) return
    for (const row of rows.value) {
      const { basketId, skuId, basketCount } = row
      if (basketCount === savedCounts.get(basketId)) continue
      if (await succeeds(updateWarehouseBasketItem({ basketId, basketCount, skuId }))) savedCounts.set(basketId, basketCount)
      else row.basketCount = savedCounts.get(basketId)!
    }
  }
  let saving = Promise.resolve()

  function changeCount(row: BasketItem, by: 1 | -1) {
    const stock = Number(row.sku?.actualStocks ?? 0)
    if (by > 0 && row.basketCount >= stock) return showStockLimit(stock)
    if (by < 0 && row.basketCount <= 1) return
    row.basketCount = Number(row.basketCount) + by
    saving = saving.then(saveCounts)
  }

  /** Resolves with the number of the order. */
  const [submit, isSubmitting] = useBusy(async (findPerson: () => Promise<PickupPerson | undefined>) => {
    const person = await findPerson()
    if (!person?.phone) return void toast('请填写提货人')
    const seen = total.value
    await saving
    // A count was reset, so the user should see the new total first.
    if (seen !== total.value) return undefined
    const buyList = rows.value.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
    const receiverInfo = { pickupId: person.id, confirm_person: person.userName, confirm_phone: person.phone }
    const reply = await placeOrder({ buyList, receiverInfo })
    if (reply && !isOk(reply)) return void toast(reply.msg)
    return reply?.data?.orderNumber
  })

  return { loaded, rows, total, changeCount, submit, isSubmitting }
}
