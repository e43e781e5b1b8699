/** What a dealer does with a car on the shelf, once asked whether it is meant. */
import { delUsedCarStoreCar, launchUsedCarStoreCar, withdrawUsedCarStoreCar } from '@/api/carStores'
import { isTaken, type ApiResponse, type Id } from '@/core/request'
import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import type { ShelfAction } from '../sellerStates'

export type ShelfChange = Exclude<ShelfAction, 'view' | 'edit'>

const changes: Record<ShelfChange, { name: string; send: (car: { id: Id }) => Promise<ApiResponse> }> = {
  withdraw: { name: '下架', send: withdrawUsedCarStoreCar },
  recall: { name: '撤销上架', send: withdrawUsedCarStoreCar },
  launch: { name: '上架', send: launchUsedCarStoreCar },
  remove: { name: '删除', send: ({ id }) => delUsedCarStoreCar(id) },
}

/** Whether the platform has done it. `lookAgain`: it has refused, so the car may stand otherwise by now. */
export async function changeShelf(id: Id, change: ShelfChange, doneText = '操作成功', lookAgain?: () => void) {
  const { name, send } = changes[change]
  if (!(await confirmDialog({ title: `是否${name}此商品`, content: `是否确定要${name}此商品内容` }))) return false
  if (!(await isTaken(maskWhile(send({ id })), lookAgain))) return false
  if (doneText) toast(doneText)
  return true
}
