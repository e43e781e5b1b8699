import { computed, reactive, shallowRef } from 'vue'
import { getCityOrderQrcode, type CityOrder } from '@/api/lifeServicesOrders'
import { latestOnly } from '@/core/latest'
import { dataOf } from '@/core/request'
import { canEvaluate, isSpent, isUsable } from './tickets'

/** The QR pictures of an order's tickets, by their codes. They come one after the other. */
export function useTicketCodes() {
  /** Null when a picture did not come. */
  const pictures = reactive<Record<string, string | null>>({})
  /** The order as it was when all its pictures had been asked for. */
  const asked = shallowRef<CityOrder>()
  const begin = latestOnly()

  async function loadOne({ userId = '', orderNumber, qmOrderOsa }: CityOrder, code: string) {
    if (pictures[code] === null) delete pictures[code]
    // Nobody misses the picture of a code that has been used.
    const isQuiet = qmOrderOsa.some((ticket) => ticket.code === code && isSpent(ticket))
    const found = await dataOf(getCityOrderQrcode({ userId, orderNumber, code }, { isQuiet }), { quiet: true })
    // One that has come before is still right.
    pictures[code] = found?.qrCode ? `data:image/png;base64,${found.qrCode}` : (pictures[code] ?? null)
  }

  async function load(order: CityOrder) {
    const isLatest = begin()
    for (const { code } of order.qmOrderOsa) {
      await loadOne(order, code)
      if (!isLatest()) return
    }
    asked.value = order
  }

  return {
    pictures,
    load,
    loadOne,
    usableCount: computed(() => asked.value?.qmOrderOsa.filter(isUsable).length ?? 0),
    isToEvaluate: computed(() => !!asked.value && canEvaluate(asked.value)),
  }
}
