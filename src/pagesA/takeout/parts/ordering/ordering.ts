/**
 * Handles an order from the basket of a takeout shop to its payment, for every page that shows goods of the shop. `BasketBar`
 * starts the checkout, and `OrderingSheets` renders all its sheets.
 */
import { computed, markRaw, reactive, shallowRef } from 'vue'
import type { BasketItem } from '@/api/basket'
import type { Sku } from '@/api/goods'
import { getTakeoutShopDetail, type TakeoutProduct, type TakeoutShop } from '@/api/takeout'
import { missingToMinimum, takeoutBaskets, useShopBasket } from '@/components/localShops/cart/basket'
import { noCoupon } from '@/components/localShops/checkout/coupon'
import { useOrderPlacement } from '@/components/localShops/checkout/placeOrder'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { isSameId, needData, type Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { onVisibleAgain } from '@/kit/visibility'
import { onPageReturn } from '@/kit/page'
import { useCheckoutChoice } from './checkoutChoice'
import { PHARMACY, usePlacedOrder } from './placedOrder'

/** What differs between the pages on which goods can be ordered. */
interface OrderingHost {
  /** Only restaurants and pharmacies have a checkout. For other types of shops, the button does nothing. */
  checksShopType: boolean
  /** A coupon stays chosen for the next checkout on the page. */
  keepsCoupon: boolean
  /** The basket is loaded again whenever the page is shown again. */
  reloadsOnReturn: boolean
}

const orderingHosts = {
  shop: { checksShopType: true, keepsCoupon: false, reloadsOnReturn: true },
  search: { checksShopType: true, keepsCoupon: false, reloadsOnReturn: true },
  dish: { checksShopType: false, keepsCoupon: true, reloadsOnReturn: false },
  medicine: { checksShopType: false, keepsCoupon: true, reloadsOnReturn: false },
} satisfies Record<string, OrderingHost>

export type Ordering = ReturnType<typeof useOrdering>

export function useOrdering(hostName: keyof typeof orderingHosts, shopId: Id) {
  const host: OrderingHost = orderingHosts[hostName]
  const basket = useShopBasket(takeoutBaskets, shopId)

  const { longitude, latitude } = globalStore.takeout.addressInfo
  const shopLoaded = useLoaded(
    async () => reactive(await needData(getTakeoutShopDetail({ id: shopId, longitude, latitude }))) as TakeoutShop,
  )
  const shop = shopLoaded.data

  /** The sheets that are open, besides the checkout. */
  const openSheets = reactive({ basket: false, times: false })
  /** The goods whose specification is being chosen. */
  const selectedGoods = shallowRef<TakeoutProduct>()

  const { placeOrder, hasUnconfirmedOrder } = useOrderPlacement()
  const { checkout, addressChoice, closeSheet, quoteCheckout, chooseSlot, ...choice } = useCheckoutChoice(
    shopId,
    basket,
    hasUnconfirmedOrder,
  )
  /**
   * After a refusal, the booked time may have passed, or goods may no longer be sold. If goods are missing, the checkout closes,
   * and the buyer finds the rest in the basket.
   */
  async function refreshAfterRefusal() {
    void choice.times.load()
    await basket.reloadShopBasket()
    // Some servers keep goods in the basket that were taken down, but without their SKU.
    const isInBasket = (row: BasketItem) => basket.rows.some(({ skuId, sku }) => sku && isSameId(skuId, row.skuId))
    // If the basket is empty, an earlier order whose reply was lost has taken the goods. The checkout then stays open for another
    // try.
    if (basket.rows.length && !checkout.rows.every(isInBasket)) closeSheet()
  }
  const { hasOrdered, ...order } = usePlacedOrder(shopId, shop, { placeOrder, closeSheet, onRefused: refreshAfterRefusal })
  // The booked time may have passed in the meantime, but the time of a created order is fixed.
  onVisibleAgain(() => checkout.chosenTime && !order.placedOrder.value && choice.times.load())
  // An open checkout keeps its goods: an order whose reply got lost may have emptied the basket.
  onPageReturn(() => !checkout.isOpen && (host.reloadsOnReturn || hasOrdered()) && basket.reloadShopBasket())

  const [startCheckout, isStarting] = useBusy(async () => {
    if (!shop.value) await shopLoaded.load()
    if (host.checksShopType && !['1', PHARMACY].includes(String(shop.value?.businessType))) return
    openSheets.basket = false
    // Wait until the server knows all changes to the basket.
    await basket.settled()
    if (!basket.rows.length) return
    checkout.chosenTime = ''
    if (!host.keepsCoupon) checkout.coupon = noCoupon()
    await addressChoice.prepare()
    await quoteCheckout()
  })

  return reactive({
    shopId,
    shop,
    /** For `LoadState`. */
    shopLoaded: markRaw(shopLoaded),
    basket,
    /** The amount missing to reach the shop's minimum order. */
    missingAmount: computed(() => missingToMinimum(shop.value?.moq, basket.quote)),
    openSheets,
    setOpen: (sheet: keyof typeof openSheets, isOpen: boolean) => (openSheets[sheet] = isOpen),
    selectedGoods,
    /** Opens the specifications of `goods`, or closes them if there are none. */
    chooseSpecification: (goods?: TakeoutProduct) => (selectedGoods.value = goods),
    async addChosenSku(sku: Sku) {
      const goods = selectedGoods.value
      if ((await basket.addSku({ prodId: goods?.id, ...sku })) && selectedGoods.value === goods) selectedGoods.value = undefined
    },
    checkout,
    addressChoice: reactive(addressChoice),
    startCheckout,
    isStarting,
    ...choice,
    chooseSlot(slot: number[]) {
      chooseSlot(slot)
      openSheets.times = false
    },
    ...order,
  })
}
