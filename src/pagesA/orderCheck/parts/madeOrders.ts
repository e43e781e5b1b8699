/** What has been ordered from a checkout already. An order holds its goods and its coupon until it is taken back. */
import { ref } from 'vue'
import { findLostOrders, takeBackOrders, type LostCheckout } from '@/components/orders/earlierOrder'

/** `showPaid` is called when an order that was to be changed turns out to be paid, `free` when its goods are on offer again. */
export function useMadeOrders({ showPaid, free }: { showPaid: () => void; free: () => void }) {
  /** The order made from what is shown: it is paid, not made again. */
  const orderNumber = ref('')
  /** The order made before a change: it has to go before the next one is priced. */
  let outdated = ''
  /** The same for an order that may have been made: the reply has not come. */
  let lost: LostCheckout | undefined

  async function takeBack(): Promise<boolean> {
    const numbers = outdated ? [outdated] : await findLostOrders(lost!)
    const outcome = numbers && (await takeBackOrders(numbers))
    if (outcome === 'paid') showPaid()
    if (outcome !== 'gone') return false
    outdated = ''
    lost = undefined
    free()
    return true
  }

  /** One at a time: a later change waits for the same answer. */
  let leaving: Promise<boolean> | undefined

  return {
    orderNumber,
    /** Whether an order may exist that was made before what is shown has changed. */
    isLost: () => !!lost,
    lose: (checkout: LostCheckout) => (lost = checkout),
    /** What is shown is not what was ordered any more. */
    outdate() {
      outdated ||= orderNumber.value
      orderNumber.value = ''
    },
    /** Whether no earlier order holds the goods any more. */
    async areGone(): Promise<boolean> {
      if (!outdated && !lost) return true
      leaving ??= takeBack().finally(() => (leaving = undefined))
      return leaving
    },
  }
}

export type MadeOrders = ReturnType<typeof useMadeOrders>
