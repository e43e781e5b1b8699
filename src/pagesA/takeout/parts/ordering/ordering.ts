/**
 * From the basket of one takeout shop to its paid order, for every page that shows goods of the shop.
 * `OrderingSheets` shows the sheets of it, `BasketBar` the way into it.
 */
import { computed, markRaw, onBeforeUnmount, reactive, shallowRef } from 'vue'
import type { BasketItem, OrderTotals } from '@/api/basket'
import type { Sku } from '@/api/goods'
import type { LocalBuyQuote } from '@/api/localOrders'
import {
  buyTakeoutOrder,
  getTakeoutRangeAddresses,
  getTakeoutShopDetail,
  listTakeoutTimeSlots,
  type TakeoutBuyRequest,
  type TakeoutProduct,
  type TakeoutShop,
  type TakeoutTimeDay,
} from '@/api/takeout'
import { updateTakeoutOrderDisease } from '@/api/takeoutMedicine'
import { missingTo, takeoutBaskets, toBuyList, useShopBasket } from '@/components/localShops/cart/basket'
import { useAddressChoice } from '@/components/localShops/checkout/addressChoice'
import { noCoupon } from '@/components/localShops/checkout/coupon'
import { placeOrder } from '@/components/localShops/checkout/placeOrder'
import { findRemark } from '@/components/localShops/checkout/remark'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { dataOf, isSameId, needData, type Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { useBus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { onPageReturn, onPageShow } from '@/kit/page'
import { isAtOnce } from '../checkout/timeDays'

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

const ORDER_LIST = '/pagesA/takeout/order/index'
const PHARMACY = '2'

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

  const places = useAddressChoice(
    () => getTakeoutRangeAddresses({ shopIds: shopId }),
    'addressChoosePopupUpdateAddress',
    () => {
      checkout.slot = []
      if (checkout.isOpen) void quoteCheckout()
    },
  )
  void places.prepare()

  /** What has been chosen for the next order, and what it costs. */
  const checkout = reactive({
    isOpen: false,
    rows: [] as BasketItem[],
    quote: {} as Partial<LocalBuyQuote>,
    /** The quote belongs to an earlier choice. */
    isOutdated: false,
    address: places.chosen,
    coupon: noCoupon(),
    isCollected: false,
    notes: undefined as string | undefined,
    /** Day and slot of the chosen time, as indexes. */
    slot: [] as number[],
  })
  const pickupSlots = shallowRef<TakeoutTimeDay[]>([])
  const deliverySlots = shallowRef<TakeoutTimeDay[]>([])
  const slots = computed(() => (checkout.isCollected ? pickupSlots.value : deliverySlots.value))
  const chosenTime = computed(() => {
    const [day, slot] = checkout.slot
    const chosen = slots.value[day ?? -1]
    const text = chosen?.data[slot ?? -1]
    return text === undefined ? '' : chosen!.name + text
  })

  async function loadPickupTimeSlots() {
    pickupSlots.value = (await dataOf(listTakeoutTimeSlots({ shopId }))) ?? pickupSlots.value
  }

  async function loadDeliveryTimeSlots() {
    const { address } = checkout
    if (!address) return
    const answer = await dataOf(listTakeoutTimeSlots({ shopId, longitude: address.longitude, latitude: address.latitude }))
    if (answer && checkout.address === address) deliverySlots.value = answer
  }

  function readShopRemark() {
    const kept = findRemark(globalStore.takeout.payNotes, shopId)
    if (kept) checkout.notes = kept.notes
  }

  let lastQuote = 0

  /** Prices what is chosen, and opens the sheet with it. The newest answer counts. */
  async function quoteCheckout() {
    lastQuote += 1
    const own = lastQuote
    checkout.isOutdated = true
    void loadDeliveryTimeSlots()
    const rows = [...basket.rows]
    const quote = await dataOf(
      buyTakeoutOrder({
        buyList: toBuyList(rows),
        receiverInfo: { confirm_id: checkout.address?.id ?? '' },
        submit: 0,
        couponId: checkout.coupon.id,
        selfTake: checkout.isCollected ? 1 : '',
      }),
    )
    if (!quote || own !== lastQuote) return
    Object.assign(checkout, { quote, rows, isOpen: true, isOutdated: false })
    // One that was kept from an earlier checkout may ask for more goods.
    if (quote.unavailableCoupons?.some(({ id }) => isSameId(id, checkout.coupon.id))) checkout.coupon = noCoupon()
  }

  const [startCheckout, isStarting] = useBusy(async () => {
    if (host.checksShopType && !['1', PHARMACY].includes(String(shop.value?.businessType))) return
    open.basket = false
    // Only what the server knows can be bought.
    await basket.settled()
    if (!basket.rows.length) return
    checkout.slot = []
    if (!host.keepsCoupon) checkout.coupon = noCoupon()
    await places.prepare()
    await quoteCheckout()
  })

  function chooseCollection(isCollected: boolean) {
    if (isCollected === checkout.isCollected) return
    checkout.isCollected = isCollected
    checkout.slot = []
    void quoteCheckout()
  }

  function chooseSlot([day, slot]: number[]) {
    checkout.slot = isAtOnce(slots.value[day ?? -1]?.data[slot ?? -1]) ? [] : [day!, slot!]
    open.times = false
  }

  /** The order that the sheet has made: another tap goes on with it, and makes no second one. */
  const placed = shallowRef<OrderTotals>()
  const paying = shallowRef<OrderTotals>()
  let hasOrdered = false

  let isLeft = false
  onBeforeUnmount(() => (isLeft = true))

  function leaveForOrderList() {
    paying.value = undefined
    if (isLeft) return
    isLeft = true
    nav.relaunch(ORDER_LIST)
  }

  function closeCheckout() {
    if (isSubmitting.value) return
    // A price on its way must not open the sheet again.
    lastQuote += 1
    checkout.isOpen = false
    // An order that was made waits in the list.
    if (placed.value) leaveForOrderList()
  }

  /** Makes the order, and goes on to its payment; that of a pharmacy may need prescription data first. */
  const [submitCheckout, isSubmitting] = useBusy(async (order: TakeoutBuyRequest) => {
    const made = (placed.value ??= await placeOrder(buyTakeoutOrder(order)))
    if (!made) return
    hasOrdered = true
    if (String(shop.value?.businessType) === PHARMACY) {
      const goods = await dataOf(updateTakeoutOrderDisease({ orderNumber: made.orderNumber, submit: '0' }))
      if (goods === undefined || isLeft) return
      if (goods?.length) {
        placed.value = undefined
        checkout.isOpen = false
        nav.push('/pagesA/takeout/medicine/editPrescriptionInfo', { shopId, orderBuyInfo: JSON.stringify(made) })
        return
      }
    }
    if (!isLeft) paying.value = made
  })

  void loadPickupTimeSlots()
  readShopRemark()
  // The remark page may have written one.
  onPageShow(() => checkout.isOpen && readShopRemark())
  onPageReturn(() => (host.reloadsOnReturn || hasOrdered) && basket.reloadShopBasket())

  useBus('changeCoupon', (coupon) => {
    // Other pages below this one hear of it too.
    if (!checkout.isOpen) return
    checkout.coupon = coupon
    void quoteCheckout()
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
      if (await basket.addSku({ prodId: choosing.value?.id, ...sku })) choosing.value = undefined
    },
    checkout,
    places: reactive(places),
    slots,
    chosenTime,
    startCheckout,
    isStarting,
    chooseCollection,
    chooseSlot,
    closeCheckout,
    submitCheckout,
    isSubmitting,
    placed,
    paying,
    leaveForOrderList,
  })
}
