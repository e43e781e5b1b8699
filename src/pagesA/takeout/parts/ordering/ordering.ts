/**
 * From the basket of one takeout shop to its paid order, for every page that shows goods of the shop.
 * `OrderingSheets` shows the sheets of it, `BasketBar` the way into it.
 */
import { computed, markRaw, reactive, shallowRef } from 'vue'
import type { BasketItem } from '@/api/basket'
import type { Sku } from '@/api/goods'
import { getTakeoutShopDetail, type TakeoutProduct, type TakeoutShop } from '@/api/takeout'
import { missingTo, takeoutBaskets, useShopBasket } from '@/components/localShops/cart/basket'
import { noCoupon } from '@/components/localShops/checkout/coupon'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { isSameId, needData, type Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { onSeenAgain } from '@/kit/inSight'
import { onPageReturn } from '@/kit/page'
import { useCheckoutChoice } from './checkoutChoice'
import { PHARMACY, usePlacedOrder } from './placedOrder'

/** In what the pages differ that a person orders from. */
interface OrderingHost {
  /** Only restaurants and pharmacies check out; for another type of shop the button does nothing. */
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
  const open = reactive({ basket: false, times: false })
  /** The goods whose specification is being chosen. */
  const choosing = shallowRef<TakeoutProduct>()

  const { checkout, places, closeSheet, quoteCheckout, chooseSlot, ...choice } = useCheckoutChoice(shopId, basket)
  /** The time may have passed, and some goods gone off sale: whoever has read so finds the others in the basket, and chooses anew. */
  async function leaveOutGone() {
    void choice.times.load()
    await basket.reloadShopBasket()
    const isLeft = (row: BasketItem) => basket.rows.some(({ skuId }) => isSameId(skuId, row.skuId))
    // An earlier order whose reply got lost has emptied the basket: another tap goes on with it.
    if (basket.rows.length && !checkout.rows.every(isLeft)) closeSheet()
  }
  const { hasOrdered, ...order } = usePlacedOrder(shopId, shop, { closeSheet, lookAgain: leaveOutGone })
  // The booked time may have passed meanwhile. That of an order that is made stands.
  onSeenAgain(() => checkout.chosenTime && !order.placed.value && choice.times.load())
  // An open checkout keeps its goods: an order whose reply got lost may have emptied the basket.
  onPageReturn(() => !checkout.isOpen && (host.reloadsOnReturn || hasOrdered()) && basket.reloadShopBasket())

  const [startCheckout, isStarting] = useBusy(async () => {
    if (!shop.value) await shopLoaded.load()
    if (host.checksShopType && !['1', PHARMACY].includes(String(shop.value?.businessType))) return
    open.basket = false
    // Only what the server knows can be bought.
    await basket.settled()
    if (!basket.rows.length) return
    checkout.chosenTime = ''
    if (!host.keepsCoupon) checkout.coupon = noCoupon()
    await places.prepare()
    await quoteCheckout()
  })

  return reactive({
    shopId,
    shop,
    /** For `LoadState`. */
    shopLoaded: markRaw(shopLoaded),
    basket,
    /** What is missing to the shop's smallest order. */
    missing: computed(() => missingTo(shop.value?.moq, basket.quote)),
    open,
    setOpen: (sheet: keyof typeof open, isOpen: boolean) => (open[sheet] = isOpen),
    choosing,
    /** Opens the specifications of goods; without any, closes them. */
    chooseSpecification: (goods?: TakeoutProduct) => (choosing.value = goods),
    async addChosenSku(sku: Sku) {
      const goods = choosing.value
      if ((await basket.addSku({ prodId: goods?.id, ...sku })) && choosing.value === goods) choosing.value = undefined
    },
    checkout,
    places: reactive(places),
    startCheckout,
    isStarting,
    ...choice,
    chooseSlot(slot: number[]) {
      chooseSlot(slot)
      open.times = false
    },
    ...order,
  })
}
