/** Ordering what lies in the basket of one shop: the services of both kinds, where, with which coupon and remark. */
import { computed, markRaw, reactive, ref, shallowRef } from 'vue'
import { getCityProductDetail, getCityRangeAddresses, listCityBasket, type CityBasketItem } from '@/api/lifeServices'
import { toBuyList } from '@/components/localShops/cart/basket'
import { useAddressChoice } from '@/components/localShops/checkout/addressChoice'
import { useLoaded, useRetriedLoad } from '@/core/loaded'
import { dataOf, isSameId, needList, type Id } from '@/core/request'
import { globalStore } from '@/core/store'
import { useBus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { useServiceCheckout } from './serviceCheckout'

const isForDoor = ({ product }: CityBasketItem) => Number(product?.serviceType) === 2

const USUAL_RULE = '未预约且未消费可随时申请退款、过期未消费自动退。'

/** Services with the same rule share a line; where there are several, it says whose it is. */
function toRefundRules(services: readonly { prodName: string; refundPolicy?: string }[]): string[] {
  const names = new Map<string, string[]>()
  for (const { prodName, refundPolicy } of services) {
    const rule = refundPolicy || USUAL_RULE
    names.set(rule, [...(names.get(rule) ?? []), prodName])
  }
  if (names.size < 2) return [names.keys().next().value ?? USUAL_RULE]
  return [...names].map(([rule, own]) => `${own.join('、')}：${rule}`)
}

/** `chosenIds` are the rows that were chosen in a cart; without them the whole basket is bought. */
export function useCartCheckout(shopId: Id, chosenIds?: Id[]) {
  const rows = shallowRef<CityBasketItem[]>([])
  const atDoor = computed(() => rows.value.filter(isForDoor))
  const atShop = computed(() => rows.value.filter((row) => !isForDoor(row)))
  const remark = ref('')

  const refundRules = shallowRef<string[]>([])
  const rules = useRetriedLoad(async () => {
    const ids = [...new Set(rows.value.map(({ prodId }) => prodId))]
    const services = await Promise.all(ids.map((id) => dataOf(getCityProductDetail(id), { quiet: true })))
    const isWhole = !services.includes(undefined)
    refundRules.value = isWhole ? toRefundRules(services.flatMap((service) => service ?? [])) : []
    return isWhole
  })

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

  const isThis = (id: Id | undefined) => isSameId(id, shopId)
  const loaded = useLoaded(async () => {
    const { longitude, latitude } = globalStore.lifeServices.addressInfo
    const groups = await needList(listCityBasket({ shopId, longitude, latitude }))
    const group = groups.find(({ shop }) => isThis(shop?.id))
    rows.value = group?.baskets.filter(({ basketId }) => !chosenIds || chosenIds.some((id) => isSameId(id, basketId))) ?? []
    if (!rows.value.length) return undefined
    if (atDoor.value.length && !(await places.prepare())) throw new Error('The addresses are missing.')
    void rules.load()
    if (!(await price())) throw new Error('There is no price.')
    return group?.shop
  })

  useBus('carChangeCoupon', ({ shopId: id, selectCouponInfo }) => {
    if (!isThis(id)) return
    checkout.coupon.value = selectCouponInfo
    void price()
  })
  useBus('carPayNotesChange', ({ shopId: id, notes }) => {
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
    refundRules,
    /** For `TryAgain`. */
    rules: markRaw(rules),
    remark,
    writeRemark: () => nav.push('/pagesA/lifeServices/store/payNote', { shopId, from: 'lifeServicesCarOrderCheck', notes: remark.value }),
  })
}
