/*
 * Loads the pay ways on offer and holds the chosen one. `usePayWays` starts `load` without waiting
 * for it, so callers first get no rows and 'weChat', and the refs fill in as replies arrive. The
 * app rows must be set before the balance is read, because `loadBalance` chooses the balance only
 * if there are none.
 */
import { computed, ref, shallowRef } from 'vue'
import { listPayWays, type ServerPayWay } from '@/api/pay'
import { getUserBalance } from '@/api/user'
import { isOk } from '@/app/core/request'

export type PayWay = 'weChat' | 'aliPay' | 'balance'

export interface PayWayRow {
  way: PayWay
  name: string
  icon: string
}

const pictures = {
  weChat: '/static/orderCheck/pay_wechat.png',
  aliPay: '/static/orderCheck/pay_ali.png',
  balance: '/static/icon/indent_6.png',
}
const serverWays: Record<number, 'weChat' | 'aliPay'> = { 1: 'weChat', 2: 'aliPay' }
const BALANCE = 3

/** The pay ways that the server offers, the first pay app chosen. The balance comes last, with what it holds. */
export function usePayWays(showBalance: boolean) {
  const appRows = shallowRef<PayWayRow[]>([])
  // Stays empty until the balance has been read, which keeps its row out of `rows`.
  const balanceName = ref('')
  const balance = ref(0)
  const payWay = ref<PayWay>('weChat')

  const rows = computed<PayWayRow[]>(() => {
    if (!balanceName.value) return appRows.value
    const name = `${balanceName.value} 可用余额(${balance.value}元)`
    return [...appRows.value, { way: 'balance', name, icon: pictures.balance }]
  })

  async function loadBalance({ name }: ServerPayWay) {
    const reply = await getUserBalance().catch(() => null)
    if (!isOk(reply)) return
    balance.value = Number(reply?.data.number) || 0
    balanceName.value = name
    if (!appRows.value.length) payWay.value = 'balance'
  }

  async function load() {
    const reply = await listPayWays().catch(() => null)
    const offered = (isOk(reply) && reply?.data) || []
    // Ids without an entry in `serverWays` are dropped: 3, 2, 1 gives the rows aliPay and weChat,
    // and aliPay is chosen.
    appRows.value = offered.flatMap(({ id, name }) => {
      const way = serverWays[id]
      return way ? { way, name, icon: pictures[way] } : []
    })
    if (appRows.value[0]) payWay.value = appRows.value[0].way
    const balanceWay = offered.find(({ id }) => id === BALANCE)
    if (showBalance && balanceWay) await loadBalance(balanceWay)
  }
  void load()

  return { rows, appRows, balance, payWay }
}
