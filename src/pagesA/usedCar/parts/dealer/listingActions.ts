/** What a seller can do with a car in their list. Every change asks for confirmation. */
import { delUsedCarStoreCar, launchUsedCarStoreCar, withdrawUsedCarStoreCar } from '@/api/carStores'
import { succeeds, type ApiResponse, type Id } from '@/core/request'
import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import type { ListingAction } from '../sellerStates'

export type ListingChange = Exclude<ListingAction, 'view' | 'edit'>

const changes: Record<ListingChange, { name: string; send: (car: { id: Id }) => Promise<ApiResponse> }> = {
  withdraw: { name: '下架', send: withdrawUsedCarStoreCar },
  recall: { name: '撤销上架', send: withdrawUsedCarStoreCar },
  launch: { name: '上架', send: launchUsedCarStoreCar },
  remove: { name: '删除', send: ({ id }) => delUsedCarStoreCar(id) },
}

/**
 * Resolves with true if the change was made. `onRefused` is called if the server refuses, because the car's state may have
 * changed.
 */
export async function changeListing(id: Id, change: ListingChange, doneText = '操作成功', onRefused?: () => void) {
  const { name, send } = changes[change]
  if (!(await confirmDialog({ title: `是否${name}此商品`, content: `是否确定要${name}此商品内容` }))) return false
  if (!(await succeeds(maskWhile(send({ id })), onRefused))) return false
  if (doneText) toast(doneText)
  return true
}
