import { onBeforeUnmount, ref } from 'vue'
import { getOrderStatusCounts, type OrderStatusCounts } from '@/api/orders'
import { getUserData, type UserCounters } from '@/api/user'
import { isOk } from '@/core/request'
import { getToken } from '@/core/tokens'

const REST_MS = 3000

/** What the user has collected, and how many orders wait in each state. */
export function useMineCounters() {
  const user = ref<Partial<UserCounters>>({})
  const orders = ref<Partial<OrderStatusCounts>>({})

  async function loadUserCounters() {
    const reply = await getUserData()
    if (isOk(reply)) user.value = reply.data ?? {}
  }
  async function loadOrderCounts() {
    const reply = await getOrderStatusCounts()
    if (!isOk(reply)) throw reply
    orders.value = reply.data ?? {}
  }

  let owner = getToken()

  /** Each shows on its own; what fails stays as it was. After a log-out or another login the old counts are no one's. */
  function loadCounters() {
    const token = getToken()
    if (token !== owner) {
      owner = token
      user.value = {}
      orders.value = {}
    }
    if (!token) return
    void loadUserCounters().catch(() => {})
    void loadOrderCounts().catch(() => {})
  }

  let isResting = false
  let rest: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(rest))

  /** For the person who pulls the page down: one after the other, and then not again for a while. */
  async function refreshMineCounters(): Promise<boolean> {
    if (!getToken() || isResting) return false
    isResting = true
    try {
      await loadUserCounters()
      await loadOrderCounts()
      return true
    } catch {
      return false // The request has shown why.
    } finally {
      rest = setTimeout(() => (isResting = false), REST_MS)
    }
  }
  return { user, orders, loadCounters, refreshMineCounters }
}
