import { computed, onBeforeUnmount, ref } from 'vue'
import { getOrderStatusCounts, type OrderStatusCounts } from '@/api/orders'
import { getUserData, type UserCounters } from '@/api/user'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf } from '@/core/request'
import { getToken } from '@/core/tokens'

const REST_MS = 3000

/** The counters of the user's collections, and of the orders in each state. If a request fails, the earlier numbers stay. */
export function useMineCounters() {
  const user = ref<Partial<UserCounters>>()
  const orders = ref<Partial<OrderStatusCounts>>()

  async function loadUserCounters(): Promise<boolean> {
    const counters = await dataOf(getUserData(), { quiet: true })
    if (counters) user.value = counters
    return counters !== undefined
  }
  async function loadOrderCounts(): Promise<boolean> {
    const counts = await dataOf(getOrderStatusCounts(), { quiet: true })
    if (counts) orders.value = counts
    return counts !== undefined
  }

  /** Each is shown as soon as it arrives. */
  const countersLoad = useRetriedLoad(async () => {
    const results = await Promise.all([loadUserCounters(), loadOrderCounts()])
    return !results.includes(false)
  })

  let isResting = false
  let rest: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(rest))

  /** For a pull to refresh: loads one after the other, then does nothing for a while. */
  async function refreshMineCounters(): Promise<boolean> {
    if (!getToken() || isResting) return false
    isResting = true
    const isFresh = (await loadUserCounters()) && (await loadOrderCounts())
    rest = setTimeout(() => (isResting = false), REST_MS)
    return isFresh
  }
  /** For `TryAgain`: no error is shown while there are earlier numbers. */
  const state = computed(() => (user.value && orders.value ? 'shown' : countersLoad.state.value))
  return { user, orders, loadCounters: countersLoad.load, refreshMineCounters, countersLoad: { ...countersLoad, state } }
}
