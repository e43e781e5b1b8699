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
/** For a page that asks for the pay app before there is an order. */
export const payAppRows: readonly PayWayRow[] = [
  { way: 'aliPay', name: '支付宝', icon: pictures.aliPay },
  { way: 'weChat', name: '微信', icon: pictures.weChat },
]
let wishedWay: PayWay | undefined
/** Ticks a way on the next pay sheet, if the server offers it. */
export const wishPayWay = (way: PayWay) => {
  wishedWay = way
}

const serverWays: Record<number, 'weChat' | 'aliPay'> = { 1: 'weChat', 2: 'aliPay' }
const BALANCE = 3

/** The pay ways that the server offers, the first pay app chosen. The balance comes last, with what it holds. */
export function usePayWays(showBalance: boolean) {
  const appRows = shallowRef<PayWayRow[]>([])
  const balanceName = ref('')
  /** Yuan; undefined until it is known. */
  const balance = ref<number>()
  const payWay = ref<PayWay>('weChat')

  const rows = computed<PayWayRow[]>(() => {
    if (balance.value === undefined) return appRows.value
    const name = `${balanceName.value} 可用余额(${balance.value}元)`
    return [...appRows.value, { way: 'balance', name, icon: pictures.balance }]
  })

  /** Once the balance is offered: what it holds now. */
  async function loadBalance() {
    if (!balanceName.value) return
    const held = await dataOf(getUserBalance())
    if (held !== undefined) balance.value = Number(held?.number) || 0
  }

  const loaded = useLoaded(async () => {
    const offered = await needList(listPayWays())
    appRows.value = offered.flatMap(({ id, name }) => {
      const way = serverWays[id]
      return way ? { way, name, icon: pictures[way] } : []
    })
    payWay.value = (appRows.value.find(({ way }) => way === wishedWay) ?? appRows.value[0])?.way ?? 'balance'
    wishedWay = undefined
    if (showBalance) balanceName.value = offered.find(({ id }) => Number(id) === BALANCE)?.name ?? ''
    await loadBalance()
  })

  return { rows, appRows, balance, payWay, loaded, loadBalance }
}
