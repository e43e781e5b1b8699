/** The buyer's choices for the next order at a takeout shop, and their price. */
import { computed, reactive } from 'vue'
import type { BasketItem } from '@/api/basket'
import type { LocalBuyQuote } from '@/api/localOrders'
import { buyTakeoutOrder, getTakeoutRangeAddresses } from '@/api/takeout'
import { toBuyList, type ShopBasket } from '@/components/localShops/cart/basket'
import { useAddressChoice } from '@/components/localShops/checkout/addressChoice'
import { keepCoupon, noCoupon } from '@/components/localShops/checkout/coupon'
import { findRemark } from '@/components/localShops/checkout/remark'
import { latestOnly } from '@/core/latest'
import { dataOf, type Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { useBus } from '@/kit/bus'
import { toast } from '@/kit/feedback'
import { usePage } from '@/kit/page'
import { TIME_CLEARED } from '../checkout/timeDays'
import { useCheckoutTimes } from './checkoutTimes'

export function useCheckoutChoice(shopId: Id, basket: ShopBasket, hasUnconfirmedOrder: () => boolean) {
  const { isTop } = usePage()
  const addressChoice = useAddressChoice(
    () => getTakeoutRangeAddresses({ shopIds: shopId }),
    'addressChoosePopupUpdateAddress',
    () => {
      if (checkout.chosenTime) toast(TIME_CLEARED)
      checkout.chosenTime = ''
      if (checkout.isOpen) void quoteCheckout()
    },
  )
  void addressChoice.prepare()

  const checkout = reactive({
    isOpen: false,
    rows: [] as BasketItem[],
    quote: {} as Partial<LocalBuyQuote>,
    /** The quote belongs to an earlier choice. */
    isOutdated: false,
    address: addressChoice.chosen,
    coupon: noCoupon(),
    isPickup: false,
    notes: computed(() => findRemark(globalStore.takeout.payNotes, shopId)?.notes),
    chosenTime: '',
  })
  const { times, ...slots } = useCheckoutTimes(shopId, checkout)

  const beginQuote = latestOnly()

  /** Requests a price for the choices, and opens the sheet with it. */
  async function quoteCheckout(): Promise<void> {
    const isLatest = beginQuote()
    checkout.isOutdated = true
    void times.load()
    const rows = checkout.isOpen ? checkout.rows : [...basket.rows]
    const buyList = toBuyList(rows)
    const quote = await dataOf(
      buyTakeoutOrder({
        buyList,
        receiverInfo: { confirm_id: checkout.address?.id ?? '' },
        submit: 0,
        couponId: checkout.coupon.id,
        selfTake: checkout.isPickup ? 1 : '',
      }),
      { onRefused: () => checkout.isOpen || basket.reloadShopBasket() },
    )
    if (!quote || !isLatest()) return
    // The buyer may be adding more goods on another page. Opened now, the sheet would keep the goods from before.
    if (!checkout.isOpen && !isTop.value) return
    // Goods that were added while the price was loading belong to the order, too.
    if (!checkout.isOpen && JSON.stringify(toBuyList(basket.rows)) !== JSON.stringify(buyList)) return quoteCheckout()
    Object.assign(checkout, { quote, rows, isOpen: true, isOutdated: false })
    checkout.coupon = keepCoupon(checkout.coupon, quote, hasUnconfirmedOrder())
  }

  function closeSheet() {
    // A quote in progress must not open the sheet again.
    beginQuote()
    checkout.isOpen = false
  }

  function setPickup(isPickup: boolean) {
    if (isPickup === checkout.isPickup) return
    checkout.isPickup = isPickup
    checkout.chosenTime = ''
    void quoteCheckout()
  }

  useBus('changeCoupon', (coupon) => {
    // Pages further down in the history receive this event, too.
    if (!checkout.isOpen) return
    checkout.coupon = coupon
    void quoteCheckout()
  })

  return { checkout, addressChoice, times, ...slots, quoteCheckout, closeSheet, setPickup }
}
