import { computed, reactive, shallowRef } from 'vue'
import { getCityOrderQrcode, type CityOrder } from '@/api/lifeServicesOrders'
import { latestOnly } from '@/core/latest'
import { dataOf } from '@/core/request'
import { canReview, isSpent, isUsable } from './tickets'

/** Loads the QR code pictures of an order's tickets, one after the other. */
export function useTicketCodes() {
  /** By ticket code. Null if the picture failed to load. */
  const pictures = reactive<Record<string, string | null>>({})
  /** The order, once all its pictures have been requested. */
  const loadedOrder = shallowRef<CityOrder>()
  const startRequest = latestOnly()

  async function loadPicture({ userId = '', orderNumber, qmOrderOsa }: CityOrder, code: string) {
    if (pictures[code] === null) delete pictures[code]
    // A used code needs no picture, so a failure is not reported.
    const isQuiet = qmOrderOsa.some((ticket) => ticket.code === code && isSpent(ticket))
    const found = await dataOf(getCityOrderQrcode({ userId, orderNumber, code }, { isQuiet }), { quiet: true })
    // A picture that loaded earlier is still valid.
    pictures[code] = found?.qrCode ? `data:image/png;base64,${found.qrCode}` : (pictures[code] ?? null)
  }

  async function load(order: CityOrder) {
    const isLatest = startRequest()
    for (const { code } of order.qmOrderOsa) {
      await loadPicture(order, code)
      if (!isLatest()) return
    }
    loadedOrder.value = order
  }

  return {
    pictures,
    load,
    loadPicture,
    usableCount: computed(() => loadedOrder.value?.qmOrderOsa.filter(isUsable).length ?? 0),
    canReview: computed(() => !!loadedOrder.value && canReview(loadedOrder.value)),
  }
}
