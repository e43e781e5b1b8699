import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import {
  checkBasketItems,
  delBasketItems,
  listBasket,
  uncheckBasketItems,
  updateBasketItem,
  type BasketChange,
  type BasketFilter,
  type BasketItem,
  type BasketRowIds,
} from '@/api/basket'
import { favouriteProduct, getProductDetail, type ProductDetail, type Sku } from '@/api/goods'
import { joinIds } from '@/api/values'
import { addDecimal } from '@/core/money'
import { saveOrderDraft } from '@/core/orderDraft'
import { dataOf, isOk, type ApiResponse, type Id } from '@/core/request'
import { pause } from '@/core/timing'
import { openMask, toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { useRetry } from '@/kit/page'
import {
  areSelected,
  idsOf,
  isSelected,
  readBasket,
  totalOf,
  applyChange,
  type CartChange,
  type CartContent,
  type CartLine,
} from './cartLines'

/** The API functions of a basket, and where it differs from others. */
export interface CartKind {
  list: typeof listBasket
  check: (rows: BasketRowIds) => Promise<ApiResponse>
  uncheck: (rows: BasketRowIds) => Promise<ApiResponse>
  update: (change: BasketChange) => Promise<ApiResponse>
  remove: (rows: BasketRowIds) => Promise<ApiResponse>
  getGoods: (prodId: Id) => Promise<ApiResponse<ProductDetail>>
  /** Query parameters for the product page, besides the id. */
  goodsQuery?: Record<string, string | boolean>
  /** How long to debounce a quantity: of several quick changes to a line, only the last one is sent. */
  debounceMs?: number
}

const mallCart: CartKind = {
  list: listBasket,
  check: checkBasketItems,
  uncheck: uncheckBasketItems,
  update: updateBasketItem,
  remove: delBasketItems,
  getGoods: getProductDetail,
}

interface SentChange extends CartChange {
  /** The server has accepted the change, so a basket requested from now on includes it. */
  isAccepted: boolean
}

export type Cart = ReturnType<typeof useCart>

/** Turns a refusal into a reply, which may hold the server's message. */
const toReply = (failure: unknown): ApiResponse => ({ code: 500, data: null, msg: (failure as ApiResponse | null)?.msg })

/** Delay before the loading mask appears. People change quantities quickly, and only a slow server needs the mask. */
const MASK_DELAY_MS = 300

/**
 * The mall's basket, or the rows of it that match the filter. The basket is kept on the server: a change is shown at once, sent
 * after the previous ones, and followed by a reload. A refused change is undone.
 */
export function useCart(filter: () => BasketFilter = () => ({}), kind = mallCart) {
  const loaded = shallowRef<CartContent>()
  const hasFailed = ref(false)
  const changes = shallowRef<readonly SentChange[]>([])
  const shown = computed(() => changes.value.reduce(applyChange, loaded.value ?? { groups: [], unavailable: [] }))
  const lines = computed(() => shown.value.groups.flatMap(({ baskets }) => baskets))
  const selected = computed(() => lines.value.filter(isSelected))

  const dropChanges = (known: readonly SentChange[]) => {
    changes.value = changes.value.filter((change) => !known.includes(change))
  }

  let running: AbortController | undefined
  /** Loads the basket, and cancels a load that is still running. If it fails, the cart stays as it was. */
  async function load({ isQuiet = false } = {}) {
    running?.abort()
    const controller = (running = new AbortController())
    hasFailed.value = false
    const accepted = changes.value.filter(({ isAccepted }) => isAccepted)
    const groups = await dataOf(kind.list(filter(), { signal: controller.signal, isQuiet }), { quiet: isQuiet })
    if (controller !== running) return
    hasFailed.value = groups === undefined
    if (groups === undefined) return
    loaded.value = readBasket(groups ?? [], shown.value.groups)
    dropChanges(accepted)
  }
  useRetry(() => hasFailed.value && load())

  /** Empties the cart until the next load, as for a new search. */
  function clear() {
    running?.abort()
    running = undefined
    loaded.value = undefined
    hasFailed.value = false
  }

  let lastSent: Promise<unknown> = Promise.resolve()
  /** Resolves with true if the server has accepted the change, or if `send` gives null because a later change replaces it. */
  async function change(
    changed: readonly BasketItem[],
    fields: CartChange['fields'],
    send: () => Promise<ApiResponse | null>,
    failureText?: string,
  ): Promise<boolean> {
    const own: SentChange = { ids: new Set(idsOf(changed)), fields, isAccepted: false }
    changes.value = [...changes.value, own]
    const sent = lastSent.then(send).catch(toReply)
    lastSent = sent
    const reply = await sent
    if (!reply) {
      dropChanges([own])
      return true
    }
    own.isAccepted = isOk(reply)
    if (own.isAccepted) {
      void load()
    } else {
      dropChanges([own])
      const text = reply.msg || failureText
      if (text) toast(text) // Without a text, the request has already shown the error.
    }
    return own.isAccepted
  }

  const select = (changed: readonly CartLine[], isOn: boolean) =>
    change(changed, { checked: isOn ? 1 : 0 }, () => (isOn ? kind.check : kind.uncheck)({ ids: idsOf(changed) }))

  function selectAll() {
    if (lines.value.length) void select(lines.value, !areSelected(lines.value))
    else toast('您的购物车空空如也~')
  }

  const updates = ref(0)
  watch(
    () => updates.value > 0,
    (isUpdating, _, onCleanup) => {
      if (!isUpdating) return
      let mask: ReturnType<typeof openMask> | undefined
      const timer = setTimeout(() => (mask = openMask('价格计算中...')), MASK_DELAY_MS)
      onCleanup(() => {
        clearTimeout(timer)
        mask?.end()
      })
    },
  )

  const latestUpdates = new Map<Id, object>()
  /** Changes the quantity or the SKU of a line. The line is also selected, since a user who changes it wants to buy it. */
  async function update(line: CartLine, basketCount: number, sku: Sku = line.sku) {
    const { basketId } = line
    const skuId = sku === line.sku ? line.skuId : sku.id
    const own = {}
    latestUpdates.set(basketId, own)
    const debounce = kind.debounceMs ? pause(kind.debounceMs) : undefined
    if (!debounce) updates.value++
    const isAccepted = await change([line], { basketCount, skuId, sku, checked: 1 }, async () => {
      if (debounce) await debounce
      if (debounce && latestUpdates.get(basketId) !== own) return null
      const reply = await kind.update({ basketId, basketCount, skuId })
      return isOk(reply) && (debounce || !isSelected(line)) ? kind.check({ ids: [basketId] }) : reply
    })
    if (!debounce) updates.value--
    // The first of the two requests may have succeeded.
    if (!isAccepted) void load()
    return isAccepted
  }

  /**
   * Moves the quantity of a line to another line with the same SKU. The old line is removed last, so that a failure loses
   * nothing.
   */
  async function merge(line: CartLine, twin: CartLine) {
    if (await update(twin, addDecimal(twin.basketCount, line.basketCount)))
      await change([line], null, () => kind.remove({ ids: [line.basketId] }))
  }

  async function remove(removed: readonly BasketItem[]) {
    const isRemoved = await change(removed, null, () => kind.remove({ ids: idsOf(removed) }), '删除失败')
    if (isRemoved) toast('删除成功')
    return isRemoved
  }

  /** Adds the goods to the favourites; they stay in the cart. */
  async function addToFavourites(collected: readonly BasketItem[]) {
    const prodId = joinIds(collected.map((line) => line.prodId))
    const reply = await favouriteProduct({ prodId, ignore: 1 }).catch(toReply)
    toast(isOk(reply) ? '收藏成功' : reply.msg || '收藏失败')
  }

  /** Opens the checkout with the selected lines. */
  function openCheckout(addressId: Id) {
    if (!selected.value.length) return toast('您还没有选择商品哦')
    saveOrderDraft(selected.value)
    nav.push('/pagesA/orderCheck/index', { addressId })
  }

  return reactive({
    kind: markRaw(kind),
    /** Resolves once the server has answered all changes so far. */
    whenSent: () => lastSent,
    groups: computed(() => shown.value.groups),
    unavailable: computed(() => shown.value.unavailable),
    lines,
    selected,
    isAllSelected: computed(() => areSelected(lines.value)),
    total: computed(() => totalOf(selected.value)),
    isLoaded: computed(() => !!loaded.value),
    /** For `LoadState`, until the basket has loaded. */
    progress: markRaw({ state: computed(() => (hasFailed.value ? 'failed' : 'loading')), load }),
    load,
    clear,
    select,
    selectAll,
    update,
    merge,
    remove,
    addToFavourites,
    openCheckout,
  })
}
