import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import { listCityBasket } from '@/api/lifeServices'
import { listTakeoutBasket } from '@/api/takeout'
import { useBusy } from '@/core/busy'
import { latestOnly } from '@/core/latest'
import { useLoaded } from '@/core/loaded'
import { dataOf, succeeds, needList, type ApiResponse, type Id } from '@/core/request'
import { globalStore, type AddressInfo } from '@/core/store'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { onPageReturn } from '@/kit/page'
import type { ShopArea } from '../nearby/shopPlace'
import { lifeBaskets, takeoutBaskets, toBuyList, type BasketServer } from './basket'
import {
  chosenGroups,
  idsOf,
  keepSelection,
  needsPrescription,
  keepOneShop,
  PRESCRIPTION_TEXT,
  CHECKOUT_TEXT,
  checkoutText,
  type CartGroup,
  type CartPrice,
  type CartSelection,
} from './cartSelection'

/** What differs between the carts of takeout and of life services. */
export interface ShopsCartKind {
  area: ShopArea
  baskets: Pick<BasketServer, 'update' | 'remove' | 'quote'>
  list: (place: Pick<AddressInfo, 'longitude' | 'latitude'>) => Promise<ApiResponse<CartGroup[]>>
  /** The picture of a ticked checkbox. */
  tick: string
  /** Only goods from one shop can be ordered together, so selecting goods in another shop replaces the selection. */
  isOneShopOnly?: boolean
}

export const takeoutCart: ShopsCartKind = {
  area: 'takeout',
  baskets: takeoutBaskets,
  list: listTakeoutBasket,
  tick: '/static/takeout/carCheckbox_check.png',
}

export const lifeServicesCart: ShopsCartKind = {
  area: 'lifeServices',
  baskets: lifeBaskets,
  list: listCityBasket,
  tick: '/static/lifeServices/carCheckbox_check_blue.png',
  isOneShopOnly: true,
}

export type ShopsCart = ReturnType<typeof useShopsCart>

