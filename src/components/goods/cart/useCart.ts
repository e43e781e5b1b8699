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
  type BasketRows,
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
  withChange,
  type CartChange,
  type CartContent,
  type CartLine,
} from './cartLines'

/** Where a basket is kept, and what is particular about it. */
export interface CartKind {
  list: typeof listBasket
  check: (rows: BasketRows) => Promise<ApiResponse>
  uncheck: (rows: BasketRows) => Promise<ApiResponse>
  update: (change: BasketChange) => Promise<ApiResponse>
  remove: (rows: BasketRows) => Promise<ApiResponse>
  getGoods: (prodId: Id) => Promise<ApiResponse<ProductDetail>>
  /** What the page of the goods has to know beside their id. */
  goodsQuery?: Record<string, string | boolean>
  /** How long a quantity has to rest before it is sent: of quick changes to a line only the last one is. */
  restMs?: number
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
  /** The server has taken it: a basket that is asked for from now on holds it. */
  isTaken: boolean
}

export type Cart = ReturnType<typeof useCart>

/** A refusal as a reply like any other: it may hold the server's words. */
const toReply = (failure: unknown): ApiResponse => ({ code: 500, data: null, msg: (failure as ApiResponse | null)?.msg })

/** People change counts quickly; only a slow server needs the mask. */
const PATIENCE_MS = 300

/**
 * The mall's basket, or the rows of it that pass the filter. It lives on the server: a change shows at once, is sent
 * after the changes before it, and is followed by the whole basket anew. A refused change is taken back.
 */
export function useCart(filter: () => BasketFilter = () => ({}), kind = mallCart) {
  const loaded = shallowRef<CartContent>()
  const hasFailed = ref(false)
  const changes = shallowRef<readonly SentChange[]>([])
  const shown = computed(() => changes.value.reduce(withChange, loaded.value ?? { groups: [], lost: [] }))
  const lines = computed(() => shown.value.groups.flatMap(({ baskets }) => baskets))
  const selected = computed(() => lines.value.filter(isSelected))

  const forget = (known: readonly SentChange[]) => {
    changes.value = changes.value.filter((change) => !known.includes(change))
  }

  let running: AbortController | undefined
  /** Loads the basket in place of a load that is still running. When it fails, the cart stays as it was. */
  async function load({ isQuiet = false } = {}) {
    running?.abort()
    const own = (running = new AbortController())
    hasFailed.value = false
    const taken = changes.value.filter(({ isTaken }) => isTaken)
    const groups = await dataOf(kind.list(filter(), { signal: own.signal, isQuiet }), { quiet: isQuiet })
    if (own !== running) return
    hasFailed.value = groups === undefined
    if (groups === undefined) return
    loaded.value = readBasket(groups ?? [], shown.value.groups)
    forget(taken)
  }
  useRetry(() => hasFailed.value && load())

  /** Empties the cart until the next load, for other keywords. */
  function clear() {
    running?.abort()
    running = undefined
    loaded.value = undefined
    hasFailed.value = false
  }

  let lastSent: Promise<unknown> = Promise.resolve()
  /** Resolves with whether the server has taken the change. One whose `send` gives null has been left to a later one. */
  async function change(
    changed: readonly BasketItem[],
    fields: CartChange['fields'],
    send: () => Promise<ApiResponse | null>,
    failureText?: string,
  ): Promise<boolean> {
    const own: SentChange = { ids: new Set(idsOf(changed)), fields, isTaken: false }
    changes.value = [...changes.value, own]
    const sent = lastSent.then(send).catch(toReply)
    lastSent = sent
    const reply = await sent
    if (!reply) {
      forget([own])
      return true
    }
    own.isTaken = isOk(reply)
    if (own.isTaken) {
      void load()
    } else {
      forget([own])
      const text = reply.msg || failureText
      if (text) toast(text) // Without one the request has told the person already.
    }
    return own.isTaken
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
      const timer = setTimeout(() => (mask = openMask('价格计算中...')), PATIENCE_MS)
      onCleanup(() => {
        clearTimeout(timer)
        mask?.end()
      })
    },
  )

  const latestUpdates = new Map<Id, object>()
  /** Another quantity or another unit of the goods. Who changes a line wants it: it is selected too. */
  async function update(line: CartLine, basketCount: number, sku: Sku = line.sku) {
    const { basketId } = line
    const skuId = sku === line.sku ? line.skuId : sku.id
    const own = {}
    latestUpdates.set(basketId, own)
    const rest = kind.restMs ? pause(kind.restMs) : undefined
    if (!rest) updates.value++
    const isTaken = await change([line], { basketCount, skuId, sku, checked: 1 }, async () => {
      if (rest) await rest
      if (rest && latestUpdates.get(basketId) !== own) return null
      const reply = await kind.update({ basketId, basketCount, skuId })
      return isOk(reply) && (rest || !isSelected(line)) ? kind.check({ ids: [basketId] }) : reply
    })
    if (!rest) updates.value--
    // The first of the two requests may have got through.
    if (!isTaken) void load()
    return isTaken
  }

  /** Puts the goods of one line to another line of the same unit. In this order a failure loses nothing. */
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
  async function collect(collected: readonly BasketItem[]) {
    const prodId = joinIds(collected.map((line) => line.prodId))
    const reply = await favouriteProduct({ prodId, ignore: 1 }).catch(toReply)
    toast(isOk(reply) ? '收藏成功' : reply.msg || '收藏失败')
  }

  /** To the checkout, with the selected lines. */
  function settle(addressId: Id) {
    if (!selected.value.length) return toast('您还没有选择商品哦')
    saveOrderDraft(selected.value)
    nav.push('/pagesA/orderCheck/index', { addressId })
  }

  return reactive({
    kind: markRaw(kind),
    /** Waits until the server has every change so far. */
    whenSent: () => lastSent,
    groups: computed(() => shown.value.groups),
    lost: computed(() => shown.value.lost),
    lines,
    selected,
    isAllSelected: computed(() => areSelected(lines.value)),
    total: computed(() => totalOf(selected.value)),
    /** Whether there is a basket to show. */
    isLoaded: computed(() => !!loaded.value),
    /** For `LoadState`, until then. */
    progress: markRaw({ state: computed(() => (hasFailed.value ? 'failed' : 'loading')), load }),
    load,
    clear,
    select,
    selectAll,
    update,
    merge,
    remove,
    collect,
    settle,
  })
}
