/** What an agent is about to order: where it goes, what it costs, and the order that it becomes. */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { listUserAddresses } from '@/api/addresses'
import * as dealer from '@/api/dealer'
import { readAddress, usualAddress, type ReadAddress } from '@/components/address/region'
import { tellIfDearer } from '@/components/pay/dearer'
import { useBusy } from '@/core/busy'
import { latestOnly } from '@/core/latest'
import { useLoaded } from '@/core/loaded'
import { dataOf, isOk, needReply, tellFailure, type ApiResponse } from '@/core/request'
import { maskWhile } from '@/kit/feedback'
import { allToOne, areEqual, byZone, toBuyList, withBook, type Allocation, type GoodsRow } from './allocation'

const isChecked = ({ checked }: dealer.DealerBasketItem) => Number(checked) === 1

/** The ticked rows of the basket. */
const readBasket = (zones: readonly dealer.PriceZone[]): GoodsRow[] =>
  zones.flatMap(({ id: regionId, baskets }) =>
    (baskets ?? [])
      .filter(isChecked)
      .flatMap(({ skuId, basketCount, sku }) => (sku ? [{ skuId: skuId ?? sku.id, regionId, sku, basketCount: Number(basketCount) }] : [])),
  )

/** The rows of an order that was settled before. */
const readOrder = ({ region }: dealer.DealerOrderDetail): GoodsRow[] =>
  region.flatMap(({ id, goodsList }) =>
    (goodsList ?? []).map(({ skuId = '', regionId = id, num, prodName, skuName, price, skuPic: pic }) => ({
      skuId,
      regionId,
      sku: { prodName, skuName, price, pic },
      basketCount: Number(num),
    })),
  )

/** Some replies are warnings: they bring nothing to work with. */
const need = <Reply extends Partial<ApiResponse>>(question: Promise<Reply>) => needReply(question, { tells: true })

/** With an `orderNumber` that order is taken up again. `tellUnfit` hears why the goods cannot be ordered as they are. */
export function useDealerCheck(orderNumber: string | undefined, tellUnfit: (reason: string) => void) {
  const book = shallowRef<ReadAddress[]>([])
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

  /** The order has been submitted as it is shown: it is paid, not made again. */
  const isSubmit = ref(false)
  /** The number has to come from a settlement first: there is none yet, or what it names has changed since it was submitted. */
  let needsSettlement = !orderNumber
  /** The figures are those of what is shown. */
  let isPriced = !!orderNumber
  /** There are figures to show: a settlement alone leaves out what the way to the addresses costs. */
  const hasFigures = ref(!!orderNumber)

  async function loadBook() {
    book.value = ((await need(listUserAddresses())).rows ?? []).map(readAddress)
    lacksAddress.value = !book.value.length
  }

  const loaded = useLoaded(async () => {
    await loadBook()
    const home = usualAddress(book.value)
    if (!home) return false
    if (orderNumber) {
      const { data } = await need(dealer.getDealerOrderDetail(orderNumber))
      const { totalPrice: totalAmount, transportFee: freight, discount, actualPrice: actualPay, createTime } = data
      orderDetail.value = { totalAmount, freight, discount, actualPay, orderNumber: data.orderNumber, createTime }
      rows.value = readOrder(data)
    } else {
      rows.value = readBasket((await need(dealer.listDealerBasket())).data ?? [])
    }
    allocation.value = allToOne(rows.value, home)
    if (!orderNumber && rows.value.length) void price()
    return true
  })

  async function settle(isLatest: () => boolean): Promise<boolean> {
    const buyList = rows.value.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
    const reply = await dealer.getDealerOrderSettlement({ buyList }).catch((reason) => tellFailure(reason))
    if (!isLatest() || !reply) return false
    if (!isOk(reply)) {
      tellUnfit(reply.msg ?? '')
      return false
    }
    orderDetail.value = reply.data
    needsSettlement = false
    isSubmit.value = false
    return true
  }

  const showFigures = (figures: dealer.DealerSettlement | null | undefined) => {
    const { createTime, orderNumber: number } = orderDetail.value
    if (figures) orderDetail.value = { ...figures, orderNumber: figures.orderNumber || number, createTime }
  }
  const send = (submit: 0 | 1) =>
    dealer.submitDealerOrder({
      buyList: toBuyList(allocation.value, submit ? remarks : {}),
      orderNumber: orderDetail.value.orderNumber,
      submit,
    })

  const begin = latestOnly()
  /** Asks what the goods cost where they go. Of several answers under way the last one counts. */
  async function price(): Promise<boolean> {
    const isLatest = begin()
    isPriced = false
    if (needsSettlement && !(await settle(isLatest))) return false
    const figures = await dataOf(maskWhile(send(0), '价格计算中'))
    if (!isLatest() || figures === undefined) return false
    showFigures(figures)
    isPriced = true
    hasFigures.value = true
    return true
  }

  /** Divides the goods anew, among the addresses as they are in the book by now. */
  async function change(wanted: Allocation) {
    const home = usualAddress(book.value)
    if (!home) return
    const next = withBook(wanted, book.value, home)
    if (isPriced && areEqual(next, allocation.value)) return
    allocation.value = next
    needsSettlement ||= isSubmit.value
    await price()
  }

  // An order that was made does not hear of a later remark.
  watch(remarks, () => {
    if (!isSubmit.value) return
    needsSettlement = true
    isPriced = false
  })

  /** For a person who comes back: the address book may have changed. */
  async function lookAgain() {
    if (!rows.value.length) return loaded.load()
    await loadBook().catch(() => {}) // The person has been told.
    await change(allocation.value)
  }

  /** Resolves with true when there is an order to pay. */
  const [submit, isSubmitting] = useBusy(async () => {
    if (!rows.value.length) return false
    const shown = hasFigures.value ? orderDetail.value.actualPay : undefined
    lacksAddress.value = !book.value.length
    if (lacksAddress.value || (!isPriced && !(await price()))) return false
    if (isSubmit.value) return true
    const figures = await dataOf(maskWhile(send(1), '订单提交中'))
    if (figures === undefined) return false
    showFigures(figures)
    tellIfDearer(shown, orderDetail.value.actualPay)
    isSubmit.value = true
    return true
  })

  return {
    loaded,
    book,
    lacksAddress,
    allocation,
    zones: computed(() => byZone(allocation.value)),
    remarks,
    orderDetail,
    hasFigures,
    change,
    lookAgain,
    submit,
    isSubmitting,
  }
}
