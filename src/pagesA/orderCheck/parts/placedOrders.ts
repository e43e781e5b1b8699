/** The orders already placed from a checkout. An order reserves its goods and its coupon until it is cancelled. */
import { ref } from 'vue'
import { findUnansweredOrders, cancelUnpaidOrders, type UnansweredCheckout } from '@/components/orders/checkoutOrders'

/**
 * `onAlreadyPaid` is called if an order that should be replaced is already paid, `onReleased` once its goods are available again.
 */
export function usePlacedOrders({ onAlreadyPaid, onReleased }: { onAlreadyPaid: () => void; onReleased: () => void }) {
  /** The order for what the page shows. Submitting again pays this one. */
  const orderNumber = ref('')
  /** An order from before a change. It has to be cancelled before new prices are loaded. */
  let outdated = ''
  /** The same for an order that may exist, because the reply was lost. */
  let unanswered: UnansweredCheckout | undefined

  async function cancelOutdated(): Promise<boolean> {
    const numbers = outdated ? [outdated] : await findUnansweredOrders(unanswered!)
    const outcome = numbers && (await cancelUnpaidOrders(numbers))
    if (outcome === 'paid') onAlreadyPaid()
    if (outcome !== 'gone') return false
    outdated = ''
    unanswered = undefined
    onReleased()
    return true
  }

  /** Only one cancellation at a time. Later changes wait for the same one. */
  let cancelling: Promise<boolean> | undefined

  return {
    orderNumber,
    /** Whether there may be an order whose reply was lost. */
    hasUnanswered: () => !!unanswered,
    rememberUnanswered: (checkout: UnansweredCheckout) => (unanswered = checkout),
    /** Called when the page no longer matches the order. */
    markOutdated() {
      outdated ||= orderNumber.value
      orderNumber.value = ''
    },
    /** Cancels earlier orders. Resolves with true once none of them reserves the goods. */
    async cancelEarlierOrders(): Promise<boolean> {
      if (!outdated && !unanswered) return true
      cancelling ??= cancelOutdated().finally(() => (cancelling = undefined))
      return cancelling
    },
  }
}

export type PlacedOrders = ReturnType<typeof usePlacedOrders>