/** The baskets of all shops on one page. The server keeps them; the page only adds the selection. */
export function useShopsCart(kind: ShopsCartKind) {
  const { longitude, latitude } = globalStore[kind.area].addressInfo
  const loaded = useLoaded(async () => {
    return reactive((await needList(kind.list({ longitude, latitude }))).filter(({ shop }) => shop)) as CartGroup[]
  })
  const groups = computed(() => loaded.data.value ?? [])

  const selection = shallowRef<CartSelection>()
  const chosen = computed(() => chosenGroups(groups.value, selection.value ?? {}))
  const chosenIds = computed(() => chosen.value.flatMap(idsOf))
  const isFullySelected = (group: CartGroup) => selection.value?.[group.shop.id]?.length === group.baskets.length

  /** In edit mode, rows are selected to be deleted, not ordered. */
  const isManaging = ref(false)
  const limitsToOneShop = computed(() => !!kind.isOneShopOnly && !isManaging.value)
  /** The shops whose goods can be selected together. */
  const selectableGroups = computed(() => {
    if (!limitsToOneShop.value) return groups.value
    const current = groups.value.find(({ shop }) => shop.id === chosen.value[0]?.shop.id)
    return [current ?? groups.value[0]].filter((group) => group !== undefined)
  })
  const isAllChosen = computed(() => selectableGroups.value.every(isFullySelected))

  const price = ref<CartPrice>({ actualPay: 0, moqTotal: 0 })
  const text = computed(() => checkoutText(price.value, chosen.value))
  const isPrescriptionMixed = computed(() => chosen.value.length > 1 && chosen.value.some(needsPrescription))
  /** Whether the price belongs to an earlier selection. */
  const isOutdated = ref(false)
  const beginQuote = latestOnly()
  let quoting: Promise<void> | undefined

  /** Loads the price of the selected rows. Only the latest reply counts, and whoever awaits an earlier one gets the latest. */
  async function quoteSelection(): Promise<void> {
    const isLatest = beginQuote()
    isOutdated.value = true
    if (kind.isOneShopOnly && chosen.value.length > 1) return
    const buyList = toBuyList(chosen.value.flatMap(({ baskets }) => baskets))
    const answer = await dataOf(kind.baskets.quote({ buyList, receiverInfo: { confirm_id: '' }, submit: 0 }))
    if (!isLatest()) return quoting
    if (!answer) return
    price.value = answer
    isOutdated.value = false
    if (text.value === PRESCRIPTION_TEXT) toast('含处方药，需单独结算')
  }

  function select(next: CartSelection) {
    selection.value = next
    quoting = quoteSelection()
  }
  watch(loaded.data, (now) => now?.length && select(keepSelection(now, selection.value)), { flush: 'sync' })

  const showOneShopNotice = () => toast('每次只能结算一家店铺的商品')
  function choose({ shop }: CartGroup, ids: Id[]) {
    const isSwitchingShop = limitsToOneShop.value && chosen.value.some((other) => other.shop.id !== shop.id)
    if (isSwitchingShop) showOneShopNotice()
    select({ ...(isSwitchingShop ? keepOneShop(shop.id, selection.value) : selection.value), [shop.id]: ids })
  }
  function toggle(group: CartGroup, id: Id) {
    const before = selection.value?.[group.shop.id] ?? []
    choose(group, before.includes(id) ? before.filter((other) => other !== id) : [...before, id])
  }
  const toggleShop = (group: CartGroup) => choose(group, isFullySelected(group) ? [] : idsOf(group))
  function toggleAll() {
    const added = isAllChosen.value ? [] : selectableGroups.value
    if (added.length && added.length < groups.value.length) showOneShopNotice()
    select(Object.fromEntries(groups.value.map((group) => [group.shop.id, added.includes(group) ? idsOf(group) : []])))
  }
  function toggleManaging() {
    isManaging.value = !isManaging.value
    if (limitsToOneShop.value && chosen.value.length > 1) select(keepOneShop(chosen.value[0]!.shop.id, selection.value))
  }

  /** Changes are sent one after another. A new count is shown at once. */
  let last: Promise<unknown> = Promise.resolve()
  function enqueue<Result>(task: () => Promise<Result>): Promise<Result> {
    const result = last.then(task)
    last = result.catch(() => {})
    return result
  }
  /** The reload after the latest change. Only the checkout waits for it, not the next change. */
  let reloading: Promise<unknown> | undefined
  const reload = () => (reloading = loaded.load())

  const counts = reactive(new Map<Id, number>())
  const countOf = ({ basketId, basketCount }: CartGroup['baskets'][number]) => counts.get(basketId) ?? Number(basketCount ?? 0)

  const findRow = (basketId: Id) => groups.value.flatMap(({ baskets }) => baskets).find((one) => one.basketId === basketId)
  function setCount(basketId: Id, count: number) {
    counts.set(basketId, count)
    return enqueue(async () => {
      const wanted = counts.get(basketId)
      const row = findRow(basketId)
      if (wanted === undefined || !row) return
      const isSent =
        wanted !== row.basketCount && (await succeeds(kind.baskets.update({ basketId, skuId: row.skuId, basketCount: wanted })))
      if (isSent) {
        // The cart may have been reloaded meanwhile.
        const now = findRow(basketId)
        if (now) now.basketCount = wanted
        void reload()
      }
      // If the count was changed again, the next request takes care of it.
      if (!isSent || counts.get(basketId) === wanted) counts.delete(basketId)
    })
  }

  // Goods may have been added in a shop. What the user taps before the cart has reloaded is added to their new counts.
  onPageReturn(() =>
    enqueue(async () => {
      const before = groups.value.flatMap(({ baskets }) => baskets)
      await loaded.load()
      for (const { basketId, basketCount } of before) {
        const wanted = counts.get(basketId)
        const row = findRow(basketId)
        if (wanted && row) counts.set(basketId, Math.max(1, wanted + Number(row.basketCount) - Number(basketCount)))
      }
    }),
  )

  const remove = (ids: Id[]) =>
    enqueue(async () => {
      const isRemoved = await succeeds(kind.baskets.remove({ ids }))
      if (isRemoved) {
        // Remove the rows from the page at once, because what is shown can be ordered.
        const remaining = groups.value.map((group) => ({
          ...group,
          baskets: group.baskets.filter(({ basketId }) => !ids.includes(basketId)),
        }))
        loaded.data.value = reactive(remaining.filter(({ baskets }) => baskets.length)) as CartGroup[]
        void reload()
      }
      return isRemoved
    })

  const [checkOut, isCheckingOut] = useBusy(async () => {
    const isStillHere = nav.rememberPage()
    // Wait until the latest taps are included.
    await last
    await reloading
    await quoting
    if (!isStillHere() || text.value !== CHECKOUT_TEXT || !chosen.value.length || isPrescriptionMixed.value) return
    nav.push(`/pagesA/${kind.area}/car/orderCheck`, {
      ...(kind.isOneShopOnly && { shopId: chosen.value[0]!.shop.id }),
      selectObj: JSON.stringify(selection.value),
    })
  })

  return reactive({
    /** For `LoadState`. */
    loaded: markRaw(loaded),
    groups,
    chosenIds,
    isFullySelected,
    isAllChosen,
    isManaging,
    toggleManaging,
    price,
    isOutdated,
    text,
    /** Whether the button is highlighted. */
    isReady: computed(
      () => chosen.value.length > 0 && !Number(price.value.moqTotal) && Number(price.value.actualPay) > 0 && !isPrescriptionMixed.value,
    ),
    toggle,
    toggleShop,
    toggleAll,
    countOf,
    setCount,
    remove,
    checkOut,
    isCheckingOut,
    openStore: ({ shop }: CartGroup) => nav.push(`/pagesA/${kind.area}/store/index`, { shopId: shop.id }),
  })
}
