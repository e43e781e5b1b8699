import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import { listCityBasket } from '@/api/lifeServices'
import { listTakeoutBasket } from '@/api/takeout'
import { useBusy } from '@/core/busy'
import { latestOnly } from '@/core/latest'
import { useLoaded } from '@/core/loaded'
import { dataOf, isTaken, needList, type ApiResponse, type Id } from '@/core/request'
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
  onlyIn,
  PRESCRIBED,
  SETTLE,
  settleText,
  type CartGroup,
  type CartPrice,
  type CartSelection,
} from './cartSelection'

/** In what the carts of takeout and of the life services differ. */
export interface ShopsCartKind {
  area: ShopArea
  baskets: Pick<BasketServer, 'update' | 'remove' | 'quote'>
  list: (place: Pick<AddressInfo, 'longitude' | 'latitude'>) => Promise<ApiResponse<CartGroup[]>>
  /** The ticked box. */
  tick: string
  /** Only goods of one shop can be ordered together: a choice in another shop takes the place of the former one. */
  isByShop?: boolean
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
  isByShop: true,
}

export type ShopsCart = ReturnType<typeof useShopsCart>

/** The baskets of all shops on one page, which keeps nothing but the choice. */
export function useShopsCart(kind: ShopsCartKind) {
  const { longitude, latitude } = globalStore[kind.area].addressInfo
  const loaded = useLoaded(async () => {
    return reactive((await needList(kind.list({ longitude, latitude }))).filter(({ shop }) => shop)) as CartGroup[]
  })
  const groups = computed(() => loaded.data.value ?? [])
  onPageReturn(loaded.load)

  const selection = shallowRef<CartSelection>()
  const chosen = computed(() => chosenGroups(groups.value, selection.value ?? {}))
  const chosenIds = computed(() => chosen.value.flatMap(idsOf))
  const isWhole = (group: CartGroup) => selection.value?.[group.shop.id]?.length === group.baskets.length

  /** Rows are chosen to be taken out, not to be ordered. */
  const isManaging = ref(false)
  const isOneShop = computed(() => !!kind.isByShop && !isManaging.value)
  /** What can be chosen together. */
  const reach = computed(() => {
    if (!isOneShop.value) return groups.value
    const present = groups.value.find(({ shop }) => shop.id === chosen.value[0]?.shop.id)
    return [present ?? groups.value[0]].filter((group) => group !== undefined)
  })
  const isAllChosen = computed(() => reach.value.every(isWhole))

  const price = ref<CartPrice>({ actualPay: 0, moqTotal: 0 })
  const text = computed(() => settleText(price.value, chosen.value))
  const isPrescriptionMixed = computed(() => chosen.value.length > 1 && chosen.value.some(needsPrescription))
  /** Whether the price belongs to an earlier choice. */
  const isOutdated = ref(false)
  const beginQuote = latestOnly()
  let quoting: Promise<void> | undefined

  /** Asks what the chosen rows cost. The newest answer counts, and who waits for an earlier one waits for it too. */
  async function quoteSelection(): Promise<void> {
    const isLatest = beginQuote()
    isOutdated.value = true
    if (kind.isByShop && chosen.value.length > 1) return
    const buyList = toBuyList(chosen.value.flatMap(({ baskets }) => baskets))
    const answer = await dataOf(kind.baskets.quote({ buyList, receiverInfo: { confirm_id: '' }, submit: 0 }))
    if (!isLatest()) return quoting
    if (!answer) return
    price.value = answer
    isOutdated.value = false
    if (text.value === PRESCRIBED) toast('含处方药，需单独结算')
  }

  function select(next: CartSelection) {
    selection.value = next
    quoting = quoteSelection()
  }
  watch(loaded.data, (now) => now?.length && select(keepSelection(now, selection.value)), { flush: 'sync' })

  const tellOneShop = () => toast('每次只能结算一家店铺的商品')
  function choose({ shop }: CartGroup, ids: Id[]) {
    const isMoving = isOneShop.value && chosen.value.some((other) => other.shop.id !== shop.id)
    if (isMoving) tellOneShop()
    select({ ...(isMoving ? onlyIn(shop.id, selection.value) : selection.value), [shop.id]: ids })
  }
  function toggle(group: CartGroup, id: Id) {
    const before = selection.value?.[group.shop.id] ?? []
    choose(group, before.includes(id) ? before.filter((other) => other !== id) : [...before, id])
  }
  const toggleShop = (group: CartGroup) => choose(group, isWhole(group) ? [] : idsOf(group))
  function toggleAll() {
    const added = isAllChosen.value ? [] : reach.value
    if (added.length && added.length < groups.value.length) tellOneShop()
    select(Object.fromEntries(groups.value.map((group) => [group.shop.id, added.includes(group) ? idsOf(group) : []])))
  }
  function toggleManaging() {
    isManaging.value = !isManaging.value
    if (isOneShop.value && chosen.value.length > 1) select(onlyIn(chosen.value[0]!.shop.id, selection.value))
  }

  /** Changes go to the server one after the other; a count shows at once. */
  let last: Promise<unknown> = Promise.resolve()
  function inTurn<Result>(task: () => Promise<Result>): Promise<Result> {
    const turn = last.then(task)
    last = turn.catch(() => {})
    return turn
  }
  /** The basket as it is after the changes so far: none of them waits for it, only who settles. */
  let renewing: Promise<unknown> | undefined
  const renew = () => (renewing = loaded.load())

  const counts = reactive(new Map<Id, number>())
  const countOf = ({ basketId, basketCount }: CartGroup['baskets'][number]) => counts.get(basketId) ?? Number(basketCount ?? 0)

  const findRow = (basketId: Id) => groups.value.flatMap(({ baskets }) => baskets).find((one) => one.basketId === basketId)
  function setCount(basketId: Id, count: number) {
    counts.set(basketId, count)
    return inTurn(async () => {
      const wanted = counts.get(basketId)
      const row = findRow(basketId)
      if (wanted === undefined || !row) return
      const isSent = wanted !== row.basketCount && (await isTaken(kind.baskets.update({ basketId, skuId: row.skuId, basketCount: wanted })))
      if (isSent) {
        // The basket may have come anew meanwhile.
        const now = findRow(basketId)
        if (now) now.basketCount = wanted
        void renew()
      }
      // Another tap has its own turn.
      if (!isSent || counts.get(basketId) === wanted) counts.delete(basketId)
    })
  }

  const remove = (ids: Id[]) =>
    inTurn(async () => {
      const isRemoved = await isTaken(kind.baskets.remove({ ids }))
      if (isRemoved) {
        // At once: what is shown can be paid for.
        const left = groups.value.map((group) => ({ ...group, baskets: group.baskets.filter(({ basketId }) => !ids.includes(basketId)) }))
        loaded.data.value = reactive(left.filter(({ baskets }) => baskets.length)) as CartGroup[]
        void renew()
      }
      return isRemoved
    })

  const [settle, isSettling] = useBusy(async () => {
    // What was tapped last counts too.
    await last
    await renewing
    await quoting
    if (text.value !== SETTLE || !chosen.value.length || isPrescriptionMixed.value) return
    nav.push(`/pagesA/${kind.area}/car/orderCheck`, {
      ...(kind.isByShop && { shopId: chosen.value[0]!.shop.id }),
      selectObj: JSON.stringify(selection.value),
    })
  })

  return reactive({
    /** For `LoadState`. */
    loaded: markRaw(loaded),
    groups,
    chosenIds,
    isWhole,
    isAllChosen,
    isManaging,
    toggleManaging,
    price,
    isOutdated,
    text,
    /** The button is lit. */
    isReady: computed(
      () => chosen.value.length > 0 && !Number(price.value.moqTotal) && Number(price.value.actualPay) > 0 && !isPrescriptionMixed.value,
    ),
    toggle,
    toggleShop,
    toggleAll,
    countOf,
    setCount,
    remove,
    settle,
    isSettling,
    openStore: ({ shop }: CartGroup) => nav.push(`/pagesA/${kind.area}/store/index`, { shopId: shop.id }),
  })
}
