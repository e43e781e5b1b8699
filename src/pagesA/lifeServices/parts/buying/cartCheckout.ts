/** Ordering what lies in the basket of one shop: the services of both kinds, where, with which coupon and remark. */
import { computed, markRaw, reactive, ref, shallowRef } from 'vue'
import { getCityRangeAddresses, listCityBasket, type CityBasketItem } from '@/api/lifeServices'
import { toBuyList } from '@/components/localShops/cart/basket'
import { useAddressChoice } from '@/components/localShops/checkout/addressChoice'
import type { ChosenCoupon } from '@/components/localShops/checkout/coupon'
import { useLoaded } from '@/core/loaded'
import { needList, type Id } from '@/core/request'
import { globalStore, type ShopRemark } from '@/core/store'
import { useBus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { useServiceCheckout } from './serviceCheckout'

const isForDoor = ({ product }: CityBasketItem) => Number(product?.serviceType) === 2

/** `chosenIds` are the rows that were chosen in a cart; without them the whole basket is bought. */
export function useCartCheckout(shopId: Id, chosenIds?: Id[]) {
  const rows = shallowRef<CityBasketItem[]>([])
  const atDoor = computed(() => rows.value.filter(isForDoor))
  const atShop = computed(() => rows.value.filter((row) => !isForDoor(row)))
  const remark = ref('')

  const places = useAddressChoice(
    () => getCityRangeAddresses({ shopIds: shopId }),
    'carAddressChoosePopupUpdateAddress',
    () => void price(),
  )
  const checkout = useServiceCheckout({
    toOrder: (submit) => ({ buyList: toBuyList(submit ? [...atShop.value, ...atDoor.value] : rows.value), remark: remark.value }),
    isAtDoor: () => atDoor.value.length > 0,
    address: places.chosen,
  })

  /** Whether there is a price; at the door there is none before there is an address. */
  async function price(): Promise<boolean> {
    if (!atDoor.value.length || places.chosen.value) return checkout.requote()
    checkout.forget()
    checkout.quote.value = {}
    return true
  }

  const isThis = (id: Id) => String(id) === String(shopId)
  const loaded = useLoaded(async () => {
    const { longitude, latitude } = globalStore.lifeServices.addressInfo
    const groups = await needList(listCityBasket({ shopId, longitude, latitude }))
    const group = groups.find(({ shop }) => isThis(shop.id))
    rows.value = group?.baskets.filter(({ basketId }) => !chosenIds || chosenIds.some((id) => String(id) === String(basketId))) ?? []
    if (!rows.value.length) return undefined
    if (atDoor.value.length && !(await places.prepare())) throw new Error('The addresses are missing.')
    if (!(await price())) throw new Error('There is no price.')
    return group?.shop
  })

  useBus('carChangeCoupon', ({ shopId: id, selectCouponInfo }: { shopId: Id; selectCouponInfo: ChosenCoupon }) => {
    if (!isThis(id)) return
    checkout.coupon.value = selectCouponInfo
    void price()
  })
  useBus('carPayNotesChange', ({ shopId: id, notes }: ShopRemark) => {
    if (!isThis(id)) return
    remark.value = notes
    void price()
  })

  return reactive({
    ...checkout,
    /** For `LoadState`. */
    loaded: markRaw(loaded),
    shop: loaded.data,
    atDoor,
    atShop,
    places: reactive(places),
    remark,
    writeRemark: () => nav.push('/pagesA/lifeServices/store/payNote', { shopId, from: 'lifeServicesCarOrderCheck', notes: remark.value }),
  })
}
