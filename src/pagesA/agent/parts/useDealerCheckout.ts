/** State of the agents' checkout: the addresses, the price, and the submitted order. */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { listUserAddresses } from '@/api/addresses'
import * as dealer from '@/api/dealer'
import { readAddress, defaultOrFirstAddress, type ParsedAddress } from '@/components/address/region'
import { warnIfPriceRose } from '@/components/pay/warnIfPriceRose'
import { useBusy } from '@/core/busy'
import { latestOnly } from '@/core/latest'
import { useLoaded } from '@/core/loaded'
import { dataOf, isOk, needReply, showFailure, type ApiResponse } from '@/core/request'
import { maskWhile } from '@/kit/feedback'
import { allocateAllTo, areEqual, groupByZone, toBuyList, updateAddresses, type Allocation, type GoodsRow } from './allocation'

const isChecked = ({ checked }: dealer.DealerBasketItem) => Number(checked) === 1

/** The selected rows of the basket. */
const readBasket = (zones: readonly dealer.PriceZone[]): GoodsRow[] =>
  zones.flatMap(({ id: regionId, baskets }) =>
    (baskets ?? [])
      .filter(isChecked)
      .flatMap(({ skuId, basketCount, sku }) => (sku ? [{ skuId: skuId ?? sku.id, regionId, sku, basketCount: Number(basketCount) }] : [])),
  )

/** The rows of an order that was settled earlier. */
const readOrder = ({ region }: dealer.DealerOrderDetail): GoodsRow[] =>
  region.flatMap(({ id, goodsList }) =>
    (goodsList ?? []).map(({ skuId = '', regionId = id, num, prodName, skuName, price, skuPic: pic }) => ({
      skuId,
      regionId,
      sku: { prodName, skuName, price, pic },
      basketCount: Number(num),
    })),
  )

/** Loads required data, and tells the user why if that fails. */
const loadRequired = <Reply extends Partial<ApiResponse>>(request: Promise<Reply>) => needReply(request, { showErrors: true })

/**
 * With an `orderNumber`, continues that order instead of reading the basket. `onNotOrderable` receives the reason when the goods
 * cannot be ordered.
 */
export function useDealerCheckout(orderNumber: string | undefined, onNotOrderable: (reason: string) => void) {
  const book = shallowRef<ParsedAddress[]>([])
  const lacksAddress = ref(false)
  const rows = shallowRef<GoodsRow[]>([])
  const allocation = shallowRef<Allocation>([])
  const remarks = reactive<Record<number, string>>({})
  const orderDetail = shallowRef<dealer.DealerSettlement>({
    totalAmount: 0,
    freight: 0,
    discount: 0,
    actualPay: 0,
    orderNumber: '',
    createTime: '',
  })

  /** The order was submitted as shown. It can be paid, and must not be submitted again. */
  const isSubmit = ref(false)
  /** A new settlement has to provide the order number: there is none yet, or the order has changed since it was submitted. */
  let needsSettlement = !orderNumber
  /** The price belongs to what is shown. */
  let isPriced = !!orderNumber
  /** There is a price to show. A settlement alone is not enough, because it lacks the delivery costs. */
  const hasPrice = ref(!!orderNumber)

  async function loadBook() {
    book.value = ((await loadRequired(listUserAddresses())).rows ?? []).map(readAddress)
    lacksAddress.value = !book.value.length
  }

  const loaded = useLoaded(async () => {
    await loadBook()
    const defaultAddress = defaultOrFirstAddress(book.value)
    if (!defaultAddress) return false
    if (orderNumber) {
      const { data } = await loadRequired(dealer.getDealerOrderDetail(orderNumber))
      const { totalPrice: totalAmount, transportFee: freight, discount, actualPrice: actualPay, createTime } = data
      orderDetail.value = { totalAmount, freight, discount, actualPay, orderNumber: data.orderNumber, createTime }
      rows.value = readOrder(data)
    } else {
      rows.value = readBasket((await loadRequired(dealer.listDealerBasket())).data ?? [])
    }
    allocation.value = allocateAllTo(rows.value, defaultAddress)
    if (!orderNumber && rows.value.length) void price()
    return true
  })

  async function settle(isLatest: () => boolean): Promise<boolean> {
    const buyList = rows.value.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
    const reply = await dealer.getDealerOrderSettlement({ buyList }).catch((reason) => showFailure(reason))
    if (!isLatest() || !reply) return false
    if (!isOk(reply)) {
      onNotOrderable(reply.msg ?? '')
      return false
    }
    orderDetail.value = reply.data
    needsSettlement = false
    isSubmit.value = false
    return true
  }

  const applyQuote = (quote: dealer.DealerSettlement | null | undefined) => {
    const { createTime, orderNumber: number } = orderDetail.value
    if (quote) orderDetail.value = { ...quote, orderNumber: quote.orderNumber || number, createTime }
  }
  const send = (submit: 0 | 1) =>
    dealer.submitDealerOrder({
      buyList: toBuyList(allocation.value, submit ? remarks : {}),
      orderNumber: orderDetail.value.orderNumber,
      submit,
    })

  const startRequest = latestOnly()
  /** Loads the price for the current addresses. Only the latest request counts. */
  async function price(): Promise<boolean> {
    const isLatest = startRequest()
    isPriced = false
    if (needsSettlement && !(await settle(isLatest))) return false
    const quote = await dataOf(maskWhile(send(0), '价格计算中'))
    if (!isLatest() || quote === undefined) return false
    applyQuote(quote)
    isPriced = true
    hasPrice.value = true
    return true
  }

  /** Applies a new allocation, with the addresses as they are in the address book now. */
  async function changeAllocation(newAllocation: Allocation) {
    const defaultAddress = defaultOrFirstAddress(book.value)
    if (!defaultAddress) return
    const next = updateAddresses(newAllocation, book.value, defaultAddress)
    if (isPriced && areEqual(next, allocation.value)) return
    allocation.value = next
    needsSettlement ||= isSubmit.value
    await price()
  }

  // An order that was already submitted does not receive later remarks, so it has to be settled again.
  watch(remarks, () => {
    if (!isSubmit.value) return
    needsSettlement = true
    isPriced = false
  })

  /** Called when the user returns to the page: the address book may have changed. */
  async function reload() {
    if (!rows.value.length) return loaded.load()
    await loadBook().catch(() => {}) // The user has already been told.
    await changeAllocation(allocation.value)
  }

  /** Resolves with true when there is an order to pay. */
  const [submit, isSubmitting] = useBusy(async () => {
    if (!rows.value.length) return false
    const shown = hasPrice.value ? orderDetail.value.actualPay : undefined
    lacksAddress.value = !book.value.length
    if (lacksAddress.value || (!isPriced && !(await price()))) return false
    if (isSubmit.value) return true
    const quote = await dataOf(maskWhile(send(1), '订单提交中'))
    if (quote === undefined) return false
    applyQuote(quote)
    warnIfPriceRose(shown, orderDetail.value.actualPay)
    isSubmit.value = true
    return true
  })

  return {
    loaded,
    book,
    lacksAddress,
    allocation,
    zones: computed(() => groupByZone(allocation.value)),
    remarks,
    orderDetail,
    hasPrice,
    changeAllocation,
    reload,
    submit,
    isSubmitting,
  }
}
