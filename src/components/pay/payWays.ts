import { computed, ref, shallowRef } from 'vue'
import { listPayWays } from '@/api/pay'
import { getUserBalance } from '@/api/user'
import { useLoaded } from '@/core/loaded'
import { dataOf, needList } from '@/core/request'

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
/** For pages where the user chooses the pay app before there is an order. */
export const payAppRows: readonly PayWayRow[] = [
  { way: 'aliPay', name: '支付宝', icon: pictures.aliPay },
  { way: 'weChat', name: '微信', icon: pictures.weChat },
]
let preselectedWay: PayWay | undefined
/** Preselects a payment method on the next pay sheet, if the server offers it. */
export const preselectPayWay = (way: PayWay) => {
  preselectedWay = way
}

const serverWays: Record<number, 'weChat' | 'aliPay'> = { 1: 'weChat', 2: 'aliPay' }
const BALANCE = 3

/** The payment methods that the server offers, with the first pay app selected. The balance comes last, with its amount. */
export function usePayWays(showBalance: boolean) {
  const appRows = shallowRef<PayWayRow[]>([])
  const balanceName = ref('')
  /** In yuan; undefined until loaded. */
  const balance = ref<number>()
  const payWay = ref<PayWay>('weChat')

  const rows = computed<PayWayRow[]>(() => {
    if (balance.value === undefined) return appRows.value
    const name = `${balanceName.value} 可用余额(${balance.value}元)`
    return [...appRows.value, { way: 'balance', name, icon: pictures.balance }]
  })

  /** Loads the current balance, if it is offered. */
  async function loadBalance() {
    if (!balanceName.value) return
    const wallet = await dataOf(getUserBalance())
    if (wallet !== undefined) balance.value = Number(wallet?.number) || 0
  }

  const loaded = useLoaded(async () => {
    const offered = await needList(listPayWays())
    appRows.value = offered.flatMap(({ id, name }) => {
      const way = serverWays[id]
      return way ? { way, name, icon: pictures[way] } : []
    })
    payWay.value = (appRows.value.find(({ way }) => way === preselectedWay) ?? appRows.value[0])?.way ?? 'balance'
    preselectedWay = undefined
    if (showBalance) balanceName.value = offered.find(({ id }) => Number(id) === BALANCE)?.name ?? ''
    await loadBalance()
  })

  return { rows, appRows, balance, payWay, loaded, loadBalance }
}
