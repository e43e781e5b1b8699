/** Names for the courier codes and parcel states of the express tracking service. */
import { shallowRef } from 'vue'

/** Loaded on first use, because the table is large. */
const names = shallowRef<ReadonlyMap<string, string>>()
let isLoading = false

async function loadNames() {
  if (names.value || isLoading) return
  isLoading = true
  try {
    names.value = (await import('./courierNames')).courierNames
  } catch (reason) {
    console.warn('The courier names could not be loaded:', reason) // The next call tries again.
  }
  isLoading = false
}

/**
 * Returns a courier company's name. The code is case-sensitive. Until the table has loaded, returns an empty string; templates
 * then update by themselves.
 */
export function courierCompanyName(code?: string | null): string {
  if (!code) return '暂无数据'
  void loadNames()
  return names.value ? (names.value.get(code) ?? '暂无数据') : ''
}

export interface TraceState {
  name: string
  detail: string
}

const traceStates = new Map<unknown, TraceState>([
  [1, { name: '揽收', detail: '快件揽件' }],
  [101, { name: '已下单', detail: '已经下快件单' }],
  [102, { name: '待揽收', detail: '待快递公司揽收' }],
  [103, { name: '已揽收', detail: '快递公司已经揽收' }],
  [0, { name: '在途', detail: '快件在途中' }],
  [1001, { name: '到达派件城市', detail: '快件到达收件人城市' }],
  [1002, { name: '干线', detail: '快件处于运输过程中' }],
  [1003, { name: '转递', detail: '快件发往到新的收件地址' }],
  [5, { name: '派件', detail: '快件正在派件' }],
  [501, { name: '投柜或驿站', detail: '快件已经投递到快递柜或者快递驿站' }],
  [3, { name: '签收', detail: '快件已签收' }],
  [301, { name: '本人签收', detail: '收件人正常签收' }],
  [302, { name: '派件异常后签收', detail: '快件显示派件异常，但后续正常签收' }],
  [303, { name: '代签', detail: '快件已被代签' }],
  [304, { name: '投柜或站签收', detail: '快件已从快递柜或者驿站取出签收' }],
  [6, { name: '退回', detail: '快件正处于返回发货人的途中' }],
  [4, { name: '退签', detail: '此快件单已退签' }],
  [401, { name: '已销单', detail: '此快件单已撤销' }],
  [14, { name: '拒签', detail: '收件人拒签快件' }],
  [7, { name: '转投', detail: '快件转给其他快递公司邮寄' }],
  [2, { name: '疑难', detail: '快件存在疑难' }],
  [201, { name: '超时未签收', detail: '快件长时间派件后未签收' }],
  [202, { name: '超时未更新', detail: '快件长时间没有派件或签收' }],
  [203, { name: '拒收', detail: '收件人发起拒收快递,待发货方确认' }],
  [204, { name: '派件异常', detail: '快件派件时遇到异常情况' }],
  [205, { name: '柜或驿站超时未取', detail: '快件在快递柜或者驿站长时间未取' }],
  [206, { name: '无法联系', detail: '无法联系到收件人' }],
  [207, { name: '超区', detail: '超出快递公司的服务区范围' }],
  [208, { name: '滞留', detail: '快件滞留在网点，没有派送' }],
  [209, { name: '破损', detail: '快件破损' }],
  [210, { name: '销单', detail: '寄件人申请撤销寄件' }],
  [8, { name: '清关', detail: '快件清关' }],
  [10, { name: '待清关', detail: '快件等待清关' }],
  [11, { name: '清关中', detail: '快件正在清关流程中' }],
  [12, { name: '已清关', detail: '快件已完成清关流程' }],
  [13, { name: '清关异常', detail: '货物在清关过程中出现异常' }],
])

export const traceStateInfo = (state: number): TraceState => traceStates.get(state) ?? { name: '未知状态', detail: '无法识别的物流状态' }
