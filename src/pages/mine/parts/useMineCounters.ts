import { computed, onBeforeUnmount, ref } from 'vue'
import { getOrderStatusCounts, type OrderStatusCounts } from '@/api/orders'
import { getUserData, type UserCounters } from '@/api/user'
import { useRetriedLoad } from '@/core/loaded'
import { dataOf } from '@/core/request'
import { getToken } from '@/core/tokens'

const REST_MS = 3000

/** What the user has collected, and how many orders wait in each state. What did not load stays as it was. */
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

  /** Each shows on its own. */
  const counters = useRetriedLoad(async () => {
    const isThere = await Promise.all([loadUserCounters(), loadOrderCounts()])
    return !isThere.includes(false)
  })

  let isResting = false
  let rest: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(rest))

  /** For the person who pulls the page down: one after the other, and then not again for a while. */
  async function refreshMineCounters(): Promise<boolean> {
    if (!getToken() || isResting) return false
    isResting = true
    const isFresh = (await loadUserCounters()) && (await loadOrderCounts())
    rest = setTimeout(() => (isResting = false), REST_MS)
    return isFresh
  }
  /** For `TryAgain`: nothing is said while earlier counts stand there. */
  const state = computed(() => (user.value && orders.value ? 'shown' : counters.state.value))
  return { user, orders, loadCounters: counters.load, refreshMineCounters, counted: { ...counters, state } }
}
