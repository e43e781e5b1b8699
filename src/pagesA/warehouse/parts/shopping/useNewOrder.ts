import { computed, reactive } from 'vue'
import type { BasketGroup, BasketItem, BuyItem } from '@/api/basket'
import {
  listWarehouseBasket,
  submitWarehouseOrder,
  updateWarehouseBasketItem,
  type PickupPerson,
  type WarehouseBasketShop,
} from '@/api/warehouse'
import { refuseCount } from '@/components/goods/sku/purchase'
import { totalOf, type WarehouseBasket } from '@/components/goods/warehouse/warehouseBasket'
import { useOneOrder } from '@/components/orders/earlierOrder'
import { useBusy } from '@/core/busy'
import { draftKeys } from '@/core/drafts'
import { deepClone } from '@/core/format'
import { useLoaded } from '@/core/loaded'
import { isOk, isTaken, needList, type Id } from '@/core/request'
import { toast } from '@/kit/feedback'
import { storage } from '@/kit/storage'

/** What the page of a warehouse or of its goods hands over. */
export interface WarehouseHandOver {
  basketList: WarehouseBasket
  shopButList: BuyItem[]
}

/** After a reload the server is asked for the basket of the warehouse that stands here. */
const SHOP_KEY = draftKeys.warehouseOrder

type Group = BasketGroup<BasketItem, WarehouseBasketShop>

/** The basket of a warehouse on its way to an order. Only one request at a time goes out for it. */
export function useNewOrder(handed: WarehouseHandOver | undefined) {
  let given = handed?.basketList[0]
  if (given) storage.set(SHOP_KEY, given.shop.id)

  /** The counts that the server has, by the rows' ids. */
  const savedCounts = new Map<Id, number>()
  async function findGroup(): Promise<Group | undefined> {
    const shopId = storage.get<Id>(SHOP_KEY)
    if (given || !shopId) return given
    const [group] = await needList(listWarehouseBasket({ shopId }), { tells: true })
    return group
  }
  const loaded = useLoaded(async () => {
    const found = await findGroup()
    given = undefined
    if (!found) return undefined
    const group = reactive(deepClone(found)) as Group
    for (const { basketId, basketCount } of group.baskets) savedCounts.set(basketId, basketCount)
    return group
  })
  const rows = computed(() => loaded.data.value?.baskets ?? [])
  const total = computed(() => (loaded.data.value ? totalOf([loaded.data.value]) : '0'))

  const { order, isLost } = useOneOrder(submitWarehouseOrder, 'warehouse')

  /** Quick taps are sent as one change. A count that the server does not take goes back. */
  async function saveCounts() {
    // An order takes its goods out of the basket.
    if (isLost()) return
    for (const row of rows.value) {
      const { basketId, skuId, basketCount } = row
      if (basketCount === savedCounts.get(basketId)) continue
      if (await isTaken(updateWarehouseBasketItem({ basketId, basketCount, skuId }))) savedCounts.set(basketId, basketCount)
      else row.basketCount = savedCounts.get(basketId)!
    }
  }
  let saving = Promise.resolve()

  function changeCount(row: BasketItem, by: 1 | -1) {
    const stock = Number(row.sku?.actualStocks ?? 0)
    if (by > 0 && row.basketCount >= stock) return refuseCount(stock)
    if (by < 0 && row.basketCount <= 1) return
    row.basketCount = Number(row.basketCount) + by
    saving = saving.then(saveCounts)
  }

  /** Resolves with the number of the order. */
  const [submit, isSubmitting] = useBusy(async (person: PickupPerson | undefined) => {
    if (!person?.phone) return void toast('请填写提货人')
    const seen = total.value
    await saving
    // A count has gone back: the person looks at the new total first.
    if (seen !== total.value) return undefined
    const buyList = rows.value.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
    const receiverInfo = { pickupId: person.id, confirm_person: person.userName, confirm_phone: person.phone }
    const reply = await order({ buyList, receiverInfo })
    if (reply && !isOk(reply)) return void toast(reply.msg)
    return reply?.data?.orderNumber
  })

  return { loaded, rows, total, changeCount, submit, isSubmitting }
}
