/** The checkout of one shop's basket: home visits and services at the shop, with address, coupon and remark. */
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

const isHomeVisit = ({ product }: CityBasketItem) => Number(product?.serviceType) === 2

const DEFAULT_RULE = '未预约且未消费可随时申请退款、过期未消费自动退。'

/** Services with the same refund rule share a line. If there are several rules, each line names its services. */
function toRefundRules(services: readonly { prodName: string; refundPolicy?: string }[]): string[] {
  const names = new Map<string, string[]>()
  for (const { prodName, refundPolicy } of services) {
    const rule = refundPolicy || DEFAULT_RULE
    names.set(rule, [...(names.get(rule) ?? []), prodName])
  }
  if (names.size < 2) return [names.keys().next().value ?? DEFAULT_RULE]
  return [...names].map(([rule, serviceNames]) => `${serviceNames.join('、')}：${rule}`)
}

/** `chosenIds` are the rows that were chosen in a cart; without them the whole basket is bought. */
export function useCartCheckout(shopId: Id, chosenIds?: Id[]) {
  const rows = shallowRef<CityBasketItem[]>([])
  const homeVisits = computed(() => rows.value.filter(isHomeVisit))
  const shopServices = computed(() => rows.value.filter((row) => !isHomeVisit(row)))
  const remark = ref('')

  const refundRules = shallowRef<string[]>([])
  const rules = useRetriedLoad(async () => {
    const ids = [...new Set(rows.value.map(({ prodId }) => prodId))]
    const services = await Promise.all(ids.map((id) => dataOf(getCityProductDetail(id), { quiet: true })))
    const isComplete = !services.includes(undefined)
    refundRules.value = isComplete ? toRefundRules(services.flatMap((service) => service ?? [])) : []
    return isComplete
  })

  const addressChoice = useAddressChoice(
    () => getCityRangeAddresses({ shopIds: shopId }),
    'carAddressChoosePopupUpdateAddress',
    () => void updatePrice(),
  )
  const checkout = useServiceCheckout({
    toOrder: (submit) => ({ buyList: toBuyList(submit ? [...shopServices.value, ...homeVisits.value] : rows.value), remark: remark.value }),
    isHomeVisit: () => homeVisits.value.length > 0,
    address: addressChoice.chosen,
  })

  /** Resolves with false when the quote fails. Home visits are not priced before an address is chosen. */
  async function updatePrice(): Promise<boolean> {
    if (!homeVisits.value.length || addressChoice.chosen.value) return checkout.requote()
    checkout.discardQuote()
    checkout.quote.value = {}
    return true
  }

  const isThisShop = (id: Id | undefined) => isSameId(id, shopId)
  const loaded = useLoaded(async () => {
    const { longitude, latitude } = globalStore.lifeServices.addressInfo
    const groups = await needList(listCityBasket({ shopId, longitude, latitude }))
    const group = groups.find(({ shop }) => isThisShop(shop?.id))
    rows.value = group?.baskets.filter(({ basketId }) => !chosenIds || chosenIds.some((id) => isSameId(id, basketId))) ?? []
    if (!rows.value.length) return undefined
    if (homeVisits.value.length && !(await addressChoice.prepare())) throw new Error('The addresses could not be loaded')
    void rules.load()
    if (!(await updatePrice())) throw new Error('The price could not be loaded')
    return group?.shop
  })

  useBus('carChangeCoupon', ({ shopId: id, selectCouponInfo }) => {
    if (!isThisShop(id)) return
    checkout.coupon.value = selectCouponInfo
    void updatePrice()
  })
  useBus('carPayNotesChange', ({ shopId: id, notes }) => {
    if (!isThisShop(id)) return
    remark.value = notes
    void updatePrice()
  })

  return reactive({
    ...checkout,
    /** For `LoadState`. */
    loaded: markRaw(loaded),
    shop: loaded.data,
    homeVisits,
    shopServices,
    addressChoice: reactive(addressChoice),
    refundRules,
    /** For `TryAgain`. */
    rules: markRaw(rules),
    remark,
    writeRemark: () => nav.push('/pagesA/lifeServices/store/payNote', { shopId, from: 'lifeServicesCarOrderCheck', notes: remark.value }),
  })
}
