import { expect, test, vi } from 'vitest'
import { courierCompanyName, traceStateInfo } from './couriers'

test.each([
  ['yuantong', '圆通速递'],
  ['danniao', '菜鸟速递'],
  ['cainiaozhisong', '菜鸟速递'],
  ['luxembourgde', '卢森堡(Luxembourg Post)'],
  ['1ziton', '一智通'],
  ['zyzoom', '增速跨境'],
  ['YUANTONG', '暂无数据'],
  [' yuantong', '暂无数据'],
  ['constructor', '暂无数据'],
  ['', '暂无数据'],
  [undefined, '暂无数据'],
])('shows the courier code %s as %s', async (code, name) => {
  await vi.waitFor(() => expect(courierCompanyName(code)).toBe(name))
})

test.each([
  [0, '在途'],
  [14, '拒签'],
  [1003, '转递'],
  [9, '未知状态'],
  ['3' as never, '未知状态'],
])('shows the parcel state %s as %s', (state, name) => expect(traceStateInfo(state).name).toBe(name))
